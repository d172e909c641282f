#pragma once

#include "enumerations.h"

class BleDevice;

// What kind of thing a light is, as far as its icon and its name tell.
DeviceCategory classifyDeviceCategory(int iconCode, const QString& name);
DeviceCategory deviceCategoryOf(const BleDevice& device);

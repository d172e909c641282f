#pragma once

#include "light_enums.h"

// What kind of thing a light is, as far as its icon and its name tell.
DeviceCategory classifyDeviceCategory(int iconCode, const QString& name);

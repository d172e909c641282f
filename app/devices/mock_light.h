#pragma once

#include "device_capabilities.h"
#include "light_values.h"

// What a light that is not there says of itself.

DeviceInfo mockDeviceInfo(int iconCode);
QList<PickedColor> mockColors(const QString& deviceId);
void claimEverything(DeviceCapabilities& capabilities, const DeviceInfo& info);

#pragma once

#include "device_capabilities.h"
#include "light_values.h"
#include "rhythm_group_status.h"

// What a light that is not there says of itself.

DeviceInfo mockDeviceInfo(int iconCode);
QList<PickedColor> mockColors(const QString& deviceId);
void claimEverything(DeviceCapabilities& capabilities, const DeviceInfo& info);
// It belongs to no group yet. The address is always the same for the same light.
RhythmGroupState mockRhythmGroupState(const QString& deviceId);

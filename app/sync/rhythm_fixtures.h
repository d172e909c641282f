#pragma once

#include "device_manager.h"
#include "spatial_layout_record.h"

class DesktopCaptureClient;
class PulsewellNativeFfi;

// Where the lights are in the room, for the vendor's rhythm engine, which not every computer has.
// Our own capture has no use for it.
void pushRhythmFixtures(const DeviceList& lights, const SpatialLayoutRecord& layout,
                        const DesktopCaptureClient& capture, PulsewellNativeFfi& engine);

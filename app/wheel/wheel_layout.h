#pragma once

#include "color_wheel_controller.h"
#include "wheel_element.h"

// All that lies on a wheel: the points of the active light with the colours that follow them, and
// those of the other lights that can be changed now.
WheelLayout buildWheelLayout(const DeviceList& devices, ColorWheelController& wheel,
                             const ColorPickerCoordinator& picker, DeviceStatusService& status);

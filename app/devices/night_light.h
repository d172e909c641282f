#pragma once

#include "ble_device.h"

// Of several lights that are dimmed together, one may glow for somebody who sleeps. It stays so
// until all are to shine more.

// Beside lights as bright as `others`.
inline bool isNightLight(double brightness, double others) {
  return brightness < 0.1 && brightness < others / 2;
}
// They are set to the `wanted` brightness by somebody who began at another. Whoever takes a knob
// beside its middle moves it a little at once.
inline bool asksForMore(double wanted, double before) { return wanted > before + 0.03; }
// A night light that would be brightened by somebody who dims the others.
bool isDimEnough(const BleDevice& light, double wanted, double before);

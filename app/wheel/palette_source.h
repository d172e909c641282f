#pragma once

#include "ble_device.h"
#include "palette_colors.h"

// How many colours of a light lie on the wheel: 5, 1 or none. Lights with 2 to 4 count as one, and
// those that have not told yet as five.
int colorSlotClassOfDevice(const BleDevice& light);

// How many points the wheel gives a light: 5 or 1.
int colorSlotCount(const BleDevice& light);

// The five colours with which the wheel begins for a light: its own, or those of its scene. A light
// that has fewer repeats its last one.
QList<PaletteColorPoint> paletteSource(const BleDevice& light);

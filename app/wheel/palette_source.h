#pragma once

#include "ble_device.h"
#include "palette_colors.h"

// How many colours of a light lie on the wheel: 5, 1 or none. Lights with 2 to 4 count as one, and
// those that have not told yet as five.
int colorSlotClassOfDevice(const BleDevice& light);

// How many points the wheel gives a light: 5 or 1.
int colorSlotCount(const BleDevice& light);

// Lights with a single colour share those of a scene among them, each beginning at its own: where
// it stands among them, as they follow each other on a light.
int firstSceneColor(const BleDevice& light, const SceneModel& scene);

// The five colours with which the wheel begins for a light: those of the scene that shines, its
// white, that of its candle, or its own. A light that has fewer repeats its last one.
QList<PaletteColorPoint> paletteSource(const BleDevice& light);

// A light keeps 16 bits of each number.
bool isSameColor(XyPoint a, XyPoint b);

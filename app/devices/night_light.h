#pragma once

#include "ble_device.h"

// Of several lights that are dimmed together, one may glow for somebody who sleeps. It stays so
// until all are to shine more.

// Beside lights as bright as `others`. The scene "Night Light" has 10 %.
inline bool isNightLight(double brightness, double others) {
  return brightness < 0.15 && brightness < others / 2;
}
// They are set to the `wanted` brightness by somebody who began at another. Whoever takes a knob
// beside its middle moves it a little at once.
inline bool asksForMore(double wanted, double before) { return wanted > before + 0.03; }

// The lights that one slider dims. A drag is known by the brightness `before` it.
class DimmedTogether {
 public:
  // A night light that would be brightened by somebody who dims the others. What the same drag has
  // made so dim is none.
  bool isDimEnough(const BleDevice& light, double wanted, double before) const;
  void setBrightness(BleDevice& light, double wanted, double before);

 private:
  double before_ = 0;
  QHash<QString, double> made_;  // By id.
};

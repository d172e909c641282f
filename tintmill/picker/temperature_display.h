#pragma once

#include "color/values.h"

namespace hue_recovered {

// The wheel of colour temperatures. A position runs evenly in mired from 0 at 1000 K to 1 at 20000
// K.
class TemperatureDisplay {
 public:
  static double NormalizedToKelvin(double position);
  static double KelvinToNormalized(double kelvin);

  // What the wheel shows: from candle light over white to a blue sky.
  static Rgb NormalizedToWheelRgb(double position);

  // What a light shows.
  static Rgb KelvinToLightRgb(double kelvin, double brightness);
  static Rgb NormalizedToLightRgb(double position, double brightness);
};

}  // namespace hue_recovered

#pragma once

#include "color/hue.h"
#include "color/values.h"

// Colour temperatures, in kelvin or in mired, which is 1,000,000 / kelvin and closer to what eyes
// see: 50 mired look like the same step everywhere.
namespace hue_recovered {

class ColorTemperature {
 public:
  static double TemperatureToMired(double kelvin);  // 1000 to 100000 K.
  static double MiredToTemperature(double mired);

  // The chromaticity of a black body. It ends at 1667 K.
  static Xy BblXyFromTemperature(double kelvin);
  // Lifted a little to the green, as lamps of this temperature are built.
  static Xy BblAnsiXyFromTemperature(double kelvin);

  // The temperature that a chromaticity looks like, by Robertson's method; 0 for an impossible one.
  static double CctCieFromXy(const Xy& xy);
  // The same with straighter isotherms below the locus, where pinks and purples lie. The one to
  // use.
  static double CctFromXy(const Xy& xy);
};

// The black body by the cubic approximation of Kim and others; within 0.001 of the above.
Xy PlanckianLocusPoint(double kelvin);

// The colour of a white, through the standard mapping.
Rgb WhiteRgbFromMired(double mired, double brightness, AngleWrap wrap = AngleWrap::kFloor);

// The x of the white that a chromaticity is a tint of.
double LocusReferenceX(const Xy& xy);

}  // namespace hue_recovered

/*
 * Converts between encoded sRGB and chromaticities. One way decodes the channels and goes through
 * XYZ; the way back serves two targets that differ only in their matrix.
 */
#include "color/chromaticity.h"

#include <algorithm>
#include <cmath>

#include "color/matrix.h"
#include "color/rgb.h"

namespace hue_recovered {
namespace {

// Inverted from the forward matrix, so that the two directions belong together.
constexpr Matrix kXyzToSrgb = Inverse(kSrgbToXyz);
constexpr Matrix kXyzToDisplay{{{1.656492, -0.354851, -0.255038},
                                {-0.707196, 1.655397, 0.036152},
                                {0.051713, -0.121364, 1.011530}}};

// Negative values take the straight branch, so pow never gets a negative base.
double DecodeUnclamped(double value) {
  return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
}

Rgb XyToRgb(const Matrix& to_rgb, const Xy& xy, double luminance) {
  const double Y = Clamp01(luminance);
  const Xyz at_one = XyzOf(xy);
  const Rgb linear = ToRgb(to_rgb, {at_one.X * Y, at_one.Y * Y, at_one.Z * Y});
  // A channel above 1 scales all three down, which keeps their ratio: a largest channel of 2
  // halves each. Darker colours aren't brightened, as the divisor is at least 1.
  const double scale = 1.0 / std::max(LargestChannel(linear), 1.0);
  return SrgbEncode(Rgb{linear.red * scale, linear.green * scale, linear.blue * scale});
}

}  // namespace

Xy SrgbToXy(const Rgb& color) {
  const Rgb linear{DecodeUnclamped(color.red), DecodeUnclamped(color.green),
                   DecodeUnclamped(color.blue)};
  return XyOf(ToXyz(kSrgbToXyz, linear), kD65);
}

Rgb XyToSrgb(const Xy& xy, double luminance) { return XyToRgb(kXyzToSrgb, xy, luminance); }

Rgb XyToDisplayRgb(const Xy& xy, double luminance) { return XyToRgb(kXyzToDisplay, xy, luminance); }

}  // namespace hue_recovered

/*
 * Converts between sRGB, linear RGB and Oklab, and between Oklab's Cartesian and polar forms. On
 * the way in, linear channels are mixed into three values, cube roots are taken and the roots are
 * mixed again; the way back cubes instead.
 */
#include "color/oklab.h"

#include <bit>
#include <cmath>
#include <cstdint>

#include "color/hue.h"
#include "color/rgb.h"

namespace hue_recovered {
namespace {

// Four times as fast as std::cbrt, of which a photo would want three million. A third of the bits
// is a third of the exponent: a guess that two steps of Halley's method make exact to 14 digits.
double CubeRoot(double x) {
  // Zero, negative and NaN input all give 0, as the bit trick below holds for positive numbers
  // only.
  if (!(x > 0)) return 0;
  // Dividing the bits also divides the exponent's bias, and the constant adds about two thirds of
  // it back. For x = 1 the guess is about 0.983.
  double root = std::bit_cast<double>(std::bit_cast<uint64_t>(x) / 3 + 0x2A9F7893782DA1CE);
  for (int i = 0; i < 2; ++i) {
    const double cube = root * root * root;
    root *= (cube + 2 * x) / (2 * cube + x);
  }
  return root;
}

}  // namespace

double Oklab::chroma() const { return std::sqrt(a * a + b * b); }
double Oklab::hue() const { return RadiansOf(a, b); }
double Oklab::turn() const { return TurnOf(a, b); }

Oklab OklabFromPolar(double lightness, double chroma, double radians) {
  return {lightness, chroma * std::cos(radians), chroma * std::sin(radians)};
}

// The path is a straight line, not an arc of hue: halfway between a = 0.1 and a = -0.1 the a is 0,
// so opposite hues pass through grey.
Oklab Lerp(const Oklab& from, const Oklab& to, double t) {
  return {from.L + (to.L - from.L) * t, from.a + (to.a - from.a) * t, from.b + (to.b - from.b) * t};
}

// Each row of weights sums to 1, so a grey gives three equal roots and a and b near 0. Linear
// 0.125 in every channel has an L of 0.5.
Oklab LinearToOklab(const Rgb& c) {
  const double l = CubeRoot(0.4122214708 * c.red + 0.5363325363 * c.green + 0.0514459929 * c.blue);
  const double m = CubeRoot(0.2119034982 * c.red + 0.6806995451 * c.green + 0.1073969566 * c.blue);
  const double s = CubeRoot(0.0883024619 * c.red + 0.2817188376 * c.green + 0.6299787005 * c.blue);
  return {0.2104542553 * l + 0.7936177850 * m - 0.0040720468 * s,
          1.9779984951 * l - 2.4285922050 * m + 0.4505937099 * s,
          0.0259040371 * l + 0.7827717662 * m - 0.8086757660 * s};
}

Oklab SrgbToOklab(const Rgb& color) { return LinearToOklab(SrgbDecode(color)); }

Rgb OklabToLinear(const Oklab& color) {
  const auto cube = [](double v) { return v * v * v; };
  const double l = cube(color.L + 0.3963377774 * color.a + 0.2158037573 * color.b);
  const double m = cube(color.L - 0.1055613458 * color.a - 0.0638541728 * color.b);
  const double s = cube(color.L - 0.0894841775 * color.a - 1.2914855480 * color.b);
  return {4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
          -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
          -0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s};
}

Rgb OklabToSrgb(const Oklab& color) { return SrgbEncode(OklabToLinear(color)); }

}  // namespace hue_recovered

/*
 * Converts sRGB colours to CIELUV by way of XYZ, and back from lightness, chroma and hue in turns.
 * Both directions refer to the same white, so they have to change together. Near black the
 * chromaticity is undefined, and each direction returns zeros there instead of dividing by almost
 * nothing.
 */
#include "reverse/luv.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/matrix.h"
#include "color/rgb.h"
#include "palette/path_sorter.h"

namespace hue_reverse {
namespace {

using hue_recovered::Rgb;
using hue_recovered::Xyz;

constexpr double kWhiteU = 0.19783982482140777;
constexpr double kWhiteV = 0.4683363029324097;
constexpr double kTiny = 1e-12;

constexpr hue_recovered::Matrix kXyzToSrgb = {{{3.2404542, -1.5371385, -0.4985314},
                                               {-0.969266, 1.8760108, 0.041556},
                                               {0.0556434, -0.2040259, 1.0572252}}};

// Undoes the CIE lightness curve: a cube above 8, a straight line below. Both give 0.008856 at 8,
// so there is no jump.
double YFromLightness(double lightness) {
  const double f = (lightness + 16) / 116;
  return lightness > 8 ? f * f * f : lightness / 903.2962962962963;
}

}  // namespace

double Luv::Chroma() const { return std::hypot(u, v); }
double Luv::Hue() const { return hue_recovered::TurnOf(u, v); }

Luv RgbToLuv(const Rgb& color) {
  const Xyz xyz = hue_palette::RgbToXyz(color);
  const double lightness = hue_palette::LightnessFromY(xyz.Y);
  const double sum = xyz.X + 15 * xyz.Y + 3 * xyz.Z;
  if (lightness <= kTiny || sum <= kTiny) return {};
  return {lightness, 13 * lightness * (4 * xyz.X / sum - kWhiteU),
          13 * lightness * (9 * xyz.Y / sum - kWhiteV)};
}

Rgb LchUvToRgb(double lightness, double chroma, double hue) {
  if (lightness <= kTiny) return {};
  const double angle = 2 * hue_recovered::kPi * hue;
  const double u = chroma * std::cos(angle) / (13 * lightness) + kWhiteU;
  const double v = chroma * std::sin(angle) / (13 * lightness) + kWhiteV;
  const double y = YFromLightness(lightness);
  Xyz xyz = {0, y, 0};
  // With v near 0 the divisions fail, so Y alone is kept.
  if (std::abs(v) > kTiny) {
    xyz = {y * 9 * u / (4 * v), y, y * (12 - 3 * u - 20 * v) / (4 * v)};
  }
  Rgb linear = ToRgb(kXyzToSrgb, xyz);
  // Negative channels are cut first, then all are divided by the largest if it exceeds 1, which
  // keeps their ratios: linear (1.2, 0.6, -0.1) becomes (1, 0.5, 0). This has to happen before the
  // encoding.
  linear = {std::max(linear.red, 0.0), std::max(linear.green, 0.0), std::max(linear.blue, 0.0)};
  const double excess = std::max(LargestChannel(linear), 1.0);
  return SrgbEncode(Rgb{linear.red / excess, linear.green / excess, linear.blue / excess});
}

double LuvDistance(const Luv& a, const Luv& b) {
  return std::hypot(a.L - b.L, a.u - b.u, a.v - b.v);
}

}  // namespace hue_reverse

/*
 * Rates a bin by its hue, saturation and value: which family it belongs to, how warm or cool it
 * is, and how much to favour it. The functions share no state. Each one that takes a single bin
 * goes through HueDegrees first, so a turn outside 0..1 is wrapped before a band or bell sees it.
 * PaletteDistance compares two hues as turns instead.
 */
#include "recovered/color_scores.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/rgb.h"
#include "recovered/color_steps.h"

namespace hue_recovered {

double HueDegrees(double turn) { return WrapUnit(turn) * 360; }

double HueBell(double degrees, double center, double width) {
  const double distance = (degrees - center) / width;
  return std::exp(-distance * distance);
}

// Red runs through 0, hence the "or": 350 and 20 are both red, while 34 is already yellow. Hues
// from 74 up to 176 and from 292 up to 344 fall through to kOther.
HueFamily HueFamilyOf(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  if (hue >= 344 || hue < 34) return HueFamily::kRed;
  if (hue < 74) return HueFamily::kYellow;
  if (hue >= 176 && hue < 236) return HueFamily::kCyan;
  if (hue >= 236 && hue < 292) return HueFamily::kBlue;
  return HueFamily::kOther;
}

double VioletBell(const Bin& bin) { return HueBell(HueDegrees(bin.h), 262, 26); }
double CyanBell(const Bin& bin) { return HueBell(HueDegrees(bin.h), 216, 28); }

double WarmScore(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  return bin.s * bin.v *
         std::max({HueBell(hue, 8, 24), HueBell(hue, 28, 20), HueBell(hue, 58, 24)});
}

// Without saturation a colour still keeps 0.35 of its weight here, whereas WarmScore drops to 0.
double CoolScore(const Bin& bin) {
  return (0.35 + 0.65 * bin.s) * bin.v * std::max(VioletBell(bin), CyanBell(bin));
}

double TealScore(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  if (hue < 160 || hue > 205) return 0;
  return HueBell(hue, 186, 20) * (0.25 + 0.75 * Clamp01((bin.s - 0.45) / 0.40)) *
         (0.18 + 0.82 * Clamp01((bin.v - 0.34) / 0.26));
}

double WarmCoolLiftBias(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  // Peaks at saturation 0.46 with value 0.92 or more: at hue 28 that gives 1.62. At value 0.68 or
  // below the result is 1.
  return 1 + 0.62 * (1 - Clamp01(std::abs(bin.s - 0.46) / 0.28)) * Clamp01((bin.v - 0.68) / 0.24) *
                 std::max({HueBell(hue, 28, 22), HueBell(hue, 66, 24), HueBell(hue, 212, 26)});
}

double HueBandBias(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  if (hue <= 20 || hue >= 345) return 1.18;
  if (hue >= 200 && hue <= 250) return 1.28;
  if (hue >= 80 && hue <= 140) return 0.68;
  return 1;
}

bool IsStrongOrange(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  return hue >= 14 && hue <= 40 && bin.s >= 0.58 && bin.v >= 0.78;
}

double PaletteDistance(const Bin& a, const Bin& b) {
  return std::min(3 * HueDistance(a.h, b.h), 1.0) + 0.35 * std::abs(a.s - b.s) +
         0.2 * std::abs(a.v - b.v);
}

}  // namespace hue_recovered

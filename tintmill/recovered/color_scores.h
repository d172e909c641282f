#pragma once

#include "color/values.h"
#include "recovered/extractor_records.h"

// What the picks that go beyond the usual way see in a colour.
namespace hue_recovered {

// 0..360, whatever the turn.
double HueDegrees(double turn);

// 1 at the centre, fading to both sides. All in degrees; it does not go round the circle.
double HueBell(double degrees, double center, double width);

enum class HueFamily { kRed = 0, kYellow = 1, kCyan = 2, kBlue = 3, kOther = 4 };
constexpr int kHueFamilies = 5;
HueFamily HueFamilyOf(const Bin& bin);
inline bool IsCool(HueFamily family) {
  return family == HueFamily::kCyan || family == HueFamily::kBlue;
}

double WarmScore(const Bin& bin);
double CoolScore(const Bin& bin);
double TealScore(const Bin& bin);
double VioletBell(const Bin& bin);
double CyanBell(const Bin& bin);

// Above 1 for soft colours between the warm and the cool ones, which bridge them.
double WarmCoolLiftBias(const Bin& bin);
// Above 1 for reds and blues, below for greens.
double HueBandBias(const Bin& bin);

// Orange enough to stand out among warm colours.
bool IsStrongOrange(const Bin& bin);

// How different two colours look next to each other.
double PaletteDistance(const Bin& a, const Bin& b);

}  // namespace hue_recovered

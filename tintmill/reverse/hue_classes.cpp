/*
 * Tests whether a bin belongs to a family of colours, and compares and orders hues. A family is a
 * row of constant bounds for hue, saturation and value, and its test hands the bin to
 * Family::Contains. Hues come in as turns and pass through HueDegrees before they meet a bound.
 * The families overlap, so one bin can belong to several, and the order of tests matters to a
 * caller that wants one answer.
 */
#include "reverse/hue_classes.h"

#include <cmath>

#include "color/hue.h"

namespace hue_reverse {
namespace {

constexpr double kAny = 1e9;

// Degrees, all bounds included. A family whose first hue is above its last one straddles red.
struct Family {
  double firstHue, lastHue;
  double minSaturation, maxSaturation;
  double minValue;

  bool Contains(const Bin& bin) const {
    const double hue = HueDegrees(bin.h);
    // With bounds of 346 and 14 degrees the second form applies: 350 and 10 fit, 180 does not.
    const bool hueFits =
        firstHue <= lastHue ? hue >= firstHue && hue <= lastHue : hue >= firstHue || hue <= lastHue;
    return hueFits && bin.s >= minSaturation && bin.s <= maxSaturation && bin.v >= minValue;
  }
};

constexpr Family kPaleWarm = {22, 52, 0.16, 0.46, 0.60};
constexpr Family kCream = {20, 58, 0.04, 0.35, 0.78};
constexpr Family kPaleYellowGreen = {55, 110, 0.08, 0.42, 0.78};
constexpr Family kYellowGreen = {62, 108, 0.24, kAny, 0.40};
constexpr Family kLime = {58, 102, 0.28, kAny, 0.55};
constexpr Family kYellow = {45, 95, 0.25, kAny, 0.40};
constexpr Family kYellowTail = {44, 66, 0.55, kAny, 0.68};
constexpr Family kCoolBlue = {190, 230, 0.24, kAny, 0.48};
constexpr Family kVividBlue = {195, 230, 0.42, kAny, 0.68};
constexpr Family kSoftRed = {346, 14, 0.38, 0.62, 0.84};
constexpr Family kStrongOrange = {8, 28, 0.78, kAny, 0.88};
// Hue alone decides here, since the other bounds are out of reach; greys can pass too.
constexpr Family kYellowGreenFamily = {40, 115, -kAny, kAny, -kAny};

}  // namespace

// Families begin at whole degrees, and so do pure colours: whether a green counts as 120 degrees
// must not depend on the last digit of a mean.
double HueDegrees(double hue) { return std::round(hue_recovered::WrapUnit(hue) * 360e9) / 1e9; }

// With a width of 30, hues 10 degrees apart give 1 - 10 / 30 = 0.67. The width must not be 0.
double HueCloseness(double a, double b, double widthDegrees) {
  return 1 - std::min(std::abs(HueDegrees(a) - HueDegrees(b)) / widthDegrees, 1.0);
}

bool IsWarmHue(double hue) {
  const double degrees = HueDegrees(hue);
  return degrees < 120 || degrees >= 330;
}

// Hues below 120 move up a full turn to follow those from 330 on: 350 stays 350 and 10 becomes
// 370.
double WarmHueKey(const Bin& bin) {
  const double degrees = HueDegrees(bin.h);
  return degrees < 120 ? degrees + 360 : degrees;
}

bool IsPaleWarmBin(const Bin& bin) { return kPaleWarm.Contains(bin); }
bool IsCreamBin(const Bin& bin) { return kCream.Contains(bin); }
bool IsPaleYellowGreenBin(const Bin& bin) { return kPaleYellowGreen.Contains(bin); }
bool IsYellowGreenBin(const Bin& bin) { return kYellowGreen.Contains(bin); }
bool IsLimeBin(const Bin& bin) { return kLime.Contains(bin); }
bool IsYellowBin(const Bin& bin) { return kYellow.Contains(bin); }
bool IsYellowTailBin(const Bin& bin) { return kYellowTail.Contains(bin); }
bool IsCoolBlueBin(const Bin& bin) { return kCoolBlue.Contains(bin); }
bool IsVividBlueBin(const Bin& bin) { return kVividBlue.Contains(bin); }
bool IsSoftRedBin(const Bin& bin) { return kSoftRed.Contains(bin); }
bool IsStrongOrangeBin(const Bin& bin) { return kStrongOrange.Contains(bin); }
bool IsYellowGreenFamilyHue(const Bin& bin) { return kYellowGreenFamily.Contains(bin); }

bool ContainsPaleWarmBin(const Bins& bins) {
  return std::any_of(bins.begin(), bins.end(), IsPaleWarmBin);
}

}  // namespace hue_reverse

/*
 * Converts between chromaticities and white temperatures by way of a table of isotherms in the (u,
 * v) plane. From a colour, PlaceOf finds the two rows around it and interpolates their mired; from
 * a temperature, PlaceOfMired finds the rows and LocusPointAtTemperature turns the interpolated
 * point back into x and y. PlanckianLocusPoint and LocusReferenceX do without that table: one
 * evaluates cubics, the other walks a fan of lines. Both tables are searched from the front and
 * rely on their order.
 */
#include "color/temperature.h"

#include <algorithm>
#include <cmath>

#include "color/lookup.h"
#include "color/mapper.h"

namespace hue_recovered {
namespace {

// CIE 1960, the plane in which isotherms cross the locus at right angles.
struct Uv {
  double u = 0, v = 0;
};

// For whatever IsChromaticity lets through, d stays above 1, so the guard matters only to other
// input. D65 gives d = 6.3226 and (0.1978, 0.3122).
Uv ToUv(const Xy& xy) {
  const double d = 12.0 * xy.y - 2.0 * xy.x + 3.0;
  if (std::fabs(d) <= 1e-12) return {};
  return {4.0 * xy.x / d, 6.0 * xy.y / d};
}

Xy ToXy(const Uv& uv) {
  const double d = 2.0 * uv.u - 8.0 * uv.v + 4.0;
  if (std::fabs(d) <= 1e-12) return {};
  return {3.0 * uv.u / d, 2.0 * uv.v / d};
}

// The slope is dv/du of the isotherm where it crosses the locus. Rows must ascend in mired, since
// both searches stop at the first row that is not passed.
struct Isotherm {
  double mired;
  Uv locus;
  double slope;
};

// A. R. Robertson, "Computation of correlated color temperature and distribution temperature",
// 1968.
constexpr Isotherm kIsotherms[] = {{0, {0.18006, 0.26352}, -0.24341},
                                   {10, {0.18066, 0.26589}, -0.25479},
                                   {20, {0.18133, 0.26846}, -0.26876},
                                   {30, {0.18208, 0.27119}, -0.28539},
                                   {40, {0.18293, 0.27407}, -0.30470},
                                   {50, {0.18388, 0.27709}, -0.32675},
                                   {60, {0.18494, 0.28021}, -0.35156},
                                   {70, {0.18611, 0.28342}, -0.37915},
                                   {80, {0.18740, 0.28668}, -0.40955},
                                   {90, {0.18880, 0.28997}, -0.44278},
                                   {100, {0.19032, 0.29326}, -0.47888},
                                   {125, {0.19462, 0.30141}, -0.58204},
                                   {150, {0.19962, 0.30921}, -0.70471},
                                   {175, {0.20525, 0.31647}, -0.84901},
                                   {200, {0.21142, 0.32312}, -1.0182},
                                   {225, {0.21807, 0.32909}, -1.2168},
                                   {250, {0.22511, 0.33439}, -1.4512},
                                   {275, {0.23247, 0.33904}, -1.7298},
                                   {300, {0.24010, 0.34308}, -2.0637},
                                   // Some prints have u 0.24702 here, a misprint.
                                   {325, {0.24792, 0.34655}, -2.4681},
                                   {350, {0.25591, 0.34951}, -2.9641},
                                   {375, {0.26400, 0.35200}, -3.5814},
                                   {400, {0.27218, 0.35407}, -4.3633},
                                   {425, {0.28039, 0.35577}, -5.3762},
                                   {450, {0.28863, 0.35714}, -6.7262},
                                   {475, {0.29685, 0.35823}, -8.5955},
                                   {500, {0.30505, 0.35907}, -11.324},
                                   {525, {0.31320, 0.35968}, -15.628},
                                   {550, {0.32129, 0.36011}, -23.325},
                                   {575, {0.32931, 0.36038}, -40.770},
                                   {600, {0.33724, 0.36051}, -116.45}};
constexpr int kLastIsotherm = static_cast<int>(std::size(kIsotherms)) - 1;

enum class Slopes { kRobertson, kFlat };

// Positive on the side of higher temperatures.
double DistanceTo(const Isotherm& line, const Uv& p, Slopes slopes) {
  // The result grows with mired: seen from the row of 0 mired, the locus point of 200 mired lies
  // at +0.065. One slope for all rows makes the isotherms parallel, so they cannot cross below the
  // locus.
  const double slope = slopes == Slopes::kFlat ? -0.5 : line.slope;
  return ((p.v - line.locus.v) - (p.u - line.locus.u) * slope) / std::sqrt(1.0 + slope * slope);
}

// Two neighbouring isotherms and a place between them, 0 on the first and 1 on the second.
struct Place {
  const Isotherm& from;
  const Isotherm& to;
  double t;

  double mired() const { return from.mired + (to.mired - from.mired) * t; }
  double slope() const { return from.slope + (to.slope - from.slope) * t; }
  Uv locus() const {
    return {from.locus.u + (to.locus.u - from.locus.u) * t,
            from.locus.v + (to.locus.v - from.locus.v) * t};
  }
};

// Stops at the first row that the point does not lie beyond, so `before` is positive, `after` is
// not, and t falls between 0 and 1. Ahead of the first row or past the last, both ends are the
// same row; equal distances would divide by zero, and there every t yields that row. The result
// thus stays within 0 to 600 mired.
Place PlaceOf(const Uv& p, Slopes slopes) {
  int upper = 0;
  while (upper < kLastIsotherm && DistanceTo(kIsotherms[upper], p, slopes) > 0.0) ++upper;
  const bool beyond = DistanceTo(kIsotherms[upper], p, slopes) > 0.0;
  const Isotherm& from = kIsotherms[beyond ? upper : std::max(upper - 1, 0)];
  const Isotherm& to = kIsotherms[upper];
  const double before = DistanceTo(from, p, slopes), after = DistanceTo(to, p, slopes);
  return {from, to, before == after ? 0.5 : before / (before - after)};
}

// 6500 K is 153.8 mired, between the rows 150 and 175, with t = 0.154. Past 600 mired t is held at
// 1; at 0 or less both ends are the first row and the step is 0, which must not divide.
Place PlaceOfMired(double mired) {
  int upper = 0;
  while (upper < kLastIsotherm && mired > kIsotherms[upper].mired) ++upper;
  const Isotherm& from = kIsotherms[std::max(upper - 1, 0)];
  const Isotherm& to = kIsotherms[upper];
  const double step = to.mired - from.mired;
  return {from, to, step > 0.0 ? std::min((mired - from.mired) / step, 1.0) : 0.0};
}

Xy LocusPointAtTemperature(double kelvin, double offset) {
  const Place place = PlaceOfMired(ColorTemperature::TemperatureToMired(kelvin));
  const double slope = place.slope();
  // (n, slope * n) is a unit vector along the isotherm, which makes the offset a distance in (u,
  // v). As the slopes are negative, going against it lowers u and raises v, towards green, at the
  // same temperature.
  const double n = 1.0 / std::sqrt(1.0 + slope * slope);
  const Uv locus = place.locus();
  return ToXy({locus.u - n * offset, locus.v - slope * n * offset});
}

bool IsChromaticity(const Xy& xy) {
  return xy.x >= 0.0 && xy.y >= 0.0 && xy.x + xy.y < 1.0;  // NaN is none.
}

// By how much lamps of ANSI C78.377 lie above the locus.
double AnsiOffset(double kelvin) {
  // Negated because mired falls as kelvin rises and the lookup needs ascending inputs. 5000 K
  // becomes -200, between -222.1 and -198.8, and gets 0.001975. Outside the table the offset stays
  // at 0 or 0.0031.
  const auto mired = [](double k) { return -ColorTemperature::TemperatureToMired(k); };
  static const CurvePoint offsets[] = {
      {mired(2238), 0},      {mired(2460), 0},     {mired(2725), 0},      {mired(3045), 0.0001},
      {mired(3465), 0.0005}, {mired(3985), 0.001}, {mired(4503), 0.0015}, {mired(5029), 0.002},
      {mired(5667), 0.0025}, {mired(6532), 0.0031}};
  return LinearCurveLookup(offsets, mired(kelvin));
}

// Whites along the locus, each with the ends of a line through it: everything on this line is a
// tint of this white. The first end is greenish, the second pinkish.
struct WhiteLine {
  Xy white, green, pink;
};
// Ordered by ascending x, from the coldest white to the warmest, as LocusReferenceX needs. The two
// ends need not be in line with the white, as the first row shows, so each half is tested on its
// own.
constexpr WhiteLine kWhiteLines[] = {
    {{0.3127, 0.329}, {0.036195, 0.3399}, {0.25, 0.0}},
    {{0.3216915187594558, 0.33779835859277285}, {0.01387, 0.750186}, {0.575, 0.0}},
    {{0.3390297960766767, 0.351739612036929}, {0.301604, 0.692308}, {0.73469, 0.26531}},
    {{0.36208854183813444, 0.37086977868404647}, {0.444062, 0.554714}, {0.691504, 0.308342}},
    {{0.4053418612244898, 0.39085160823717474}, {0.464986, 0.53393}, {0.680079, 0.319747}},
    {{0.43657898148148144, 0.4041745241092054}, {0.492405, 0.506615}, {0.665764, 0.334011}},
    {{0.45969329615225535, 0.4103653534462065}, {0.512486, 0.486591}, {0.648233, 0.351395}}};
constexpr int kWhiteLineCount = static_cast<int>(std::size(kWhiteLines));

// The cross product of origin->a and origin->b: positive when b lies to the left of a.
double Cross(const Xy& origin, const Xy& a, const Xy& b) {
  return (a.x - origin.x) * (b.y - origin.y) - (a.y - origin.y) * (b.x - origin.x);
}

double DistanceToLine(const Xy& from, const Xy& to, const Xy& p) {
  const double length = std::hypot(to.x - from.x, to.y - from.y);
  return length <= 1e-12 ? 0.0 : std::fabs(Cross(from, to, p)) / length;
}

}  // namespace

// The comparison is written so that NaN takes the lower bound, 1000 K.
double ColorTemperature::TemperatureToMired(double kelvin) {
  return 1e6 / std::min(kelvin > 1000.0 ? kelvin : 1000.0, 100000.0);
}

// The limits mirror those of TemperatureToMired. The 0 mired that PlaceOf can return becomes
// 100000 K here, not a division by zero.
double ColorTemperature::MiredToTemperature(double mired) {
  return 1e6 / std::min(mired > 10.0 ? mired : 10.0, 1000.0);
}

Xy ColorTemperature::BblXyFromTemperature(double kelvin) {
  return LocusPointAtTemperature(kelvin, 0.0);
}

Xy ColorTemperature::BblAnsiXyFromTemperature(double kelvin) {
  return LocusPointAtTemperature(kelvin, AnsiOffset(kelvin));
}

double ColorTemperature::CctCieFromXy(const Xy& xy) {
  if (!IsChromaticity(xy)) return 0.0;
  return MiredToTemperature(PlaceOf(ToUv(xy), Slopes::kRobertson).mired());
}

double ColorTemperature::CctFromXy(const Xy& xy) {
  if (!IsChromaticity(xy)) return 0.0;
  const Uv uv = ToUv(xy);
  const double mired = PlaceOf(uv, Slopes::kRobertson).mired();
  const Uv locus = PlaceOfMired(mired).locus();
  if (uv.v >= locus.v) return MiredToTemperature(mired);
  const double distance = std::hypot(uv.u - locus.u, uv.v - locus.v);
  // Below the locus the two readings are mixed in mired: up to a distance of 0.001 Robertson's
  // alone, from 0.01 the flat one alone, at 0.0055 half of each. The ramp keeps the temperature
  // from jumping at the locus.
  const double blend = std::clamp((distance - 0.001) / 0.009, 0.0, 1.0);
  return MiredToTemperature((1.0 - blend) * mired + blend * PlaceOf(uv, Slopes::kFlat).mired());
}

Xy PlanckianLocusPoint(double kelvin) {
  // The lower bound is 600 mired, where the isotherm table ends too; NaN also lands there.
  const double t = std::min(kelvin > 1e6 / 600.0 ? kelvin : 1e6 / 600.0, 100000.0);
  const auto cubic = [](double v, double a, double b, double c, double d) {
    return ((a * v + b) * v + c) * v + d;
  };
  // x is a cubic in 1 / t, and y below a cubic in x, with coefficients chosen by t. 4000 K gives
  // (0.3805, 0.3767).
  const double x = t <= 4000.0 ? cubic(1.0 / t, -2.661239e8, -234358.9, 877.6956, 0.17991)
                               : cubic(1.0 / t, -3.0258469e9, 2107037.9, 222.6347, 0.24039);
  if (t <= 2222.0) return {x, cubic(x, -1.1063814, -1.3481102, 2.18555832, -0.20219683)};
  if (t <= 4000.0) return {x, cubic(x, -0.9549476, -1.37418593, 2.09137015, -0.16748867)};
  return {x, cubic(x, 3.081758, -5.8733867, 3.75112997, -0.37001483)};
}

Rgb WhiteRgbFromMired(double mired, double brightness, AngleWrap wrap) {
  const double kelvin = ColorTemperature::MiredToTemperature(mired);
  return Warp2021XyToRgb(ColorTemperature::BblXyFromTemperature(kelvin), brightness, wrap);
}

double LocusReferenceX(const Xy& xy) {
  Xy previous{};
  int found = 0;
  bool pinkish = false;
  // Looks for the first line that has the colour on its cold side. Whether the pink or the green
  // half is tested depends on which side of the chord to the previous white the colour lies; the
  // first line uses the origin instead.
  for (; found < kWhiteLineCount; ++found) {
    const WhiteLine& line = kWhiteLines[found];
    pinkish = Cross(line.white, previous, xy) > 0.0;
    const Xy& end = pinkish ? line.pink : line.green;
    if (pinkish == (Cross(line.white, end, xy) < 0.0)) break;
    previous = line.white;
  }
  if (found == 0) return kWhiteLines[0].white.x;
  if (found == kWhiteLineCount) return kWhiteLines[kWhiteLineCount - 1].white.x;
  // Between two lines, the nearer one counts more.
  const WhiteLine& before = kWhiteLines[found - 1];
  const WhiteLine& after = kWhiteLines[found];
  const double to_before = DistanceToLine(before.white, pinkish ? before.pink : before.green, xy);
  const double to_after = DistanceToLine(after.white, pinkish ? after.pink : after.green, xy);
  const double sum = to_before + to_after;
  // With 0.01 to the line before and 0.03 to the one after, t is 0.75, so the white before counts
  // three quarters. When both distances vanish, the quotient would be noise or 0 / 0, and the
  // middle is taken.
  const double t = sum >= 1e-6 ? to_after / sum : 0.5;
  return t * before.white.x + (1.0 - t) * after.white.x;
}

}  // namespace hue_recovered

/*
 * Turns RGB colours into the chromaticity a light has to show plus a brightness, and back, by two
 * mappings. The 2021 way in bends saturation and hue in HSV at full brightness, applies a matrix
 * and then bends the xy plane from one rim to another; the way back starts from the plane with the
 * two rims swapped. The legacy mapping has just a matrix and the plane warp. The way in reports
 * the largest clamped channel as brightness, beside xy, so brightness takes no part in the warps.
 */
#include "color/mapper.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "color/lookup.h"
#include "color/matrix.h"
#include "color/plane.h"
#include "color/rgb.h"

namespace hue_recovered {
namespace {

// This is also the fixed centre of the legacy warps, so a new value would move both mappings.
constexpr Xy kWhite = kGamut2021.white;

constexpr Matrix kRgbToXyz =
    MatrixFromPrimaries(kWhite, kGamut2021.red, kGamut2021.green, kGamut2021.blue);
constexpr Matrix kXyzToRgb = Inverse(kRgbToXyz);

// Where the matrix puts the colours of the rim, and where the lights shall show them.
constexpr Xy kMatrixRim[] = {
    {0.6915, 0.3083}, {0.64387881, 0.3440684},  {0.41759812, 0.51402841}, {0.30899319, 0.59560185},
    {0.17, 0.7},      {0.16899424, 0.66094284}, {0.16066119, 0.33734281}, {0.15660822, 0.17995261},
    {0.1532, 0.0476}, {0.18634218, 0.06365084}, {0.37893806, 0.15692549}};
// Corners pair up by index with the list above, so both need the same length and order. Green,
// (0.17, 0.7), is entry 4 above and goes to about (0.248, 0.641) here, while red at 0 and blue at
// 8 are equal in both lists and stay put.
constexpr Xy kLightRim[] = {
    {0.6915, 0.3083},         {0.62027494, 0.36179733}, {0.4495957, 0.48999494},
    {0.35549521, 0.56067407}, {0.24811497, 0.64132764}, {0.17, 0.7},
    {0.15951943, 0.29300457}, {0.1548178, 0.11042464},  {0.1532, 0.0476},
    {0.18500051, 0.06300107}, {0.27050179, 0.10440954}};

// By how many degrees a hue moves.
constexpr CurvePoint kHueShifts[] = {
    {0, 0},    {80, 0},   {100, -4}, {120, -11}, {130, -8.5}, {140, -5},  {160, -2}, {180, 0},
    {200, -1}, {210, -6}, {220, -9}, {240, -11}, {250, -10},  {260, -11}, {280, -9}, {300, 0}};
using HueWarpTable = std::array<CurvePoint, std::size(kHueShifts)>;

constexpr HueWarpTable MakeHueWarp(bool back) {
  HueWarpTable table{};
  for (size_t i = 0; i < table.size(); ++i) {
    const double from = kHueShifts[i].input / 360.0;
    const double to = (kHueShifts[i].input + kHueShifts[i].output) / 360.0;
    table[i] = back ? CurvePoint{to, from} : CurvePoint{from, to};
  }
  // The shifted hues must keep rising with the inputs, as 100, 120 and 130 go to 96, 109 and
  // 121.5. Otherwise two hues would land on one, and the swapped table could not tell them apart.
  std::sort(table.begin(), table.end(),
            [](const CurvePoint& a, const CurvePoint& b) { return a.input < b.input; });
  return table;
}
constexpr HueWarpTable kHueWarp = MakeHueWarp(false);
constexpr HueWarpTable kHueUnwarp = MakeHueWarp(true);

// Keyed by hue in turns. An exponent below 1 lifts a middling saturation and leaves 0 and 1 alone:
// at 11/18, which is 220 degrees, 0.5 becomes 0.5^0.7, about 0.62.
constexpr CurvePoint kSaturationExponents[] = {
    {0.0, 0.93},       {1.0 / 18, 0.81},  {2.0 / 18, 0.81},   {3.0 / 18, 0.87},
    {6.0 / 18, 0.87},  {6.5 / 18, 0.91},  {7.0 / 18, 1.0},    {8.0 / 18, 0.93},
    {10.0 / 18, 0.81}, {11.0 / 18, 0.7},  {12.0 / 18, 0.75},  {13.0 / 18, 0.81},
    {14.0 / 18, 0.87}, {16.0 / 18, 0.87}, {359.0 / 360, 0.93}};

// A point inside or on the edge comes back unchanged, any other goes to the nearest of the three
// edges. NaN fails every comparison here and so ends at the red corner, where the first segment
// starts.
Xy MoveIntoGamut(const Xy& p) {
  const auto& [white, red, green, blue] = kGamut2021;
  const auto weights = WeightsInTriangle(p, red, green, blue);
  if (weights && weights->a >= 0.0 && weights->b >= 0.0 && weights->a + weights->b <= 1.0) return p;
  Xy nearest = ClosestPointOnSegment(red, green, p);
  for (const Xy& candidate :
       {ClosestPointOnSegment(green, blue, p), ClosestPointOnSegment(blue, red, p)}) {
    if (SquaredDistance(candidate, p) < SquaredDistance(nearest, p)) nearest = candidate;
  }
  return nearest;
}

// Encoded, with its largest channel at 1.
Rgb BrightestRgbOf(const Xy& xy) {
  // XyzOf assumes Y = 1, so channels can come out above 1 or, beyond the primaries, below 0.
  // Negative ones are cut first and the rest is divided by the largest: (2, 1, -0.1) becomes (1,
  // 0.5, 0). Encoding without the division would clamp the 2 and change the hue.
  Rgb linear = ToRgb(kXyzToRgb, XyzOf(xy));
  linear = {std::max(linear.red, 0.0), std::max(linear.green, 0.0), std::max(linear.blue, 0.0)};
  const double largest = LargestChannel(linear);
  if (largest <= 1e-12) return {};
  return SrgbEncode(Rgb{linear.red / largest, linear.green / largest, linear.blue / largest});
}

constexpr Matrix kLegacyRgbToXyz{{{0.62590518, 0.15781012, 0.16675471},
                                  {0.26738858, 0.68353493, 0.04907649},
                                  {0.00008308, 0.0739433, 1.01480362}}};
// The inverse of the matrix above, written out and equal to it up to rounding; the two must change
// together.
constexpr Matrix kLegacyXyzToRgb{{{1.75866575, -0.37673822, -0.27076845},
                                  {-0.69157123, 1.61882407, 0.03535321},
                                  {0.0502471, -0.11792419, 0.9828585}}};
constexpr Xy kLegacyMatrixRim[] = {{0.700606, 0.299301},     {0.52812635, 0.44543019},
                                   {0.43331143, 0.52575984}, {0.17241574, 0.74679737},
                                   {0.15124718, 0.34139686}, {0.135503, 0.039879},
                                   {0.37318999, 0.14899404}};
// Paired by index with kLegacyMatrixRim. Entries 0 and 5, the red and blue corners, are the same
// in both.
constexpr Xy kLegacyLightRim[] = {{0.700606, 0.299301},     {0.5426274, 0.44402145},
                                  {0.47696773, 0.50417071}, {0.17201246, 0.74456573},
                                  {0.15232525, 0.30859485}, {0.135503, 0.039879},
                                  {0.33613017, 0.13198098}};

}  // namespace

// The result goes through a local, so `out` keeps its old value when the mapping fails.
Status IColorSpaceMapper::RgbToXy(const Rgb& color, Xy* out) const {
  if (out == nullptr) return Status::Failed("out xy is null");
  Xyb xyb;
  const Status status = RgbToXyb(color, &xyb);
  if (status.ok()) *out = {xyb.x, xyb.y};
  return status;
}

Status IColorSpaceMapper::XyToRgb(const Xy& xy, double brightness, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  return XybToRgb({xy.x, xy.y, brightness}, out);
}

Xy Warp2021RgbToXy(const Rgb& color, AngleWrap wrap) {
  const Rgb clamped = Clamp01(color);
  // Black has no hue to work with. Clamping has already turned NaN and negative channels into 0,
  // so they end here too.
  if (LargestChannel(clamped) <= 0.0) return kWhite;
  // The chromaticity does not depend on the brightness, so the whole way is gone at full
  // brightness.
  Hsv hsv = RgbToHsv(RescaleToBrightness(clamped, 1.0));
  // The exponent belongs to the hue as it came in, so it is read before the next line moves hsv.h.
  hsv.s = std::pow(hsv.s, LinearCurveLookup(kSaturationExponents, hsv.h));
  hsv.h = CircularLookup(kHueWarp, hsv.h, wrap);
  const Xyz xyz = ToXyz(kRgbToXyz, SrgbDecode(HsvToRgb(hsv)));
  return TriangleFanWarp(XyOf(xyz, kWhite), kWhite, kMatrixRim, kLightRim);
}

Rgb Warp2021XyToRgb(const Xy& xy, double brightness, AngleWrap wrap) {
  // The fan warp leaves points outside its polygon where they are, so the point has to be brought
  // into the gamut before the warp, not after it.
  const Xy p = TriangleFanWarp(MoveIntoGamut(xy), kWhite, kLightRim, kMatrixRim);
  Hsv hsv = RgbToHsv(BrightestRgbOf(p));
  hsv.s = std::pow(hsv.s, 1.0 / LinearCurveLookup(kSaturationExponents, hsv.h));
  hsv.h = CircularLookup(kHueUnwarp, hsv.h, wrap);
  return RescaleToBrightness(HsvToRgb(hsv), brightness);
}

// The chromaticity is the same for a dim and a bright version of a colour, so brightness is kept
// apart: (0.2, 0.1, 0) stores 0.2.
Status Warp2021Mapper::RgbToXyb(const Rgb& color, Xyb* out) const {
  if (out == nullptr) return Status::Failed("out xyb is null");
  const Xy xy = Warp2021RgbToXy(color, wrap_);
  *out = {xy.x, xy.y, LargestChannel(Clamp01(color))};
  return Status::Ok();
}

Status Warp2021Mapper::XybToRgb(const Xyb& color, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  *out = Warp2021XyToRgb({color.x, color.y}, color.brightness, wrap_);
  return Status::Ok();
}

Status WarpMapper::RgbToXyb(const Rgb& color, Xyb* out) const {
  if (out == nullptr) return Status::Failed("xyb output is null");
  const Xyz xyz = ToXyz(kLegacyRgbToXyz, SrgbDecode(color));
  // Black takes the default Xy here, not white, and passes through the warp like any other point;
  // its brightness of 0 marks it as dark.
  const Xy xy = SectorWarp(XyOf(xyz, {}), kWhite, kLegacyMatrixRim, kLegacyLightRim);
  *out = {xy.x, xy.y, LargestChannel(Clamp01(color))};
  return Status::Ok();
}

Status WarpMapper::XybToRgb(const Xyb& color, Rgb* out) const {
  if (out == nullptr) return Status::Failed("rgb output is null");
  const Xy xy = SectorWarp({color.x, color.y}, kWhite, kLegacyLightRim, kLegacyMatrixRim);
  // Without y there is no light, wherever the warp takes the point.
  const Rgb linear = ToRgb(kLegacyXyzToRgb, color.y > 1e-12 ? XyzOf(xy) : Xyz{});
  // Brightness multiplies linear channels, so white at 0.5 comes out near 0.735 once encoded.
  // Channels still above 1 are clamped by the encoding.
  const double b = color.brightness;
  *out = SrgbEncode(Rgb{linear.red * b, linear.green * b, linear.blue * b});
  return Status::Ok();
}

Xy ConvertRgbToXybLegacy(const Rgb& color) {
  const Xyz xyz = ToXyz(kLegacyRgbToXyz, SrgbDecode(color));
  // White as the answer for black is also the centre of the fan, which the warp does not move.
  return TriangleFanWarp(XyOf(xyz, kWhite), kWhite, kLegacyMatrixRim, kLegacyLightRim);
}

}  // namespace hue_recovered

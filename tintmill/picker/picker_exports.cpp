/*
 * Puts a C interface over the standard wheel and the anchor palettes. The conversion calls check
 * their pointers, compute in wheel coordinates and write the caller's record as the last step, so
 * a refused request leaves that record as it was. The standard wheel's y runs against that of the
 * display, so y is negated on the way in and points are flipped on the way out. A special request
 * for the colour at a point goes to a palette made from the caller's anchors, or to the built-in
 * one when there are none.
 */
#include <cmath>

#include "color/chromaticity.h"
#include "color/guarded.h"
#include "color/rgb.h"
#include "picker/c_records.h"
#include "picker/scene_inverse.h"
#include "picker/standard_palette.h"
#include "picker/standard_palette_assets.h"
#include "tintmill.h"

using namespace hue_recovered;

namespace {

// The special palettes take y as it comes, unless they are asked to turn it.
Rgb SpecialPaletteColor(const HuePickerPointRequest& request) {
  // Collected anew for each request, so nothing about the anchors is remembered from one point to
  // the next.
  const auto anchors =
      CollectPaletteAnchors(request.anchor_count, request.anchor_points, request.anchor_colors);
  const Point2d point{request.x, request.invert_y != 0 ? -request.y : request.y};
  return anchors.empty() ? BuildSpecialVisualPaletteRgb(point)
                         : AnchorPalette(anchors).ColorAt(point);
}

// The standard wheel pays no heed to `invert_y`: a request at (0.2, 0.5) is looked up at (0.2,
// -0.5) whatever the flag says.
Point2d StandardPoint(const HuePickerPointRequest& request) { return {request.x, -request.y}; }

// Both arrays share `Size`, so a curve that doesn't fit its record exactly fails to compile. The
// returned length goes into the record's count field.
template <size_t Size>
int32_t CopyCurve(const std::array<CurvePoint, Size>& curve, HueCurvePoint (&out)[Size]) {
  for (size_t i = 0; i < Size; ++i) out[i] = {curve[i].input, curve[i].output};
  return static_cast<int32_t>(Size);
}

// The colour at full radius; `turn` counts whole circles, so 0.25 is a quarter of the way round.
HueWeightedRgb RimColor(double turn) {
  Rgb color;
  PtColorWheel().PositionToRgb({turn, 1.0}, &color);
  return ToEntry(color);
}

// NaN fails the comparisons and is refused too. y has to stay above zero because a chromaticity is
// turned into a colour by dividing by it, and the sum gets a little slack for rounding.
bool IsChromaticity(const HueDiscreteColor& color) {
  return color.x >= 0.0 && color.x <= 1.0 && color.y > 1e-12 && color.y <= 1.0 &&
         color.x + color.y <= 1.0 + 1e-12;
}

// The flag alone isn't enough, since NaN or infinity in one channel makes the colour unusable.
// Finite values outside 0 to 1 pass, as PlaceOf clamps them.
bool HasColor(const HueDiscreteColor& color) {
  return color.has_color != 0 && std::isfinite(color.red) && std::isfinite(color.green) &&
         std::isfinite(color.blue);
}

// In the centre where nothing usable is known.
Point2d PlaceOf(const StandardVisualPaletteModel& wheel, const HueDiscreteColor& color) {
  // Built before its parts are checked; each branch below reads only the parts its condition has
  // vouched for.
  const SceneTarget target{{color.x, color.y}, Clamp01(Rgb{color.red, color.green, color.blue})};
  Point2d point;
  if (IsChromaticity(color) && HasColor(color)) {
    // BestOf refers into the list of candidates, which is gone after this statement, so the point
    // is copied out here.
    point = BestOf(FindSceneCandidates(wheel, target, {})).point;
  } else if (IsChromaticity(color)) {
    wheel.XyToPoint(target.xy, &point);
  } else if (HasColor(color)) {
    wheel.DisplayRgbToPoint(target.color, &point);
  }
  return point;
}

}  // namespace

int32_t hue_recovered_runtime_revision(void) { return 20260403; }

int32_t hue_recovered_picker_display_point_to_rgb(const HuePickerPointRequest* request,
                                                  HueRgb* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    *out = ToRecord(request->special != 0
                        ? SpecialPaletteColor(*request)
                        : StandardWheel().model.PointToDisplayRgb(StandardPoint(*request)));
    return 0;
  });
}

int32_t hue_recovered_picker_display_point_to_xy(const HuePickerPointRequest* request, HueXy* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    *out =
        ToRecord(request->special != 0 ? SrgbToXy(SpecialPaletteColor(*request))
                                       : StandardWheel().model.PointToXy(StandardPoint(*request)));
    return 0;
  });
}

// Returns 1 for a null pointer, 2 for a special palette, which has no way back from a colour here,
// and 3 when the wheel finds no point.
int32_t hue_recovered_picker_display_rgb_to_point(const HuePickerRgbRequest* request,
                                                  HuePoint* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    if (request->special != 0) return 2;
    Point2d point;
    const Rgb color{request->red, request->green, request->blue};
    if (!StandardWheel().model.DisplayRgbToPoint(color, &point)) return 3;
    *out = ToRecord(FlipY(point));
    return 0;
  });
}

int32_t hue_recovered_picker_xy_to_display_point(const HuePickerXyRequest* request, HuePoint* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    const StandardWheel standard;
    const Xy xy{request->x, request->y};
    Point2d point;
    // `special` chooses the seed search and also the direction of y. A wheel point (0.1, 0.4)
    // keeps its y of 0.4 for a special request without `invert_y`, matching SpecialPaletteColor,
    // and comes back with -0.4 in the other cases.
    const bool searches = request->special != 0;
    const bool found =
        searches ? standard.model.XyToSeedPoint(xy, &point) : standard.model.XyToPoint(xy, &point);
    if (!found) return 2;
    *out = ToRecord(searches && request->invert_y == 0 ? point : FlipY(point));
    return 0;
  });
}

int32_t hue_recovered_standard_wheel_get_descriptor(HueStandardWheelDescriptor* out) {
  return Guarded(2, [&] {
    if (out == nullptr) return 1;
    HueStandardWheelDescriptor wheel{};
    wheel.version = 2;
    wheel.primary_count = 6;
    for (size_t i = 0; i < 6; ++i) {
      const double turn = GetStandardVisualPaletteAssets().runtime.primary_turns[i];
      // Only the direction is flipped for the display; the colour below needs the turn as the
      // wheel counts it.
      wheel.primary_directions[i] = ToRecord(FlipY(PolarToDisc({turn, 1.0})));
      wheel.primary_colors[i] = RimColor(turn);
    }
    wheel.ring_count = 144;
    // Steps of 1/144 turn, or 2.5 degrees: entry 36 lies a quarter turn round, and entry 143 stops
    // one step short of repeating entry 0. Without the cast the division would be one of integers
    // and give 0 throughout.
    for (size_t i = 0; i < 144; ++i) wheel.ring_colors[i] = RimColor(static_cast<double>(i) / 144);
    wheel.chroma_count = CopyCurve(kStandardChromaCurve, wheel.chroma_curve);
    wheel.response_count = CopyCurve(kSpecialChromaCurve, wheel.response_curve);
    *out = wheel;
    return 0;
  });
}

int32_t hue_recovered_picker_standard_scene_inverse(const HueSceneInverseRequest* request,
                                                    HueSceneInverseResult* out) {
  return Guarded(5, [&] {
    if (request == nullptr || out == nullptr) return 1;
    const StandardWheel standard;
    const SceneTarget target{{request->x, request->y},
                             Clamp01(Rgb{request->red, request->green, request->blue})};
    // Filled by position, so the order here has to follow that of the members of
    // SceneInverseOptions.
    const SceneInverseOptions options{request->local_radius,     request->local_resolution,
                                      request->xy_weight,        request->hue_weight,
                                      request->radius_weight,    request->grid_size,
                                      request->grid_refine_count};
    const std::vector<SceneCandidate> found = FindSceneCandidates(standard.model, target, options);
    HueSceneInverseResult result{};
    for (const SceneCandidate& c : found) {
      result.candidates[result.count++] = {
          c.kind,         c.index,          ToRecord(FlipY(c.point)),
          ToRecord(c.xy), ToEntry(c.color), c.score,
          c.color_error,  c.xy_error};
    }
    // Works because BestOf returns a reference to an element of `found` itself; with a copy the
    // subtraction would mean nothing. The candidates were copied in the same order, so the index
    // holds for the record too.
    result.best_index = static_cast<int32_t>(&BestOf(found) - found.data());
    *out = result;
    return 0;
  });
}

int32_t hue_recovered_picker_discrete_colors_to_points(const HueDiscreteColorsRequest* request,
                                                       HueDiscreteColorsResult* out) {
  return Guarded(1, [&] {
    if (request == nullptr || out == nullptr) return 1;
    // A negative count becomes 0 and a count of 9 becomes 5, which keeps the reads within the
    // request.
    const size_t count = static_cast<size_t>(std::clamp(request->count, 0, 5));
    const StandardWheel standard;
    std::vector<Point2d> points;
    for (size_t i = 0; i < count; ++i)
      points.push_back(PlaceOf(standard.model, request->colors[i]));
    // Zero, negative, NaN and infinite distances give 0.14. Usable ones are held within limits:
    // 0.01 becomes 0.02 and 0.9 becomes 0.45. Finiteness is tested first because std::clamp would
    // let NaN through.
    const double distance = request->min_distance;
    SpreadApart(points, distance > 0.0 && std::isfinite(distance) ? std::clamp(distance, 0.02, 0.45)
                                                                  : 0.14);
    HueDiscreteColorsResult result{};
    for (const Point2d& point : points) result.points[result.count++] = ToRecord(FlipY(point));
    *out = result;
    return 0;
  });
}

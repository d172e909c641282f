#include "picker/color_wheel.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "color/hue.h"
#include "color/lookup.h"
#include "color/rgb.h"

namespace hue_recovered {
namespace {

// Positions on the rim, half a turn away from the disc's own, and the hues that lie there.
constexpr std::array<CurvePoint, 19> kWheelHue{{{0.02, 0.796078431372549},
                                                {0.08, 0.756862745098039},
                                                {0.13, 0.728104575163399},
                                                {0.18, 0.607843137254902},
                                                {0.23, 0.567320261437908},
                                                {0.28, 0.541994750656168},
                                                {0.35, 0.457300275482094},
                                                {0.38, 0.399346405228758},
                                                {0.43, 0.291503267973856},
                                                {0.49, 0.209150326797386},
                                                {0.54, 0.159240924092409},
                                                {0.58, 0.152705061082024},
                                                {0.63, 0.137254901960784},
                                                {0.69, 0.098039215686275},
                                                {0.75, 0.047058823529412},
                                                {0.82, 0.0},
                                                {0.87, 0.937908496732026},
                                                {0.91, 0.895424836601307},
                                                {0.96, 0.874509803921569}}};

constexpr auto kHueWheel = [] {
  auto table = kWheelHue;
  for (CurvePoint& row : table) std::swap(row.input, row.output);
  std::sort(table.begin(), table.end(),
            [](const CurvePoint& a, const CurvePoint& b) { return a.input < b.input; });
  return table;
}();

// None for greys, whose hue means nothing.
bool HasHue(const Hsv& color) { return color.v > 1e-12 && color.s > 1e-12; }

}  // namespace

PolarPoint DiscToPolar(const Point2d& point) {
  const double radius = Clamp01(std::sqrt(point.x * point.x + point.y * point.y));
  if (radius <= 0.0) return {};
  return {TurnOf(point.x, point.y), radius};
}

Point2d PolarToDisc(const PolarPoint& point) {
  const double angle = 2.0 * kPi * WrapUnit(point.turn);
  const double radius = Clamp01(point.radius);
  return {std::cos(angle) * radius, std::sin(angle) * radius};
}

Point2d MoveIntoDisc(const Point2d& point) {
  if (!(std::hypot(point.x, point.y) > 1.0)) return point;
  const double angle = std::atan2(point.y, point.x);  // Infinite points have one too.
  return {std::cos(angle), std::sin(angle)};
}

Rgb FullValueRgb(double hue, double saturation) {
  return HsvToRgb({WrapUnit(hue), saturation, 1.0});
}

Status PtColorWheel::PositionToRgb(const PolarPoint& position, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  const double radius = Clamp01(position.radius);
  *out = FullValueRgb(CircularLookup(kWheelHue, position.turn + 0.5), radius * radius);
  return Status::Ok();
}

Status PtColorWheel::RgbToPosition(const Rgb& color, PolarPoint* out) const {
  if (out == nullptr) return Status::Failed("out position is null");
  const Hsv hsv = RgbToHsv(Clamp01(color));
  *out = {};
  if (HasHue(hsv)) *out = {WrapUnit(CircularLookup(kHueWheel, hsv.h) - 0.5), std::sqrt(hsv.s)};
  return Status::Ok();
}

Status HsvColorWheel::PositionToRgb(const PolarPoint& position, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  *out = FullValueRgb(position.turn, position.radius);
  return Status::Ok();
}

Status HsvColorWheel::RgbToPosition(const Rgb& color, PolarPoint* out) const {
  if (out == nullptr) return Status::Failed("out position is null");
  const Hsv hsv = RgbToHsv(Clamp01(color));
  *out = {};
  if (HasHue(hsv)) *out = {WrapUnit(hsv.h), hsv.s};
  return Status::Ok();
}

Status PickerMapper::PointToRgb(const Point2d& point, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  if (wheel_ == nullptr) return Status::Failed("color wheel is null");
  return wheel_->PositionToRgb(DiscToPolar(point), out);
}

Status PickerMapper::RgbToPoint(const Rgb& color, Point2d* out) const {
  if (out == nullptr) return Status::Failed("out point is null");
  if (wheel_ == nullptr) return Status::Failed("color wheel is null");
  PolarPoint position;
  const Status status = wheel_->RgbToPosition(color, &position);
  if (status.ok()) *out = PolarToDisc(position);
  return status;
}

Status PickerMapper::RgbToXy(const Rgb& color, Xy* out) const {
  if (mapper_ == nullptr) return Status::Failed("color space mapper is null");
  return mapper_->RgbToXy(color, out);
}

Status PickerMapper::XyToRgb(const Xy& xy, Rgb* out) const {
  if (mapper_ == nullptr) return Status::Failed("color space mapper is null");
  return mapper_->XyToRgb(xy, 1.0, out);
}

}  // namespace hue_recovered

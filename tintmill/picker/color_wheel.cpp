/*
 * Maps places on a unit disc to colours and back. PickerMapper turns a point into an angle and a
 * radius and lets its wheel find the colour; the way back runs through the same steps in reverse.
 * The wheels differ in how angle and radius stand for hue and saturation. Brightness is lost on
 * the way: a dark red and a full red share one place.
 */
#include "picker/color_wheel.h"

#include <cmath>

#include "color/hue.h"
#include "color/rgb.h"
#include "color/wheel_hue.h"

namespace hue_recovered {
namespace {

// None for greys, whose hue means nothing.
bool HasHue(const Hsv& color) { return color.v > 1e-12 && color.s > 1e-12; }

}  // namespace

// A point outside keeps its angle and gets radius 1: (3, 4) has length 5 and ends on the rim.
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
  // Written with ! so that a point whose length is not a number goes back as it came.
  if (!(std::hypot(point.x, point.y) > 1.0)) return point;
  const double angle = std::atan2(point.y, point.x);  // Infinite points have one too.
  return {std::cos(angle), std::sin(angle)};
}

Rgb FullValueRgb(double hue, double saturation) {
  return HsvToRgb({WrapUnit(hue), saturation, 1.0});
}

// Radius 0.5 gives saturation 0.25, and saturations up to 0.5 take half the disc's area.
// RgbToPosition undoes the square with a root and the half turn with - 0.5.
Status PtColorWheel::PositionToRgb(const PolarPoint& position, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  const double radius = Clamp01(position.radius);
  *out = FullValueRgb(WheelHueAt(position.turn + 0.5), radius * radius);
  return Status::Ok();
}

Status PtColorWheel::RgbToPosition(const Rgb& color, PolarPoint* out) const {
  if (out == nullptr) return Status::Failed("out position is null");
  const Hsv hsv = RgbToHsv(Clamp01(color));
  *out = {};
  // Black has no hue either, so it stays in the centre like the greys.
  if (HasHue(hsv)) *out = {WrapUnit(WheelPositionOf(hsv.h) - 0.5), std::sqrt(hsv.s)};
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
  // When the wheel fails, `out` keeps its old value.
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

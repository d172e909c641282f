/*
 * Answers colour and position questions for a picker as it is drawn, turning points between
 * display and wheel and leaving the conversions to the mapper. Ways between points and xy lead
 * over RGB, and a step that fails ends the chain with its status. The plain and special display
 * modes work out the shown colour from hue and radius instead, so it can differ from what
 * DisplayPointToRgb gives.
 */
#include "picker/picker_replay.h"

#include "color/chromaticity.h"
#include "color/temperature.h"
#include "color/wheel_hue.h"

namespace hue_recovered {
namespace {

// The luminance at which palettes show their hues.
constexpr double kPaletteLuminance = 0.835;

Rgb SpecialPaletteRgb(double hue, double saturation) {
  Xy xy = SrgbToXy(FullValueRgb(hue, 1.0));
  // Taken before x changes. Only x moves: a saturation of 0.25 keeps a quarter of its distance
  // from the white.
  const double white_x = LocusReferenceX(xy);
  xy.x = white_x + (xy.x - white_x) * saturation;
  return XyToDisplayRgb(xy, kPaletteLuminance);
}

}  // namespace

Status PickerReplay::DisplayPointToDisplayRgb(const Point2d& point, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  if (display_mode_ == PickerDisplayMode::ColorSpace) {
    // DisplayPointToXy turns the point itself, so it is passed on unturned.
    Xy xy;
    const Status status = DisplayPointToXy(point, &xy);
    if (status.ok()) *out = XyToDisplayRgb(xy, 1.0);
    return status;
  }
  const PolarPoint position = DiscToPolar(Turned(point));
  const double hue = DisplayHueAt(position.turn);
  // Squaring keeps the middle pale: half way out the saturation is 0.25.
  const double saturation = position.radius * position.radius;
  *out = display_mode_ == PickerDisplayMode::SpecialPalette ? SpecialPaletteRgb(hue, saturation)
                                                            : FullValueRgb(hue, saturation);
  return Status::Ok();
}

Status PickerReplay::DisplayPointToRgb(const Point2d& point, Rgb* out) const {
  return mapper_.PointToRgb(Turned(point), out);
}

Status PickerReplay::DisplayPointToXy(const Point2d& point, Xy* out) const {
  if (out == nullptr) return Status::Failed("out xy is null");
  Rgb color;
  const Status status = DisplayPointToRgb(point, &color);
  return status.ok() ? mapper_.RgbToXy(color, out) : status;
}

Status PickerReplay::DisplayRgbToXy(const Rgb& color, Xy* out) const {
  if (out == nullptr) return Status::Failed("out xy is null");
  return mapper_.RgbToXy(color, out);
}

Status PickerReplay::RgbToDisplayPoint(const Rgb& color, Point2d* out) const {
  Point2d point;
  const Status status = mapper_.RgbToPoint(color, out == nullptr ? nullptr : &point);
  if (status.ok()) *out = Turned(point);
  return status;
}

Status PickerReplay::XyToDisplayPoint(const Xy& xy, Point2d* out) const {
  if (out == nullptr) return Status::Failed("out point is null");
  Rgb color;
  const Status status = XyToRgb(xy, &color);
  return status.ok() ? RgbToDisplayPoint(color, out) : status;
}

Status PickerReplay::XyToRgb(const Xy& xy, Rgb* out) const {
  if (out == nullptr) return Status::Failed("out rgb is null");
  return mapper_.XyToRgb(xy, out);
}

Point2d PickerReplay::Turned(const Point2d& point) const {
  return {point.x, geometry_ == PickerPresentationGeometry::FlipY ? -point.y : point.y};
}

}  // namespace hue_recovered

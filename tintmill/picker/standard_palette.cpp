/*
 * Turns places on the wheel into display colours and chromaticities, and back. PtColorWheel links
 * places with colours and the replay links colours with chromaticities. Where the replay yields no
 * chromaticity, the measured table of the assets stands in, mixing from D65 towards the full
 * colour of the direction. The search for a seed point scans with that table but judges its result
 * by the forward path.
 */
#include "picker/standard_palette.h"

#include <cmath>
#include <limits>

#include "color/hue.h"
#include "color/matrix.h"
#include "color/plane.h"
#include "color/wheel_hue.h"
#include "picker/standard_palette_assets.h"

namespace hue_recovered {
namespace {

// Where the full colour of a direction lies when no mapper is asked.
Xy HueChromaticity(double turn) {
  constexpr Matrix kLinearToXyz{{{2.0912760012418503, 0.7897683397683398, 4.175},
                                 {1.0, 1.0, 1.0},
                                 {0.01334989133809384, 0.14073359073359065, 19.825}}};
  const Rgb color = FullValueRgb(DisplayHueAt(turn + 0.5), 1.0);
  return XyOf(ToXyz(kLinearToXyz, color), kD65);
}

Xy Towards(const Xy& target, double fraction) {
  return {kD65.x + (target.x - kD65.x) * fraction, kD65.y + (target.y - kD65.y) * fraction};
}

// The best point of 1440 directions.
Point2d ScanForPoint(const Xy& target) {
  constexpr int kDirections = 1440;
  const auto& inverse = GetStandardVisualPaletteAssets().inverse;
  double best_error = std::numeric_limits<double>::infinity();
  PolarPoint best;
  for (int i = 0; i < kDirections; ++i) {
    const double turn = static_cast<double>(i) / kDirections;
    const Xy full = HueChromaticity(turn);
    const double dx = full.x - kD65.x, dy = full.y - kD65.y;
    // The target's projection on the line from white to the full colour: 0 at white, 1 at the full
    // colour. RadiusAt limits values beyond either end.
    const double along =
        ((target.x - kD65.x) * dx + (target.y - kD65.y) * dy) / (dx * dx + dy * dy);
    const double radius = inverse.RadiusAt(turn, along);
    // The radius must go back through the table: RadiusAt reads one sector's row while FractionAt
    // blends two, so the result can differ from the projection.
    const Xy shown = Towards(full, inverse.FractionAt(turn, radius));
    const double error = SquaredDistance(shown, target);
    if (error < best_error) {
      best_error = error;
      best = {turn, radius};
    }
  }
  return PolarToDisc(best);
}

}  // namespace

Rgb StandardVisualPaletteModel::PointToDisplayRgb(const Point2d& point) const {
  Rgb color;
  PtColorWheel().PositionToRgb(DiscToPolar(point), &color);
  return color;
}

Xy StandardVisualPaletteModel::PointToXy(const Point2d& point) const {
  Xy xy;
  if (replay_.DisplayRgbToXy(PointToDisplayRgb(point), &xy).ok()) return xy;
  const PolarPoint position = DiscToPolar(point);
  return Towards(
      HueChromaticity(position.turn),
      GetStandardVisualPaletteAssets().inverse.FractionAt(position.turn, position.radius));
}

bool StandardVisualPaletteModel::DisplayRgbToPoint(const Rgb& color, Point2d* out) const {
  if (out == nullptr) return false;
  PolarPoint position;
  // The point is written even when the colour is not found, so callers must go by the result.
  const bool found = PtColorWheel().RgbToPosition(color, &position).ok();
  *out = PolarToDisc(position);
  return found;
}

bool StandardVisualPaletteModel::XyToPoint(const Xy& xy, Point2d* out) const {
  Rgb color;
  return out != nullptr && replay_.XyToRgb(xy, &color).ok() && DisplayRgbToPoint(color, out);
}

bool StandardVisualPaletteModel::XyToSeedPoint(const Xy& xy, Point2d* out) const {
  if (out == nullptr) return false;
  const auto error = [&](const Point2d& point) { return SquaredDistance(PointToXy(point), xy); };
  const Point2d scanned = ScanForPoint(xy);
  Point2d point;
  // The scan wins only when it is strictly nearer, or when there is no direct point to compare.
  if (!XyToPoint(xy, &point) || error(point) > error(scanned)) point = scanned;
  // A chromaticity that is not finite ends here, and the output stays untouched.
  if (!std::isfinite(error(point))) return false;
  *out = point;
  return true;
}

}  // namespace hue_recovered

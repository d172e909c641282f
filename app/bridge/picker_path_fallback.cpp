// The path that the application draws itself where the colour library has none.

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "color/natural_spline.h"
#include "picker_path.h"

namespace {

double lengthOf(QPointF point) { return std::hypot(point.x(), point.y()); }

// Round the wheel between two points near the rim, straight where one of them has no direction.
QPointF lerpPointPolarBlend(QPointF from, QPointF to, double t) {
  const QPointF straight = from + (to - from) * t;
  const double fromRadius = lengthOf(from);
  const double toRadius = lengthOf(to);
  const double larger = std::max(fromRadius, toRadius);
  if (larger <= 1e-6) return straight;
  constexpr double fullTurn = 2 * std::numbers::pi;
  const double start = std::atan2(from.y(), from.x());
  double way = std::remainder(std::atan2(to.y(), to.x()) - start, fullTurn);
  if (way >= std::numbers::pi) way -= fullTurn;  // Opposite points meet on the same side always.
  const double angle = start + way * t;
  const double radius = std::lerp(fromRadius, toRadius, t);
  const QPointF round(radius * std::cos(angle), radius * std::sin(angle));
  return straight + (round - straight) * (std::min(fromRadius, toRadius) / larger);
}

QList<QPointF> stopsBetween(const QList<QPointF>& points) {
  const auto between = [&](int first, double t) {
    return lerpPointPolarBlend(points[first], points[first + 1], t);
  };
  if (points.size() == 2) {
    return {points[0], between(0, 0.25), between(0, 0.5), between(0, 0.75), points[1]};
  }
  return {points[0], between(0, 0.5), points[1], between(1, 0.5), points[2]};
}

QList<QPointF> curveThrough(const QList<QPointF>& stops) {
  // A knot near either end makes the curve leave it towards its neighbour.
  QList<QPointF> knots = stops;
  knots.insert(1, lerpPointPolarBlend(stops[0], stops[1], 0.1));
  knots.insert(knots.size() - 1, lerpPointPolarBlend(stops.last(), stops[stops.size() - 2], 0.1));

  double total = 0;
  for (int i = 1; i < knots.size(); ++i) total += lengthOf(knots[i] - knots[i - 1]);
  if (total < 1e-6) return stops;
  std::vector<double> places{0};
  std::vector<hue_recovered::Point2d> points;
  for (int i = 0; i < knots.size(); ++i) {
    points.push_back({knots[i].x(), knots[i].y()});
    if (i == 0) continue;
    const double step = lengthOf(knots[i] - knots[i - 1]) / total;
    places.push_back(places.back() + (step < 1e-6 ? step + 0.001 : step));  // Two in one place.
  }
  const hue_recovered::NaturalSpline spline(std::move(places), std::move(points));
  const int steps = 20 * (int(stops.size()) - 1);
  QList<QPointF> curve;
  for (int i = 0; i <= steps; ++i) {
    const auto [x, y] = spline.At(double(i) / steps);
    curve.append({x, y});
  }
  return curve;
}

}  // namespace

PickerPath buildPickerPathFallback(const QList<QPointF>& points) {
  if (points.isEmpty()) return {};
  if (points.size() == 1) return {points, QList<QPointF>(5, points.first()), points};
  const QList<QPointF> stops = stopsBetween(points);
  return {points, stops, curveThrough(stops)};
}

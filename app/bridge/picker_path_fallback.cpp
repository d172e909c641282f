// The path that the application draws itself where the colour library has none.
#include "picker_path.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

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

// A smooth curve through values at rising places, straight at both ends.
class NaturalCubicSpline {
 public:
  NaturalCubicSpline(const std::vector<double>& places, std::vector<double> values)
      : places_(places), values_(std::move(values)), bends_(values_.size(), 0) {
    // The second derivatives solve a tridiagonal system: eliminated forwards, then put in
    // backwards.
    std::vector<double> above(bends_.size(), 0);
    for (size_t i = 1; i + 1 < bends_.size(); ++i) {
      const double before = places_[i] - places_[i - 1];
      const double after = places_[i + 1] - places_[i];
      const double turn =
          (values_[i + 1] - values_[i]) / after - (values_[i] - values_[i - 1]) / before;
      const double pivot = 2 * (before + after) - before * above[i - 1];
      above[i] = after / pivot;
      bends_[i] = (6 * turn - before * bends_[i - 1]) / pivot;
    }
    for (size_t i = bends_.size() - 1; i-- > 1;) bends_[i] -= above[i] * bends_[i + 1];
  }

  double at(double place) const {
    if (place <= places_.front()) return values_.front();
    if (place >= places_.back()) return values_.back();
    const size_t next = size_t(std::ranges::lower_bound(places_, place) - places_.begin());
    const size_t last = next - 1;
    const double width = places_[next] - places_[last];
    const double a = (places_[next] - place) / width;
    const double b = 1 - a;
    return a * values_[last] + b * values_[next] +
           ((a * a * a - a) * bends_[last] + (b * b * b - b) * bends_[next]) * width * width / 6;
  }

 private:
  const std::vector<double>& places_;
  const std::vector<double> values_;
  std::vector<double> bends_;
};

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
  std::vector<double> places, xs, ys;
  for (int i = 0; i < knots.size(); ++i) {
    double step = i == 0 ? 0 : lengthOf(knots[i] - knots[i - 1]) / total;
    if (i > 0 && step < 1e-6) step += 0.001;  // Two knots in one place.
    places.push_back(i == 0 ? 0 : places.back() + step);
    xs.push_back(knots[i].x());
    ys.push_back(knots[i].y());
  }
  const NaturalCubicSpline x(places, std::move(xs));
  const NaturalCubicSpline y(places, std::move(ys));
  const int steps = 20 * (int(stops.size()) - 1);
  QList<QPointF> curve;
  for (int i = 0; i <= steps; ++i) {
    const double place = double(i) / steps;
    curve.append({x.at(place), y.at(place)});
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

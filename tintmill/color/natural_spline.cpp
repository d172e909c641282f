/*
 * Computes a natural cubic spline through 2D points. The constructor solves once for the second
 * derivative at each knot, x and y separately but with shared factors, and At only reads the
 * stored result to evaluate the cubic around t.
 */
#include "color/natural_spline.h"

#include <cstddef>
#include <utility>

namespace hue_recovered {

// bends_ is sized from the member points_, since the parameter has been moved from by then; this
// relies on points_ being declared before bends_.
NaturalSpline::NaturalSpline(std::vector<double> knots, std::vector<Point2d> points)
    : knots_(std::move(knots)), points_(std::move(points)), bends_(points_.size()) {
  const size_t last = points_.size() - 1;
  std::vector<double> factors(points_.size(), 0.0);
  std::vector<Point2d> sums(points_.size());
  // Forward sweep over the inner knots; equal neighbouring knots would divide by zero. Knots 0, 1,
  // 2 with values 0, 1, 0 give a turn of -2, a pivot of 2 and a bend of -3.
  for (size_t i = 1; i < last; ++i) {
    const double before = knots_[i] - knots_[i - 1], after = knots_[i + 1] - knots_[i];
    const double ratio = before / (before + after);
    const double pivot = ratio * factors[i - 1] + 2.0;
    factors[i] = (ratio - 1.0) / pivot;
    const auto solve = [&](double Point2d::*axis) {
      const double turn = (points_[i + 1].*axis - points_[i].*axis) / after -
                          (points_[i].*axis - points_[i - 1].*axis) / before;
      sums[i].*axis = (6.0 * turn / (before + after) - ratio * sums[i - 1].*axis) / pivot;
    };
    solve(&Point2d::x);
    solve(&Point2d::y);
  }
  // Back substitution needs the bend to the right first, so it runs downwards. Both end bends keep
  // their 0.
  for (size_t i = last - 1; i > 0; --i) {
    bends_[i] = {factors[i] * bends_[i + 1].x + sums[i].x,
                 factors[i] * bends_[i + 1].y + sums[i].y};
  }
}

Point2d NaturalSpline::At(double t) const {
  if (t >= knots_.back()) return points_.back();
  // A t before the first knot continues the first cubic; only the far end is held.
  size_t next = 1;
  while (next + 1 < knots_.size() && knots_[next] <= t) ++next;
  const double h = knots_[next] - knots_[next - 1];
  const double a = (knots_[next] - t) / h, b = (t - knots_[next - 1]) / h;
  const auto value = [&](double Point2d::*axis) {
    return a * points_[next - 1].*axis + b * points_[next].*axis +
           ((a * a * a - a) * bends_[next - 1].*axis + (b * b * b - b) * bends_[next].*axis) * h *
               h / 6.0;
  };
  return {value(&Point2d::x), value(&Point2d::y)};
}

}  // namespace hue_recovered

#pragma once

#include <vector>

#include "color/values.h"

namespace hue_recovered {

// A curve without kinks through all points, three at least: its second derivatives are continuous
// and 0 at the ends. The knots rise, one for each point; behind the last one the curve rests.
class NaturalSpline {
 public:
  NaturalSpline(std::vector<double> knots, std::vector<Point2d> points);

  Point2d At(double t) const;

 private:
  std::vector<double> knots_;
  std::vector<Point2d> points_;
  std::vector<Point2d> bends_;  // The second derivatives.
};

}  // namespace hue_recovered

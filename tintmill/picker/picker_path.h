#pragma once

#include <cstdint>
#include <vector>

#include "color/status.h"
#include "color/values.h"

// The path of a gradient through picked points of a wheel. Between two points of similar radius it
// follows the hue circle; near the centre, where hues mean little, it runs straight.
namespace hue_recovered {

struct GradientPathConfig {
  int32_t anchor_count = 3;  // 2 to 5, anything else counts as 3.
  int32_t target_count = 5;  // Stops of the gradient.
  int32_t distribution = 0;  // Of additional stops: 0 even, 1 by length, 2 all at equal distances.
  int32_t curve_type = 0;    // 0 keeps the stops, 1 to 3 arcs, 4 to 6 Bézier, 7 spline.
  double curve_density = 1.0;
  double sample_density = 1.0;  // Stops for each unit of length, where `adaptive` is set.
  bool adaptive = false;
};

using Path = std::vector<Point2d>;

// All points lie on the disc; `t` runs from 0 to 1.
Point2d PolarLerp(const Point2d& from, const Point2d& to, double t);  // Along the hue circle.
Point2d BlendLerp(const Point2d& from, const Point2d& to, double t);  // Straighter near the centre.
Point2d GapFadedBlendLerp(const Point2d& from, const Point2d& to,
                          double t);  // Through it if opposite.
// The one stop between two anchors. Near the rim it bows outwards.
Point2d CurvedMidpoint(const Point2d& from, const Point2d& to);

class IGradientPathBuilder {
 public:
  virtual ~IGradientPathBuilder() = default;
  virtual Status BuildGradient(const Path& pickers, const GradientPathConfig& config,
                               Path* out) const = 0;
};

// Spreads the stops of a gradient.
class GradientPathBuilder : public IGradientPathBuilder {
 public:
  Status BuildGradient(const Path& pickers, const GradientPathConfig& config,
                       Path* out) const override;
};

class ICurveBuilder {
 public:
  virtual ~ICurveBuilder() = default;
  virtual Status BuildCurve(const Path& points, const GradientPathConfig& config,
                            Path* out) const = 0;
};

// Draws a smooth line through the stops.
class CurveBuilder : public ICurveBuilder {
 public:
  Status BuildCurve(const Path& points, const GradientPathConfig& config, Path* out) const override;
};

struct PickerPathResult {
  Path anchor_points;
  Path gradient_points;
  Path curve_points;
};

class PickerPathRuntime {
 public:
  Status BuildFromPickers(const Path& pickers, const GradientPathConfig& config,
                          PickerPathResult* out) const;

 private:
  GradientPathBuilder gradient_builder_;
  CurveBuilder curve_builder_;
};

}  // namespace hue_recovered

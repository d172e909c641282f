#pragma once

#include <array>
#include <span>
#include <vector>

#include "color/lookup.h"
#include "color/oklab.h"
#include "color/values.h"

// Wheels that are made from a few colours instead of all of them.
namespace hue_recovered {

// A colour of a palette and its place on the display.
struct VisualPaletteAnchor {
  Point2d point;
  Rgb color;
};

// How much of its colour a special wheel shows between the grey centre and the rim.
constexpr std::array<CurvePoint, 11> kSpecialChromaCurve{{{0, 0},
                                                          {0.04, 0},
                                                          {0.1, 0.006},
                                                          {0.2, 0.035},
                                                          {0.35, 0.11},
                                                          {0.5, 0.24},
                                                          {0.65, 0.45},
                                                          {0.78, 0.66},
                                                          {0.88, 0.84},
                                                          {0.95, 0.95},
                                                          {1, 1}}};

// A wheel whose rim runs through the hues of some anchors, evenly spread. Similar hues count as
// one.
class AnchorPalette {
 public:
  struct HueStop {
    double angle;  // In radians, 0 to 2 pi; the stops are sorted by it.
    Oklab color;
  };

  explicit AnchorPalette(std::span<const VisualPaletteAnchor> anchors);

  const std::vector<HueStop>& stops() const { return stops_; }
  Rgb ColorAt(const Point2d& point) const;  // Black without anchors.

 private:
  Oklab RimColorAt(double angle) const;

  std::vector<HueStop> stops_;
};

// The special wheel for palettes without anchors. The first call takes some milliseconds.
Rgb BuildSpecialVisualPaletteRgb(const Point2d& point);

}  // namespace hue_recovered

#pragma once

#include <algorithm>
#include <vector>

#include "picker/special_palette.h"
#include "tintmill.h"

// Between the records of the C interface and the library's own values.
namespace hue_recovered {

inline HueRgb ToRecord(const Rgb& color) { return {color.red, color.green, color.blue}; }
inline HueXy ToRecord(const Xy& xy) { return {xy.x, xy.y}; }
inline HuePoint ToRecord(const Point2d& point) { return {point.x, point.y}; }
inline HueWeightedRgb ToEntry(const Rgb& color) {
  return {color.red, color.green, color.blue, 0.0};
}

// A display has y downwards and the wheel upwards, so this goes both ways.
inline Point2d FlipY(const Point2d& point) { return {point.x, -point.y}; }

// The first 8 at most; none for a negative count.
inline std::vector<VisualPaletteAnchor> CollectPaletteAnchors(int32_t count,
                                                              const HuePoint (&points)[8],
                                                              const HueWeightedRgb (&colors)[8]) {
  std::vector<VisualPaletteAnchor> anchors;
  for (int32_t i = 0; i < std::min(count, 8); ++i) {
    anchors.push_back(
        {{points[i].x, points[i].y}, {colors[i].red, colors[i].green, colors[i].blue}});
  }
  return anchors;
}

}  // namespace hue_recovered

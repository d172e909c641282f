#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <vector>

#include "color/values.h"

namespace hue_recovered {

// Which pixels were counted, and their colours. Kept only when their places matter.
struct PixelMap {
  PixelMap(int32_t width, int32_t height)
      : width(width),
        height(height),
        accepted(size_t(width) * height),
        colors(size_t(width) * height) {}

  size_t Index(int32_t x, int32_t y) const { return size_t(y) * width + x; }
  bool IsAccepted(int32_t x, int32_t y) const {
    return x >= 0 && y >= 0 && x < width && y < height && accepted[Index(x, y)];
  }

  int32_t width, height;
  std::vector<uint8_t> accepted;
  std::vector<Hsv> colors;
};

// Pixels that hang together, in any of the eight directions.
struct PixelComponents {
  std::vector<int32_t> labels;  // One for each pixel; -1 for those that were not counted.
  int32_t count = 0;            // Labels run from 0, in the order of their first pixels.
};

struct ComponentRules {
  // Sharper steps separate two pixels.
  double maxStep = std::numeric_limits<double>::infinity();
  // A gap of one pixel that was not counted does not.
  bool jumpGaps = false;
};

PixelComponents FindComponents(const PixelMap& map, const ComponentRules& rules);

}  // namespace hue_recovered

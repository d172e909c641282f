#pragma once

#include <array>
#include <span>
#include <vector>

#include "color/matrix.h"
#include "color/values.h"
#include "palette/shortest_path.h"

namespace hue_palette {

// By CIE L*a*b*, as people see them; or by chromaticity, u'v' or xy, and a little lightness.
enum class ColorDistance { kLab, kUv, kXy };

struct PathOptions {
  bool closeLoop = false;      // The way back from the last colour to the first counts too.
  bool fullIntensity = false;  // Compare the colours as if each was as bright as it can be.
  ColorDistance distance = ColorDistance::kXy;
  double lightnessWeight = 0.15;
  // How much longer a step counts that crosses the border of the whites, and that of the tints
  // round them. 1: it doesn't matter.
  std::array<double, 2> whiteFactors = {1.2, 1.1};
  // Of more colours, up to 9 or so, all paths would take too long.
  size_t mostSearched = 9;
  // The heavy end that comes first is that which the heavier colours look like, or else that which
  // they stand near to.
  bool turnsByLikeness = true;
};

// An order of colours and what it was made from. Few colours are measured; of many, all but `order`
// stays empty.
struct PathOrder {
  std::vector<int> found;  // The shortest path, before it was turned to begin at its heavier end.
  std::vector<int> order;
  double weightNearFirst = 0;  // Of the path as it was found.
  double weightNearLast = 0;

  std::vector<hue_recovered::Xy> xy;       // Of sRGB.
  std::vector<hue_recovered::Xy> lightXy;  // What the lights show.
  std::vector<double> lightness;           // CIE L*, 0..100.

  CostMatrix cost;  // distance * whiteFactor
  CostMatrix distance;
  CostMatrix whiteFactor;
  CostMatrix dx, dy;
  CostMatrix dLightness;  // In hundredths.
};

// Brings the colours of a palette into an order in which neighbours look alike and no step cuts
// across the whites. Many are ordered by their hue.
PathOrder SortPath(std::span<const hue_recovered::WeightedRgb> colors, const PathOptions& options);

// CIE XYZ (D65) of sRGB, and the lightness L*, 0..100, of its Y.
hue_recovered::Xyz RgbToXyz(const hue_recovered::Rgb& color);
double LightnessFromY(double y);

// How much longer a step between two chromaticities counts because it crosses the border of the
// whites or runs right through them; 1 when it keeps clear.
double WhiteCrossingFactor(const hue_recovered::Xy& from, const hue_recovered::Xy& to,
                           const std::array<double, 2>& factors = PathOptions().whiteFactors);

}  // namespace hue_palette

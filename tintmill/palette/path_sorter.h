#pragma once

#include <span>
#include <vector>

#include "color/matrix.h"
#include "color/values.h"
#include "palette/shortest_path.h"

namespace hue_palette {

struct PathOptions {
  bool closeLoop = false;      // The way back from the last colour to the first counts too.
  bool fullIntensity = false;  // Compare the colours as if each was as bright as it can be.
};

// An order of colours and what it was made from. Up to nine colours are measured; of more, all but
// `order` stays empty.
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
// across the whites. More than nine are ordered by their hue.
PathOrder SortPath(std::span<const hue_recovered::WeightedRgb> colors, const PathOptions& options);

// CIE XYZ (D65) of sRGB, and the lightness L*, 0..100, of its Y.
hue_recovered::Xyz RgbToXyz(const hue_recovered::Rgb& color);
double LightnessFromY(double y);

// How much longer a step between two chromaticities counts because it crosses the border of the
// whites or runs right through them; 1 when it keeps clear.
double WhiteCrossingFactor(const hue_recovered::Xy& from, const hue_recovered::Xy& to);

}  // namespace hue_palette

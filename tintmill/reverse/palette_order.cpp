/*
 * Puts colours into a row and measures that row. SortPath supplies the path and its cost matrix,
 * and AddCosts and CountWarmAndCool read them to fill in the rest of PaletteOrder, so they run
 * after it. ApplyPaletteSort moves a picked palette into the order, while PathLoopScore needs only
 * the costs.
 */
#include "reverse/palette_order.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "color/rgb.h"
#include "reverse/hue_classes.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

// The way between both ends is kept apart in endpointCost and not added to the total. With the
// path 2, 0, 1 the edges are 2-0 and 0-1, and the ends 2-1. Without a matrix all costs stay 0.
void AddCosts(PaletteOrder& order) {
  const std::vector<int>& path = order.path.order;
  const hue_palette::CostMatrix& cost = order.path.cost;
  if (cost.empty()) return;
  order.minEdgeCost = std::numeric_limits<double>::infinity();
  for (size_t i = 1; i < path.size(); ++i) {
    const double edge = cost[path[i - 1]][path[i]];
    order.totalCost += edge;
    order.maxEdgeCost = std::max(order.maxEdgeCost, edge);
    order.minEdgeCost = std::min(order.minEdgeCost, edge);
  }
  order.endpointCost = cost[path.front()][path.back()];
}

void CountWarmAndCool(const Palette& colors, PaletteOrder& order) {
  const std::vector<int>& path = order.path.order;
  if (path.empty()) return;
  const auto isWarm = [&](int i) { return IsWarmHue(hue_recovered::RgbToHsv(colors[i]).h); };
  order.warmCount = static_cast<int32_t>(std::count_if(path.begin(), path.end(), isWarm));
  order.coolCount = static_cast<int32_t>(path.size()) - order.warmCount;
  order.frontWarm = isWarm(path.front());
  order.backWarm = isWarm(path.back());
  order.hasYellowGreenBridge =
      std::any_of(colors.begin(), colors.end(), [](const WeightedRgb& color) {
        const Hsv hsv = hue_recovered::RgbToHsv(color);
        const double hue = HueDegrees(hsv.h);
        return hue >= 45 && hue <= 110 && hsv.s >= 0.25 && hsv.v >= 0.4;
      });
}

}  // namespace

PaletteOrder OrderPalette(const Palette& colors, bool warmCoolTailCheck) {
  PaletteOrder order;
  order.path = SortPath(colors, kPathOptions);
  order.directionReversed = order.path.order != order.path.found;
  AddCosts(order);
  CountWarmAndCool(colors, order);
  order.finalPath = order.path.order;
  // All of this must hold. With three warm and two cool colours, a cool front, a warm back and no
  // yellow-green, the path 4 1 0 2 3 becomes 3 2 0 1 4, while path.order keeps its direction.
  order.warmCoolReversed = warmCoolTailCheck && order.coolCount > 0 &&
                           order.coolCount < order.warmCount && !order.hasYellowGreenBridge &&
                           !order.frontWarm && order.backWarm;
  if (order.warmCoolReversed) std::reverse(order.finalPath.begin(), order.finalPath.end());
  return order;
}

void ApplyPaletteSort(PickedPalette& palette) {
  if (palette.colors.size() < 2) return;
  const PaletteOrder order = OrderPalette(palette.colors);
  // finalPath[i] is the old place of the colour that goes to place i, so reading needs an
  // untouched copy. Roles don't move along, so they must be given after the sort.
  const PickedPalette old = palette;
  for (size_t i = 0; i < old.colors.size(); ++i) {
    palette.colors[i] = old.colors[order.finalPath[i]];
    palette.bins[i] = old.bins[order.finalPath[i]];
  }
  PrintExtractorTrace(
      "sort path_before=%s path_after_direction=%s final_path=%s dir_scores=%.6f/%.6f "
      "dir_reversed=%d warm_cool_reversed=%d warm=%d cool=%d bridge=%d front_warm=%d back_warm=%d",
      JoinPathIndices(order.path.found).c_str(), JoinPathIndices(order.path.order).c_str(),
      JoinPathIndices(order.finalPath).c_str(), order.path.weightNearFirst,
      order.path.weightNearLast, order.directionReversed, order.warmCoolReversed, order.warmCount,
      order.coolCount, order.hasYellowGreenBridge, order.frontWarm, order.backWarm);
}

Palette BinsToPaletteColors(const Bins& bins, const ExtractorParams& params) {
  Palette palette;
  for (const Bin& bin : bins) {
    palette.push_back(PaletteColorOf(bin.Color()));
    // With the default exponent of 0.4 a bin of occurrence 0.25 weighs about 0.57, so rare colours
    // gain against common ones.
    palette.back().weight = std::pow(bin.occurrence, params.weightExponent);
  }
  return palette;
}

double PathLoopScore(const Bins& bins, const ExtractorParams& params, int paletteSize) {
  if (bins.size() < 2) return 0;
  PaletteOrder order;
  order.path = SortPath(BinsToPaletteColors(bins, params), kPathOptions);
  AddCosts(order);
  // The early return keeps this divisor above 0. With five of five bins, a total of 0.4, a longest
  // step of 0.15 and ends 0.2 apart, the openness is 0.215 / 0.1575, about 1.37, and the score
  // about 0.096.
  const double meanEdge = order.totalCost / (bins.size() - 1);
  const double openness =
      (order.endpointCost + 0.015) / (0.55 * order.maxEdgeCost + 0.45 * meanEdge + 0.03);
  return openness * (0.045 * bins.size() / std::max(paletteSize, 1) + 0.025);
}

}  // namespace hue_reverse

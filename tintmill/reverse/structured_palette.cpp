/*
 * Builds a five-colour palette by trying pairs of candidate colours as its two ends. For each pair
 * far enough apart in hue, a bridge is picked first, then a step beside either end, each pick
 * barred from those before it. The finished five are measured against the picture, and that
 * structure value goes into the overall selection score. The highest total wins; a pair that lacks
 * any inner colour drops out. Indices here are places in the local pool, not in the picture's list
 * of bins.
 */
#include "reverse/structured_palette.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "color/rgb.h"
#include "palette/greedy_picker.h"
#include "reverse/hue_classes.h"
#include "reverse/selection_score.h"
#include "reverse/strong_bins.h"

namespace hue_reverse {
namespace {

using hue_palette::HueDistance;
using hue_recovered::Clamp01;

constexpr double kMinEndDistance = 0.18;

// The weight of a colour as the bridge between two ends; 0 for one that is no bridge.
double BridgeWeight(const Bin& bin, const Bin& first, const Bin& last) {
  const double toFirst = HueDistance(bin.h, first.h);
  const double toLast = HueDistance(bin.h, last.h);
  const double apart = HueDistance(first.h, last.h);
  // A bridge must keep clear of both ends and lie closer to each than they lie to each other.
  const bool between = std::min(toFirst, toLast) > 0.06 && toFirst < apart && toLast < apart;
  if (!between) return 0;
  // Distances of 0.10 and 0.19 give 0.5 here and a factor of 1.0; an exact centre gets 1.3, a
  // difference of 0.18 or more 0.7.
  const double offCentre = std::min(std::abs(toFirst - toLast) / 0.18, 1.0);
  return BaseBinScore(bin) * (0.7 + 0.6 * (1 - offCentre));
}

// The place of the best colour close beside one end and farther from the other; -1 without one.
int StepBeside(const Bin& end, const Bin& otherEnd, const Bins& pool,
               const std::vector<int>& used) {
  const auto near = [&](const Bin& bin) { return HueDistance(bin.h, end.h); };
  const auto far = [&](const Bin& bin) { return HueDistance(bin.h, otherEnd.h); };
  const auto isStep = [&](const Bin& bin) {
    return near(bin) > 0.015 && near(bin) < 0.2 && far(bin) > near(bin) + 0.035;
  };
  const auto score = [&](const Bin& bin) {
    // Beyond the base score this leans to brighter colours and to those on the inner side, away
    // from their own end.
    return BaseBinScore(bin) + 0.08 * bin.v + 0.03 * near(bin) - 0.02 * far(bin);
  };
  return ArgmaxUnusedBin(pool, isStep, score, used);
}

struct Shape {
  Bins palette;
  double bridgeWeight = 0;
};

// The best bridge between two ends, then the best step beside each. No palette when one is missing.
Shape FillBetween(const Bins& pool, int first, int last) {
  const auto weight = [&](const Bin& bin) { return BridgeWeight(bin, pool[first], pool[last]); };
  // Also refuses a colour between the ends whose base score is not positive.
  const auto isBridge = [&](const Bin& bin) { return weight(bin) > 0; };
  std::vector<int> used = {first, last};
  const int bridge = ArgmaxUnusedBin(pool, isBridge, weight, used);
  if (bridge < 0) return {};
  used.push_back(bridge);
  // The first end chooses before the last, so a sole colour that suits both goes to the first and
  // the pair fails.
  const int firstStep = StepBeside(pool[first], pool[last], pool, used);
  if (firstStep < 0) return {};
  used.push_back(firstStep);
  const int lastStep = StepBeside(pool[last], pool[first], pool, used);
  if (lastStep < 0) return {};
  return {{pool[first], pool[firstStep], pool[bridge], pool[lastStep], pool[last]},
          weight(pool[bridge])};
}

// Favours distant ends that stand on the picture's own colours, as does their bridge.
double StructureOf(const SelectionSupport& support, double endDistance, double bridgeWeight) {
  double footing = 0.3 + 0.45 * support.endpoint_validity + 0.25 * support.bridge_validity;
  double gap = 0;
  // In a picture of many hues a poor bridge costs more: with endpoint validity 1 and bridge
  // validity 0, footing is 0.55 instead of 0.75.
  if (support.significant_regions >= 3 && support.source_hue_span >= 0.28 &&
      support.endpoint_validity >= 0.6) {
    footing = 0.2 + 0.35 * support.endpoint_validity + 0.45 * support.bridge_validity;
    // Grows from nothing at a span of 0.28 to its full size at 0.44.
    gap = 0.1 * (1 - support.bridge_validity) * Clamp01((support.source_hue_span - 0.28) / 0.16);
  }
  return footing * (0.06 + 0.05 * endDistance + 0.03 * bridgeWeight) - gap -
         0.2 * Clamp01(support.MissingShare());
}

}  // namespace

Bins SelectStructuredPalette(const SourceSummary& sources, const ExtractorParams& params,
                             int paletteSize) {
  if (sources.AllBins().empty() || paletteSize != 5) return {};
  Bins pool;
  for (const int index : BuildCandidatePool(sources, 16)) pool.push_back(sources.AllBins()[index]);

  Bins best;
  // Totals can be negative, so zero would be a wrong start.
  double bestTotal = -std::numeric_limits<double>::infinity();
  for (int first = 0; first < static_cast<int>(pool.size()); ++first) {
    for (int last = first + 1; last < static_cast<int>(pool.size()); ++last) {
      const double endDistance = HueDistance(pool[first].h, pool[last].h);
      if (endDistance < kMinEndDistance) continue;
      Shape shape = FillBetween(pool, first, last);
      if (shape.palette.empty()) continue;
      const double structure = StructureOf(ComputeSelectionSupport(shape.palette, sources),
                                           endDistance, shape.bridgeWeight);
      const double total = ScoreSelection(shape.palette, sources, params, 5, structure).total;
      // On a tie the earlier pair stays.
      if (total > bestTotal) {
        best = std::move(shape.palette);
        bestTotal = total;
      }
    }
  }
  return best;
}

}  // namespace hue_reverse

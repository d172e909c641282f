/*
 * Joins histogram bins that hold very few pixels with others of the same hue slot. MergeSmallBins
 * first moves single pixels at the highest value into less saturated bins, then, if allowed, joins
 * clusters of bins with one or two pixels. Merging adds up sums and counts and empties the source,
 * so no pixel is lost and the mean colours stay right. If high-contrast blues are to be kept, bins
 * that differ enough are marked with forcedRetention instead.
 */
#include "recovered/small_bin_merge.h"

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "color/rgb.h"
#include "recovered/color_scores.h"
#include "recovered/color_steps.h"

namespace hue_recovered {
namespace {

// Adding sums rather than means weighs each bin by its pixels. The source ends up empty and loses
// its retention mark. The two must be different bins, or the reset would wipe out the total.
void MergeInto(Bin& target, Bin& source) {
  target.hueSum += source.hueSum;
  target.hueCosSum += source.hueCosSum;
  target.hueSinSum += source.hueSinSum;
  target.saturationSum += source.saturationSum;
  target.valueSum += source.valueSum;
  target.count += source.count;
  target.continuitySupport += source.continuitySupport;
  source = {};
}

struct Cell {
  int32_t saturation, value;
};

// The shades of one hue, as a plane of saturation and value.
class HueSlot {
 public:
  HueSlot(Bins& bins, const BinSettings& settings, int32_t hue)
      : bins_(bins), settings_(settings), grid_(settings.grid), hue_(hue) {}

  // A single pixel at the highest value joins the nearest less saturated bin beside it.
  void MergeTopSingles() {
    const int32_t top = grid_.valueBins - 1;
    // Runs from the most saturated bin down, so a pixel moves at most once. Counts of 5, 0, 1, 1
    // become 5, 0, 2, 0: the last joins the one before it, which then holds two and stays.
    for (int32_t saturation = grid_.saturationBins - 1; saturation > 0; --saturation) {
      Bin& single = At({saturation, top});
      if (single.count != 1) continue;
      int32_t next = saturation - 1;
      while (next >= 0 && At({next, top}).count == 0) --next;
      // No filled bin is less saturated, so the pixel stays where it is.
      if (next < 0) continue;
      if (MustStayApart(single, At({next, top}))) {
        single.forcedRetention = ForcedRetention::kTopValue;
      } else {
        MergeInto(At({next, top}), single);
      }
    }
  }

  // Neighbouring bins of one or two pixels become one bin when they are few enough together.
  int32_t MergeClusters() {
    visited_.assign(size_t(grid_.saturationBins) * grid_.valueBins, false);
    int32_t merged = 0;
    for (int32_t value = 0; value < grid_.valueBins; ++value) {
      for (int32_t saturation = 0; saturation < grid_.saturationBins; ++saturation) {
        if (IsOpen({saturation, value})) merged += MergeCluster(ClusterFrom({saturation, value}));
      }
    }
    return merged;
  }

 private:
  Bin& At(const Cell& cell) { return bins_[grid_.Cell(hue_, cell.saturation, cell.value)]; }

  // The bounds are tested first, since Place and At need a cell inside the plane.
  bool IsOpen(const Cell& cell) {
    if (cell.saturation < 0 || cell.saturation >= grid_.saturationBins || cell.value < 0 ||
        cell.value >= grid_.valueBins || visited_[Place(cell)]) {
      return false;
    }
    const int32_t count = At(cell).count;
    return count == 1 || count == 2;
  }
  size_t Place(const Cell& cell) const {
    return size_t(cell.value) * grid_.saturationBins + cell.saturation;
  }

  // Collects all open cells that touch the seed through sides, not corners. Cells are marked when
  // pushed, so none is collected twice.
  std::vector<Cell> ClusterFrom(const Cell& seed) {
    std::vector<Cell> cluster, open{seed};
    visited_[Place(seed)] = true;
    while (!open.empty()) {
      const Cell cell = open.back();
      open.pop_back();
      cluster.push_back(cell);
      for (const Cell& next : {Cell{cell.saturation - 1, cell.value},
                               {cell.saturation + 1, cell.value},
                               {cell.saturation, cell.value - 1},
                               {cell.saturation, cell.value + 1}}) {
        if (!IsOpen(next)) continue;
        visited_[Place(next)] = true;
        open.push_back(next);
      }
    }
    return cluster;
  }

  // Joins the whole cluster or nothing: one that is too large is not split. Returns how many bins
  // became empty.
  int32_t MergeCluster(const std::vector<Cell>& cluster) {
    if (cluster.size() < 2 || !IsSmall(cluster)) return 0;
    if (HoldsContrast(cluster)) {
      for (const Cell& cell : cluster) At(cell).forcedRetention = ForcedRetention::kLocalCluster;
      return 0;
    }
    Bin* largest = &At(cluster.front());
    for (const Cell& cell : cluster) {
      // Among equal counts the first cell found stays the target.
      if (At(cell).count > largest->count) largest = &At(cell);
    }
    for (const Cell& cell : cluster) {
      if (&At(cell) != largest) MergeInto(*largest, At(cell));
    }
    return static_cast<int32_t>(cluster.size()) - 1;
  }

  // At most four pixels within two by two cells. Three single pixels in an L pass; three in a row
  // with saturations 1, 2 and 3 span 2 and fail. The cluster must not be empty, because the
  // extremes are dereferenced.
  bool IsSmall(const std::vector<Cell>& cluster) {
    int32_t pixels = 0;
    for (const Cell& cell : cluster) pixels += At(cell).count;
    const auto [lowSat, highSat] = std::minmax_element(
        cluster.begin(), cluster.end(),
        [](const Cell& a, const Cell& b) { return a.saturation < b.saturation; });
    const auto [lowValue, highValue] =
        std::minmax_element(cluster.begin(), cluster.end(),
                            [](const Cell& a, const Cell& b) { return a.value < b.value; });
    return pixels <= 4 && highSat->saturation - lowSat->saturation <= 1 &&
           highValue->value - lowValue->value <= 1;
  }

  // One contrasting pair is enough to keep the whole cluster unmerged, even if its cells do not
  // touch.
  bool HoldsContrast(const std::vector<Cell>& cluster) {
    for (size_t i = 0; i < cluster.size(); ++i) {
      for (size_t j = i + 1; j < cluster.size(); ++j) {
        if (MustStayApart(At(cluster[i]), At(cluster[j]))) return true;
      }
    }
    return false;
  }

  // Small blue details in strong contrast are worth a colour of their own, if anybody asks for it.
  bool MustStayApart(const Bin& first, const Bin& second) const {
    if (!settings_.retainHighContrastBlues) return false;
    const Hsv a = MeanColor(first, settings_.rawHueAverage);
    const Hsv b = MeanColor(second, settings_.rawHueAverage);
    const auto isBlue = [](const Hsv& color) {
      return HueBell(color.h * 360, 216, 28) >= 0.55 && color.s >= 0.38;
    };
    // One blue of the two is enough, and then any one of the four differences. Values of 0.80 and
    // 0.95 differ by 0.15 and keep the bins apart even when hue and saturation are equal.
    if (!isBlue(a) && !isBlue(b)) return false;
    return HsvStepDifference(a, b) >= 0.16 || std::abs(a.v - b.v) >= 0.14 ||
           std::abs(a.s - b.s) >= 0.22 || HueDistance(a.h, b.h) >= 0.035;
  }

  Bins& bins_;
  const BinSettings& settings_;
  const HistogramGrid& grid_;
  const int32_t hue_;
  std::vector<bool> visited_;
};

}  // namespace

// An empty bin gives the default colour instead of dividing by 0. Hues wrap around: for 0.98 and
// 0.02, both red, the raw average is 0.5, the opposite side of the circle, while the sums of
// cosine and sine point back to red.
Hsv MeanColor(const Bin& bin, bool rawHueAverage) {
  if (bin.count == 0) return {};
  const double hue =
      rawHueAverage ? Clamp01(bin.hueSum / bin.count) : TurnOf(bin.hueCosSum, bin.hueSinSum);
  return {hue, bin.saturationSum / bin.count, bin.valueSum / bin.count};
}

// The result counts only bins emptied by cluster merging, not the single pixels moved before.
// Those are moved even when clusters may not be merged.
int32_t MergeSmallBins(Bins& bins, const BinSettings& settings, bool mayMergeClusters) {
  const HistogramGrid& grid = settings.grid;
  if (grid.saturationBins < 2) return 0;
  // Must come before the clusters, because it changes the counts that decide which bins are open
  // to them.
  for (int32_t hue = 0; hue < grid.hueBins; ++hue) {
    HueSlot(bins, settings, hue).MergeTopSingles();
  }
  int32_t merged = 0;
  if (!mayMergeClusters || grid.valueBins < 2) return merged;
  for (int32_t hue = 0; hue < grid.hueBins; ++hue) {
    merged += HueSlot(bins, settings, hue).MergeClusters();
  }
  return merged;
}

}  // namespace hue_recovered

/*
 * Sorts the accepted pixels into a grid of hue, saturation and value cells and makes bins of the
 * cells that got any. The pixel pass only adds up sums and, where needed, collects strong pixels
 * under the same cell number; means and details are worked out afterwards, cell by cell. The
 * strict road neither pulls a bin towards its strong pixels nor splits it.
 */
#include "reverse/clustering.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "color/rgb.h"
#include "palette/histogram_pass.h"
#include "reverse/strong_pixels.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

using hue_palette::HistogramGrid;
using hue_palette::PixelSample;

// Holds sums, not means: BinOf divides them once the pass is over.
struct ClusterCell {
  double sumHue = 0, sumS = 0, sumV = 0;
  uint32_t count = 0;
};

HistogramGrid GridOf(const ExtractorParams& params, const WrapperSettings& settings) {
  HistogramGrid grid;
  grid.hueBins = params.hueBins;
  grid.saturationBins = params.saturationBins;
  grid.valueBins = params.valueBins;
  // The strict road puts hue first whatever the other two settings say.
  grid.hueFirst = settings.strictSo || (settings.flatten && !settings.shvAxis);
  return grid;
}

// The mean colour. A cell never holds hues on both sides of red, so the plain mean will do.
Bin BinOf(const ClusterCell& cell, int32_t rawIndex) {
  Bin bin;
  bin.rawIndex = rawIndex;
  bin.count = cell.count;
  // The count must not be 0; the caller skips empty cells.
  bin.h = cell.sumHue / cell.count;
  bin.s = bin.meanS = cell.sumS / cell.count;
  bin.v = bin.meanV = cell.sumV / cell.count;
  return bin;
}

bool HasBrightPart(const Bin& bin) {
  // Reads fields that come from the strong pixels, so they must be described first. A mean value
  // of 0.60 needs an exemplar of at least 0.68.
  return bin.anchorPresence >= 0.22 && bin.splitSignal >= 0.1 && bin.exemplarV >= bin.meanV + 0.08;
}

Bin BrightPartOf(const Bin& bin) {
  Bin bright = bin;
  bright.h = bin.exemplarH;
  bright.s = std::max(bin.exemplarS, bin.anchorS);
  bright.v = std::max(bin.exemplarV, bin.anchorV);
  // With both signals at 0.5 this is 0.12 + 0.13 + 0.07 = 0.32, so a bin of 100 pixels gives a
  // bright part of 32.
  bright.splitFraction =
      std::clamp(0.12 + 0.26 * bin.splitSignal + 0.14 * bin.anchorPresence, 0.1, 0.34);
  // At least one pixel, even if the share rounds to 0. The darker bin keeps its full count, so the
  // counts of all bins can add up to more than the accepted pixels.
  bright.count = static_cast<uint32_t>(std::max(1.0, std::round(bin.count * bright.splitFraction)));
  bright.salientOccurrence =
      hue_recovered::Clamp01(0.55 + 0.7 * bin.anchorPresence + 0.45 * bin.brightnessGain);
  return bright;
}

}  // namespace

ClusterResult ClusterImageToBins(const hue_palette::ImageView& image, const ExtractorParams& params,
                                 double darkThreshold, const WrapperSettings& settings,
                                 bool withDetails) {
  const HistogramGrid grid = GridOf(params, settings);
  // The dark threshold goes into one field of the gate and 0 into the other.
  const hue_palette::PixelGate gate = {settings.saturationGate ? 0 : darkThreshold,
                                       settings.saturationGate ? darkThreshold : 0};
  const bool lookAtPixels = !settings.strictSo || withDetails;
  const BrightAnchor anchor;
  std::vector<ClusterCell> cells(grid.CellCount());
  // Stays empty when nobody needs it; `accept` then returns before it would index it.
  std::vector<StrongPixels> strongPixels(lookAtPixels ? cells.size() : 0);
  const auto accept = [&](const PixelSample& pixel) {
    ClusterCell& cell = cells[pixel.cell];
    cell.sumHue += pixel.color.h;
    cell.sumS += pixel.color.s;
    cell.sumV += pixel.color.v;
    ++cell.count;
    if (!lookAtPixels) return;
    strongPixels[pixel.cell].Add(pixel.color, anchor.WeightOf(pixel));
  };
  const hue_palette::PixelTotals totals =
      HistogramPass(image, grid, gate, accept, [](const PixelSample&) {});

  ClusterResult result;
  result.acceptedPixels = totals.accepted;
  result.avgV = totals.meanValue;
  for (size_t i = 0; i < cells.size(); ++i) {
    if (cells[i].count == 0) continue;
    ++result.nonEmptyBins;
    // The raw index is the place in the result, not the number of the cell. A bright part copies
    // that of its parent: if bin 0 splits, both carry 0 and the next cell gets 2.
    Bin bin = BinOf(cells[i], static_cast<int32_t>(result.bins.size()));
    if (lookAtPixels) strongPixels[i].Describe(bin);
    if (!settings.strictSo) strongPixels[i].PullToAnchor(bin);
    // Set before the bin is stored and copied, so both halves of a split carry the mark.
    bin.brightSplitTriggered = !settings.strictSo && HasBrightPart(bin);
    result.bins.push_back(bin);
    if (bin.brightSplitTriggered) result.bins.push_back(BrightPartOf(bin));
  }
  PrintExtractorTrace(
      "cluster dark_threshold=%.3f total_pixels=%lld accepted_pixels=%llu bins=%zu "
      "non_empty_bins=%d avg_v=%.6f",
      darkThreshold, static_cast<long long>(image.width) * image.height,
      static_cast<unsigned long long>(result.acceptedPixels), result.bins.size(),
      result.nonEmptyBins, result.avgV);
  return result;
}

}  // namespace hue_reverse

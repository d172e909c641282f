/*
 * Sorts the pixels of a picture into the cells of a histogram of hue, saturation and value and has
 * these bins scored as its colours. One builder does the work of one call: a pass over the pixels
 * fills the bins and, where the settings ask for it, a map of the accepted pixels. Then small bins
 * may be merged, and either connected areas of the map replace the histogram or its structure is
 * analysed. Scoring comes last. The order matters because these steps read and change the same
 * bins, map and result.
 */
#include "recovered/extractor_bins.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "color/hue.h"
#include "recovered/bin_scoring.h"
#include "recovered/hue_slot_structure.h"
#include "recovered/neighbour_statistics.h"
#include "recovered/path_ownership.h"
#include "recovered/pixel_map.h"
#include "recovered/small_bin_merge.h"

namespace hue_recovered {
namespace {

using hue_palette::HistogramPass;
using hue_palette::PixelSample;
using hue_palette::PixelTotals;

void AddPixel(const Hsv& color, Bin& bin) {
  bin.hueSum += color.h;
  bin.saturationSum += color.s;
  bin.valueSum += color.v;
  ++bin.count;
}

// Hue is a circle from 0 to 1. The plain mean of 0.95 and 0.05 is 0.5, on the opposite side, while
// the summed cosines and sines point to 0.
void AddHueOnCircle(const Hsv& color, Bin& bin) {
  bin.hueCosSum += std::cos(2 * kPi * color.h);
  bin.hueSinSum += std::sin(2 * kPi * color.h);
}

// The longest row of neighbouring hues that have something. The circle is cut at red.
int32_t LongestRun(const std::vector<bool>& slots) {
  int32_t longest = 0, run = 0;
  for (const bool isUsed : slots) {
    // A run across the cut counts as two: used slots 1, 0, 1, 1 give 2, not 3.
    run = isUsed ? run + 1 : 0;
    longest = std::max(longest, run);
  }
  return longest;
}

int32_t CountUsed(const std::vector<bool>& slots) {
  return static_cast<int32_t>(std::count(slots.begin(), slots.end(), true));
}

class BinBuilder {
 public:
  BinBuilder(const ImageView& image, const ExtractorParams& params, const BinSettings& settings)
      : image_(image), params_(params), settings_(settings), bins_(settings.grid.CellCount()) {}

  // Good for one call only, since the pass adds to the bins and the result is moved out at the
  // end.
  BinsResult Build(double gateThreshold, bool details) {
    const PixelGate gate = settings_.Gate(gateThreshold, params_);
    // The short pass is enough only in strict mode, without details and without a step that needs
    // the map. It leaves out the sums on the circle and the neighbour statistics.
    const PixelTotals totals = details || !settings_.strict || settings_.NeedsPixelMap()
                                   ? CountPixelsAndNeighbours(gate)
                                   : CountPixels(gate);
    NoteTotals(totals);
    // Has to come before merging and region growing, which change the bins.
    CountPixelsByHue();
    MergeStrayPixels();
    // Without an accepted pixel nothing is grown, analysed or scored, but the totals noted above
    // still reach the caller.
    if (totals.accepted > 0) {
      if (settings_.regionGrowing) {
        GrowRegions();
      } else {
        FindStructure();
      }
      Score();
    }
    return std::move(result_);
  }

 private:
  PixelTotals CountPixels(const PixelGate& gate) {
    return HistogramPass(
        image_, settings_.grid, gate,
        [&](const PixelSample& pixel) { AddPixel(pixel.color, bins_[pixel.cell]); },
        [](const PixelSample&) {});
  }

  PixelTotals CountPixelsAndNeighbours(const PixelGate& gate) {
    NeighbourStatistics neighbours(params_, settings_, image_.width);
    // The map has to exist before the pass, as the callback below fills it only if it is there.
    if (settings_.NeedsPixelMap()) map_.emplace(image_.width, image_.height);
    const PixelTotals totals = HistogramPass(
        image_, settings_.grid, gate,
        [&](const PixelSample& pixel) {
          Bin& bin = bins_[pixel.cell];
          AddPixel(pixel.color, bin);
          if (!settings_.rawHueAverage) AddHueOnCircle(pixel.color, bin);
          neighbours.Accept(pixel, bin);
          if (!map_) return;
          map_->accepted[map_->Index(pixel.x, pixel.y)] = true;
          map_->colors[map_->Index(pixel.x, pixel.y)] = pixel.color;
        },
        [&](const PixelSample& pixel) { neighbours.Reject(pixel); });
    neighbours.WriteTo(result_);
    return totals;
  }

  void NoteTotals(const PixelTotals& totals) {
    result_.meanValue = totals.meanValue;
    PickDiagnostics& diagnostics = result_.diagnostics;
    diagnostics.filled = settings_.pickDiagnostics;
    diagnostics.continuityWeightingEnabled = settings_.continuity;
    diagnostics.regionGrowingBinsEnabled = settings_.regionGrowing;
    // The cast comes before the multiplication, so the product is formed in 64 bits.
    diagnostics.totalSampledPixels = uint64_t(image_.width) * image_.height;
    diagnostics.rejectedValueGatePixels = totals.tooDark;
    diagnostics.rejectedSaturationGatePixels = totals.tooGrey;
    diagnostics.acceptedPixels = totals.accepted;
    diagnostics.regionGrowingMergeThreshold = MergeThreshold();
    diagnostics.hueBinCount = settings_.grid.hueBins;
  }

  // Zero, negative and NaN thresholds all fail the comparison and give 0.08.
  double MergeThreshold() const {
    return params_.regionMergeThreshold > 0 ? params_.regionMergeThreshold : 0.08;
  }

  // Adds up the cells of a hue over all saturations and values. The list stays empty without pick
  // diagnostics; NoteHues, which indexes it, runs under the same switch.
  void CountPixelsByHue() {
    if (!settings_.pickDiagnostics) return;
    pixelsByHue_.resize(settings_.grid.hueBins);
    for (size_t cell = 0; cell < bins_.size(); ++cell) {
      pixelsByHue_[settings_.grid.HueSlotOf(cell)] += bins_[cell].count;
    }
  }

  void MergeStrayPixels() {
    const bool asksForPermission = settings_.pathOwnership && settings_.jumpMergePermission;
    // The map is read without a check, so NeedsPixelMap() has to hold whenever both switches are
    // on. No component at all counts as little as two do: only exactly one gives permission.
    const bool isOnePath = asksForPermission && FindJumpComponents(*map_, settings_).count == 1;
    // Pixels that lie apart may well be colours of their own.
    mayDropBins_ = !asksForPermission || isOnePath;
    // Stays false when nobody asked for permission, although bins may be dropped then.
    result_.pathOwnership.jumpMergePermissionGranted = isOnePath;
    // The permission is settled before this return because Score uses it in strict mode too.
    if (settings_.strict) return;
    result_.pathOwnership.mergePermissionLocalClustersMerged =
        MergeSmallBins(bins_, settings_, mayDropBins_);
  }

  // Every area of similar pixels becomes one bin and replaces the histogram.
  void GrowRegions() {
    const PixelComponents regions = FindComponents(*map_, {.maxStep = MergeThreshold()});
    bins_.assign(regions.count, {});
    for (size_t i = 0; i < regions.labels.size(); ++i) {
      // A negative label means that the pixel belongs to no region.
      if (regions.labels[i] < 0) continue;
      AddPixel(map_->colors[i], bins_[regions.labels[i]]);
      // Added here whatever rawHueAverage says, unlike in the histogram pass.
      AddHueOnCircle(map_->colors[i], bins_[regions.labels[i]]);
    }
    // FindHueSlots places a region by its mean hue, so the means have to be set before scoring.
    for (Bin& bin : bins_) {
      const Hsv mean = MeanColor(bin, false);
      bin.h = mean.h;
      bin.s = mean.s;
      bin.v = mean.v;
    }
    result_.diagnostics.regionGrowingComponentCount = regions.count;
  }

  void FindStructure() {
    if (settings_.pathOwnership) {
      AnalysePathOwnership(*map_, settings_, result_.pathOwnership);
    }
    if (settings_.componentStructure) {
      result_.componentStructureSlots = FindComponentStructure(bins_, settings_);
    }
    ClassifySplitPressure(result_.splitPressureSlots, settings_);
  }

  // The index of a histogram cell tells its hue, but that of a region does not, so there the mean
  // hue decides. Empty bins get an entry in `ofBin` too, which keeps it parallel to the bins.
  HueSlots FindHueSlots() const {
    const HistogramGrid& grid = settings_.grid;
    HueSlots slots;
    slots.nonEmptyBins.resize(grid.hueBins);
    for (size_t i = 0; i < bins_.size(); ++i) {
      const int32_t slot = settings_.regionGrowing ? HistogramGrid::Slot(bins_[i].h, grid.hueBins)
                                                   : grid.HueSlotOf(i);
      slots.ofBin.push_back(slot);
      if (bins_[i].count > 0) ++slots.nonEmptyBins[slot];
    }
    return slots;
  }

  void Score() {
    const HueSlots slots = FindHueSlots();
    // Regions may be dropped even where the jump components gave no permission.
    ScoreBins(bins_, slots, params_, settings_, mayDropBins_ || settings_.regionGrowing, result_);
    PickDiagnostics& diagnostics = result_.diagnostics;
    // These counts are right only after ScoreBins has filled both lists.
    diagnostics.rawNonEmptyBins = static_cast<int32_t>(result_.rawBins.size());
    diagnostics.filteredBinCount = static_cast<int32_t>(result_.filteredBins.size());
    diagnostics.filteredBinsRemovedByThreshold =
        diagnostics.rawNonEmptyBins - diagnostics.filteredBinCount;
    if (settings_.pickDiagnostics) NoteHues(slots);
  }

  void NoteHues(const HueSlots& slots) {
    const int32_t hues = settings_.grid.hueBins;
    std::vector<bool> hasPixels(hues), hasFiltered(hues);
    for (int32_t hue = 0; hue < hues; ++hue) {
      // With region growing, a mean can fall into a slot that holds no pixel itself, for example
      // between two hues of one region. Such a slot counts as used.
      hasPixels[hue] =
          pixelsByHue_[hue] > 0 || (settings_.regionGrowing && slots.nonEmptyBins[hue] > 0);
    }
    for (size_t i = 0; i < bins_.size(); ++i) {
      // Only bins that were kept have a score for their frequency.
      if (bins_[i].occurrenceScore > 0) hasFiltered[slots.ofBin[i]] = true;
    }
    PickDiagnostics& diagnostics = result_.diagnostics;
    diagnostics.rawHueSlotAcceptedPixels = pixelsByHue_;
    diagnostics.rawHueSlotRawSubBins.assign(slots.nonEmptyBins.begin(), slots.nonEmptyBins.end());
    diagnostics.rawHueNonEmptySlots = CountUsed(hasPixels);
    diagnostics.rawHueMaxRunLength = LongestRun(hasPixels);
    diagnostics.filteredHueNonEmptySlots = CountUsed(hasFiltered);
    diagnostics.filteredHueMaxRunLength = LongestRun(hasFiltered);
  }

  // The picture, parameters and settings are borrowed and have to outlive the builder.
  const ImageView& image_;
  const ExtractorParams& params_;
  const BinSettings& settings_;
  Bins bins_;
  // Filled only if the settings need a pixel map.
  std::optional<PixelMap> map_;
  std::vector<uint64_t> pixelsByHue_;
  bool mayDropBins_ = true;
  BinsResult result_;
};

}  // namespace

BinsResult BuildExtractorBins(const ImageView& image, const ExtractorParams& params,
                              const BinSettings& settings, double gateThreshold, bool details) {
  return BinBuilder(image, params, settings).Build(gateThreshold, details);
}

}  // namespace hue_recovered

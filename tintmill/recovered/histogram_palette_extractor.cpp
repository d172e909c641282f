/*
 * Turns an image into a palette in two stages. Extraction first bins the pixels, and may bin them
 * again with a gate of 0 if too few colours came out. Then it narrows the bins to candidates,
 * tries to select a whole set and picks one by one if that set is empty. The stages share their
 * results through members, so CollectColors has to run before Pick. A debug record, when given, is
 * filled along the way.
 */
#include "recovered/histogram_palette_extractor.h"

#include <algorithm>
#include <cmath>

#include "color/rgb.h"
#include "recovered/candidate_pool.h"
#include "recovered/environment.h"
#include "recovered/extractor_bins.h"
#include "recovered/family_coverage.h"
#include "recovered/greedy_pick.h"
#include "recovered/structured_input.h"
#include "recovered/structured_selection.h"

namespace hue_recovered {
namespace {

struct ExtractorSettings {
  bool candidatePool;
  bool structuredSelection;
  bool familyCoverage;
  bool spatialRedistribution;
  bool rerunWithRegions;
  BinSettings bins;
  PoolSettings pool;
  StructuredSettings structured;

  static ExtractorSettings FromEnvironment(const ExtractorParams& params) {
    return {
        .candidatePool = !IsSwitchedOn("HUE_RECOVERED_DISABLE_CANDIDATE_POOL"),
        .structuredSelection = !IsSwitchedOn("HUE_RECOVERED_DISABLE_STRUCTURED_SELECTION"),
        .familyCoverage = IsSwitchedOn("HUE_RECOVERED_USE_FAMILY_COVERAGE_SELECTION"),
        .spatialRedistribution = IsSwitchedOn("HUE_RECOVERED_ENABLE_SPATIAL_WEIGHT_REDISTRIBUTION"),
        .rerunWithRegions = !IsOnUnlessZero("HUE_RECOVERED_REGION_GROWING_DISABLE_FALLBACK_RERUN"),
        .bins = BinSettings::FromEnvironment(params),
        .pool = PoolSettings::FromEnvironment(),
        .structured = StructuredSettings::FromEnvironment(),
    };
  }
};

// The usual way reads only what it was made for, three bytes blue first or four bytes.
bool ImageViewIsValid(const ImageView& image) {
  // A row must hold all its pixels: 640 pixels need 1920 bytes in kBgr and 2560 in the other
  // formats.
  const int64_t bytes = image.pixelFormat == PixelFormat::kBgr ? 3 : 4;
  return image.pixelFormat <= PixelFormat::kRgba && image.stride >= image.width * bytes;
}

Status CheckImage(const ImageView& image, bool strict) {
  const bool isThere =
      image.pixels != nullptr && image.width > 0 && image.height > 0 && image.stride > 0;
  if (!isThere || (strict && !ImageViewIsValid(image))) {
    return Status::Failed("image view is invalid");
  }
  return image.IsReadable() ? Status::Ok() : Status::Failed("image format/stride is invalid");
}

// Keeps references to the image, the parameters and the settings, which must outlive it. Good for
// one run, as Pick appends to candidates_ and may move bins_ away.
class Extraction {
 public:
  Extraction(const ImageView& image, int32_t count, const ExtractorParams& params,
             const ExtractorSettings& settings, ExtractionDebug* debug)
      : image_(image), count_(count), params_(params), settings_(settings), debug_(debug) {}

  double CollectColors() {
    bins_ = Build(params_.satGate);
    const uint64_t pixels = uint64_t(image_.width) * image_.height;
    // Poor means fewer occupied bins than colours wanted, while some pixels were kept out. With 5
    // wanted, 3 bins and 900 of 1000 pixels accepted, a second build has 100 more pixels to draw
    // on; with all of them accepted it would have none.
    const bool isPoor = bins_.diagnostics.rawNonEmptyBins < count_ &&
                        bins_.diagnostics.acceptedPixels < pixels && params_.satGate > 0;
    if (isPoor && params_.regionGrowing && !settings_.rerunWithRegions) {
      bins_.diagnostics.fallbackRerunSuppressedByRegionGrowing = true;
    } else if (isPoor) {
      // A dark picture has colours too.
      bins_ = Build(0);
      // Set after the rebuild, which replaces the diagnostics along with the bins.
      bins_.diagnostics.fallbackRerunTriggered = true;
    }
    return bins_.meanValue;
  }

  Palette Pick() {
    // A copy that BuildCandidatePool can write to, while the diagnostics in bins_ stay as they
    // were built.
    PickDiagnostics diagnostics = bins_.diagnostics;
    if (count_ > 0 && !bins_.filteredBins.empty()) {
      ChooseCandidates(diagnostics);
      if (debug_ != nullptr) ExplainCandidates();
      selection_ = SelectAsAWhole();
      // An empty selection is the signal to pick greedily. The count is cut to the number of
      // candidates; it is above zero here, so it keeps its value as a size_t.
      if (selection_.bins.empty()) {
        const size_t count = std::min<size_t>(candidates_.size(), count_);
        selection_.bins = GreedyPick(candidates_, count, params_, bins_.pathOwnership,
                                     settings_.structured.dampener,
                                     debug_ != nullptr ? &debug_->pickSteps : nullptr);
      } else if (debug_ != nullptr) {
        ExplainSelection();
      }
    }
    if (debug_ != nullptr) {
      // Moved last, since the selection above still reads pathOwnership. ToPalette needs just
      // selection_ and the parameters.
      debug_->bins = std::move(bins_);
      debug_->diagnostics = std::move(diagnostics);
    }
    return ToPalette();
  }

 private:
  BinsResult Build(double threshold) const {
    return BuildExtractorBins(image_, params_, settings_.bins, threshold, debug_ != nullptr);
  }

  void ChooseCandidates(PickDiagnostics& diagnostics) {
    if (!settings_.bins.strict && settings_.candidatePool) {
      pool_ = BuildCandidatePool(bins_.filteredBins, count_, params_, settings_.pool, &diagnostics);
      for (const CandidatePoolEntry& entry : pool_) candidates_.push_back(entry.bin);
    } else {
      candidates_ = bins_.filteredBins;
    }
    input_ =
        ComputeStructuredInput(candidates_, bins_.pathOwnership, settings_.spatialRedistribution);
  }

  // Returns no bins in strict mode, with structured selection switched off or when
  // IsWarmSpectrumBypass says so, and Pick then goes greedy. Family coverage, if switched on,
  // takes the place of the structured selection.
  Selection SelectAsAWhole() {
    if (settings_.bins.strict || !settings_.structuredSelection ||
        IsWarmSpectrumBypass(candidates_, bins_.pathOwnership)) {
      return {};
    }
    if (settings_.familyCoverage) {
      return SelectByFamilyCoverage(
          candidates_, count_,
          debug_ != nullptr ? &debug_->selection.familyCoveragePicks : nullptr);
    }
    return SelectStructured(candidates_, count_, bins_.pathOwnership, input_, settings_.structured,
                            debug_ != nullptr ? &debug_->selection.topStructuredCombos : nullptr);
  }

  void ExplainCandidates() {
    StructuredSelectionDebug& record = debug_->selection;
    record.candidatePoolInputSize = static_cast<int32_t>(bins_.filteredBins.size());
    for (size_t i = 0; i < candidates_.size(); ++i) {
      CandidateDebug candidate;
      candidate.index = static_cast<int32_t>(i);
      candidate.bin = candidates_[i];
      candidate.score = candidates_[i].baseScore;
      candidate.structuredInputScore = input_.score[i];
      candidate.structuredInputDelta = input_.delta[i];
      candidate.spatialPeakEnergy = input_.spatialPeakEnergy[i];
      candidate.selectiveSaturationDampener = SelectiveSaturationDampener(
          candidates_[i], bins_.pathOwnership, settings_.structured.dampener);
      // Without a pool the candidates are the filtered bins themselves, so the source index is
      // their own.
      candidate.candidatePoolSourceIndex = pool_.empty() ? candidate.index : pool_[i].sourceIndex;
      if (!pool_.empty()) candidate.poolFlags = pool_[i].flags;
      record.candidatePool.push_back(candidate);
    }
  }

  void ExplainSelection() {
    StructuredSelectionDebug& record = debug_->selection;
    record.used = true;
    record.selected = selection_;
    std::vector<bool> matched(candidates_.size());
    for (const Bin& bin : selection_.bins) record.selectedIndices.push_back(Match(bin, matched));
  }

  // Two equal candidates have two indices.
  int32_t Match(const Bin& bin, std::vector<bool>& matched) const {
    // An index is handed out once: if candidates 1 and 4 are equal and both were selected, the
    // first call gives 1 and the second 4. The result is -1 when no unmatched candidate has the
    // same colour and score.
    for (size_t i = 0; i < candidates_.size(); ++i) {
      const Bin& other = candidates_[i];
      if (matched[i] || bin.h != other.h || bin.s != other.s || bin.v != other.v ||
          bin.baseScore != other.baseScore) {
        continue;
      }
      matched[i] = true;
      return static_cast<int32_t>(i);
    }
    return -1;
  }

  Palette ToPalette() const {
    Palette palette;
    for (size_t i = 0; i < selection_.bins.size(); ++i) {
      const Bin& bin = selection_.bins[i];
      PaletteEntry entry;
      static_cast<Rgb&>(entry) = HsvToRgb(bin.Color());
      // An exponent below 1 evens the weights out: with 0.5, shares of 0.25 and 0.01 become 0.5
      // and 0.1.
      entry.weight = std::pow(bin.occurrenceNorm, params_.weightExp);
      // GreedyPick delivers bins without roles, so those entries keep their default role.
      if (i < selection_.roles.size()) entry.role = selection_.roles[i];
      palette.push_back(entry);
    }
    return palette;
  }

  const ImageView& image_;
  const int32_t count_;
  const ExtractorParams& params_;
  const ExtractorSettings& settings_;
  ExtractionDebug* debug_;

  BinsResult bins_;
  std::vector<CandidatePoolEntry> pool_;
  Bins candidates_;
  StructuredInput input_;
  Selection selection_;
};

}  // namespace

Status HistogramPaletteExtractor::Extract(const ImageView& image, int32_t count,
                                          const ExtractorParams& params, Palette* out,
                                          double* metric, ExtractionDebug* debug) const {
  if (out == nullptr) return Status::Failed("out palette is null");
  const auto settings = ExtractorSettings::FromEnvironment(params);
  const Status status = CheckImage(image, settings.bins.strict);
  if (!status.ok()) return status;

  // Cleared once the image has passed, so a call that fails leaves debug, out and metric as they
  // were.
  if (debug != nullptr) *debug = {};
  Extraction extraction(image, count, params, settings, debug);
  const double meanValue = extraction.CollectColors();
  *out = extraction.Pick();
  if (metric != nullptr) *metric = meanValue;
  return Status::Ok();
}

}  // namespace hue_recovered

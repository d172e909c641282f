/*
 * Builds a palette by beam search. Run starts from one empty state; Lengthen tries the pool
 * colours on each state of the beam and keeps the 12 best, so the states of a beam have equal
 * length. MayFollow decides what may be added, and Extend and TotalOf rate the result. When
 * nothing can be added, the best palette so far is returned, even if it is short.
 */
#include "reverse/path_selection.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "palette/greedy_picker.h"
#include "reverse/greedy_selection.h"
#include "reverse/selection_score.h"
#include "reverse/strong_bins.h"

namespace hue_reverse {
namespace {

using hue_palette::HueDistance;

// A palette that is not finished yet.
struct PathState {
  std::vector<int> indices;
  Bins bins;
  // Depends on the order of the picks, as each colour is compared only with those before it.
  double differenceMass = 0;
  double total = 0;
};

// The indices settle ties, since std::sort does not keep equal states in a fixed order.
bool IsBetter(const PathState& a, const PathState& b) {
  if (a.total != b.total) return RanksBefore(a.total, b.total);
  if (a.differenceMass != b.differenceMass) return RanksBefore(a.differenceMass, b.differenceMass);
  return a.indices < b.indices;
}

class PathSearch {
 public:
  // Needs at least one source bin, which SelectPathPalette checks: std::max_element would
  // otherwise return an end that must not be read. dominant_ refers to a bin inside `sources`, so
  // the summary must outlive the search.
  PathSearch(const SourceSummary& sources, const ExtractorParams& params, int paletteSize)
      : sources_(sources),
        params_(params),
        paletteSize_(paletteSize),
        pool_(BuildCandidatePool(sources, 14)),
        dominant_(*std::max_element(
            sources.AllBins().begin(), sources.AllBins().end(),
            [](const Bin& a, const Bin& b) { return BaseBinScore(a) < BaseBinScore(b); })) {}

  Bins Run() {
    std::vector<PathState> beam(1);
    for (int depth = 0; depth < paletteSize_; ++depth) {
      std::vector<PathState> next = Lengthen(beam);
      if (next.empty()) break;
      beam = std::move(next);
    }
    return std::move(beam.front().bins);
  }

 private:
  std::vector<PathState> Lengthen(const std::vector<PathState>& beam) const {
    constexpr size_t kBeamWidth = 12;
    std::vector<PathState> next;
    for (const PathState& state : beam) {
      for (const int index : pool_) {
        if (MayFollow(state, index)) next.push_back(Extend(state, index));
      }
    }
    std::sort(next.begin(), next.end(), IsBetter);
    if (next.size() > kBeamWidth) next.resize(kBeamWidth);
    return next;
  }

  bool MayFollow(const PathState& state, int index) const {
    const Bin& bin = sources_.AllBins()[index];
    if (std::find(state.indices.begin(), state.indices.end(), index) != state.indices.end()) {
      return false;
    }
    // The first colour passes without further tests, so even a stray one can begin a palette.
    return state.bins.empty() || (!IsStray(bin) && AddsSomething(state.bins, bin));
  }

  // In a picture of one hue, a faint colour of another hue is dirt rather than a colour.
  bool IsStray(const Bin& bin) const {
    const bool oneHue = sources_.Regions() == 1 && sources_.HueSpan() < 0.04;
    // With a dominant colour of saturation 0.9 and score 1, a bin 0.1 of a turn away with
    // saturation 0.6 and score 0.1 is stray: 0.9 is above 0.82.
    return oneHue && HueDistance(bin.h, dominant_.h) > 0.045 &&
           BaseBinScore(bin) < 0.2 * BaseBinScore(dominant_) &&
           (bin.v >= dominant_.v + 0.18 || dominant_.s > bin.s + 0.22);
  }

  // Two colours of a hue are enough, unless the picture has few hues or the shades differ much.
  bool AddsSomething(const Bins& picked, const Bin& bin) const {
    int neighbours = 0;
    double valueStep = 0;
    double saturationStep = 0;
    bool twin = false;
    for (const Bin& other : picked) {
      if (HueDistance(other.h, bin.h) > 0.06) continue;
      const double valueDelta = std::abs(other.v - bin.v);
      const double saturationDelta = std::abs(other.s - bin.s);
      ++neighbours;
      valueStep = std::max(valueStep, valueDelta);
      saturationStep = std::max(saturationStep, saturationDelta);
      twin = twin || (valueDelta < 0.1 && saturationDelta < 0.1);
    }
    if (neighbours < 2) return true;
    // Must come before the next test, which a picture this rich in hues would pass.
    if (twin && sources_.Regions() >= 3 && sources_.HueSpan() >= 0.35) return false;
    const bool severalHues = sources_.Regions() >= 2 && sources_.HueSpan() >= 0.1;
    // The largest step counts. In a picture of one hue, with values 0.9 and 0.7 picked and equal
    // saturation, 0.8 is refused with a step of 0.1 and 0.5 is taken with 0.4.
    return severalHues || valueStep >= 0.16 || saturationStep >= 0.26;
  }

  PathState Extend(const PathState& state, int index) const {
    const Bin& bin = sources_.AllBins()[index];
    PathState longer = state;
    // Measured against state.bins, so the new colour isn't compared with itself.
    longer.differenceMass += BaseBinScore(bin) * ColorDifferenceScore(bin, state.bins, params_);
    longer.indices.push_back(index);
    longer.bins.push_back(bin);
    longer.total = TotalOf(longer);
    return longer;
  }

  double TotalOf(const PathState& state) const {
    const SelectionSupport support = ComputeSelectionSupport(state.bins, sources_);
    const double finished = static_cast<double>(state.bins.size()) / paletteSize_;
    double total = HueOctantCoverage(state.bins) + state.differenceMass +
                   SelectionTransition(state.bins, support, params_, paletteSize_) +
                   EndpointLayerBonus(state.bins) - SelectionRedundancy(state.bins, support);
    // Weak at first and full at the end: with 2 of 5 colours and shares of 0.5 each, this adds
    // (0.12 - 0.17) * 0.4 = -0.02.
    total += (0.24 * support.CoveredShare() - 0.34 * support.MissingShare()) * finished;
    // Tells states apart that are equal in all else.
    double place = 1e-9;
    // Prefers low indices early: 3, 5 loses 5.5e-9, but 5, 3 loses 6.5e-9.
    for (const int index : state.indices) {
      total -= index * place;
      place /= 2;
    }
    return total;
  }

  const SourceSummary& sources_;
  const ExtractorParams& params_;
  const int paletteSize_;
  const std::vector<int> pool_;
  const Bin& dominant_;
};

}  // namespace

Bins SelectPathPalette(const SourceSummary& sources, const ExtractorParams& params,
                       int paletteSize) {
  if (sources.AllBins().empty() || paletteSize <= 0) return {};
  return PathSearch(sources, params, paletteSize).Run();
}

}  // namespace hue_reverse

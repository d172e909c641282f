/*
 * Picks bins one after the other. GreedyPick hands the colours to a GreedyPicker, asks it for the
 * best one, copies that bin and reports the pick back before it asks again. The picker and the
 * candidates share one order, so an index from the one addresses the other. When steps are wanted,
 * RecordStep writes down the scores as they stood just before each pick.
 */
#include "recovered/greedy_pick.h"

#include <algorithm>

#include "palette/greedy_picker.h"

namespace hue_recovered {
namespace {

using hue_palette::ColorDifference;
using hue_palette::DifferenceTuning;
using hue_palette::GreedyPicker;

constexpr size_t kRecordedCandidates = 5;

DifferenceTuning TuningOf(const ExtractorParams& params) {
  // The same number goes in as limit and as farDifference: an exponent of 2 makes both 3.
  const double limit = params.diffSvExp + 1;
  return {.hueScale = params.diffHueScale,
          .hueExponent = params.diffHueExp,
          .saturationExponent = params.diffSvExp,
          .saturationWeight = params.diffSatWeight,
          .valueWeight = params.diffValWeight,
          .limit = limit,
          .farDifference = limit};
}

CandidateDebug Explain(const Bin& bin, const ColorDifference& difference,
                       const DifferenceTuning& tuning) {
  CandidateDebug candidate;
  candidate.bin = bin;
  candidate.score = bin.baseScore * difference.difference;
  candidate.difference = difference.difference;
  candidate.closestPickIndex = difference.closestPick;
  candidate.hueTerm = difference.hueTerm * difference.lowerSaturation;
  candidate.satTerm = difference.saturationTerm * tuning.saturationWeight;
  candidate.valueTerm = difference.valueDelta * tuning.valueWeight;
  candidate.structuredInputScore = bin.baseScore;
  return candidate;
}

// Indices count only the candidates that are left.
PickStepDebug RecordStep(const Bins& candidates, const GreedyPicker& picker, size_t best,
                         int32_t pickNumber, const DifferenceTuning& tuning) {
  PickStepDebug step;
  step.pickNumber = pickNumber;
  step.bestScore = picker.Score(best);
  int32_t index = 0;
  for (size_t i = 0; i < candidates.size(); ++i) {
    if (picker.IsPicked(i)) continue;
    // With candidate 0 already picked and candidate 2 the best, index has reached 1 here, so
    // bestIndex is 1.
    if (i == best) step.bestIndex = index;
    step.topCandidates.push_back(Explain(candidates[i], picker.Difference(i), tuning));
    step.topCandidates.back().index = index++;
  }
  // Sorting moves the entries but leaves their index alone, so bestIndex refers to the index field
  // and not to the place in this list. Equal scores keep the order of the candidates.
  std::stable_sort(step.topCandidates.begin(), step.topCandidates.end(),
                   [](const auto& a, const auto& b) { return a.score > b.score; });
  if (step.topCandidates.size() > kRecordedCandidates) {
    step.topCandidates.resize(kRecordedCandidates);
  }
  return step;
}

}  // namespace

Bins GreedyPick(const Bins& candidates, size_t count, const ExtractorParams& params,
                const PathOwnership& paths, const DampenerSettings& dampener,
                std::vector<PickStepDebug>* steps) {
  std::vector<hue_palette::Candidate> colors;
  for (const Bin& bin : candidates) colors.push_back({bin.h, bin.s, bin.v, bin.baseScore});
  const DifferenceTuning tuning = TuningOf(params);
  GreedyPicker picker(std::move(colors), tuning);

  Bins picked;
  while (picked.size() < count) {
    const auto best = picker.Best();
    if (!best) break;
    if (steps != nullptr) {
      // This has to come before Pick: RecordStep skips what is picked, so the best one would be
      // missing and bestIndex would not be set.
      steps->push_back(
          RecordStep(candidates, picker, *best, static_cast<int32_t>(picked.size()), tuning));
      for (CandidateDebug& candidate : steps->back().topCandidates) {
        candidate.selectiveSaturationDampener =
            SelectiveSaturationDampener(candidate.bin, paths, dampener);
      }
    }
    picked.push_back(candidates[*best]);
    picker.Pick(*best);
  }
  return picked;
}

}  // namespace hue_recovered

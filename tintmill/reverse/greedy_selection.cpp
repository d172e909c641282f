/*
 * Picks colours one after another, each time taking the bin with the highest product of base score
 * and difference from the colours already picked. PickGreedily runs the whole loop with a picker
 * that remembers its picks, while PickColorFromHistogram makes a single step against a list from
 * the caller. Both pass every bin through Offer and let Decide name the winner. The step record is
 * therefore not just for debugging: the choice is read from it.
 */
#include "reverse/greedy_selection.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "color/rgb.h"
#include "palette/smooth_step.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

DifferenceDebug DebugOf(const hue_palette::ColorDifference& difference) {
  DifferenceDebug debug;
  debug.score = difference.difference;
  debug.closestPickIndex = difference.closestPick;
  debug.hueDistance = difference.hueDistance;
  debug.satDelta = difference.saturationDelta;
  debug.hueTerm = difference.hueTerm;
  debug.satTerm = difference.saturationTerm;
  debug.valueDelta = difference.valueDelta;
  return debug;
}

CandidateDebug CandidateDebugOf(int32_t index, const Bin& bin, const DifferenceDebug& difference) {
  CandidateDebug candidate;
  candidate.index = index;
  candidate.diff = difference.score;
  // The product lets a weaker but distinct bin win: 0.5 * 0.4 = 0.20 beats a strong bin close to
  // an earlier pick with 0.8 * 0.1 = 0.08.
  candidate.score = BaseBinScore(bin) * difference.score;
  candidate.difference = difference;
  return candidate;
}

// Keeps the six best candidates, best first and of equal ones the earliest.
void Offer(PickStepDebug& step, const CandidateDebug& candidate) {
  std::vector<CandidateDebug>& top = step.topCandidates;
  // The list must already be sorted for this search. upper_bound gives the place after equal
  // scores, and as the callers offer bins by rising index, the earliest of equals stays in front.
  const auto place =
      std::upper_bound(top.begin(), top.end(), candidate,
                       [](const auto& a, const auto& b) { return RanksBefore(a.score, b.score); });
  top.insert(place, candidate);
  // The new candidate goes in first and the weakest is then dropped, which may be the new one
  // itself.
  if (top.size() > 6) top.pop_back();
}

// A step whose candidates all score 0 picks nothing.
void Decide(PickStepDebug& step, size_t pickedBefore) {
  // Without a positive score `bestIndex` keeps its initial value, and PickGreedily takes a
  // negative one as the sign to stop.
  if (!step.topCandidates.empty() && step.topCandidates.front().score > 0) {
    step.bestIndex = step.topCandidates.front().index;
    step.bestScore = step.topCandidates.front().score;
  }
  PrintExtractorTrace("pick[%d] picked_so_far=%zu best_index=%d best_score=%.6f", step.pickNumber,
                      pickedBefore, step.bestIndex, step.bestScore);
}

void TraceCandidate(int32_t pickNumber, const CandidateDebug& candidate, const Bin& bin) {
  const DifferenceDebug& difference = candidate.difference;
  PrintExtractorTrace(
      "pick[%d] candidate bin[%d] score=%.6f base=%.6f diff=%.6f family_mass=%.3f "
      "family_boost=%.3f warm_chain_penalty=%.3f count=%u occ=%.6f penalty=%.6f "
      "hsv=(%.1f, %.3f, %.3f) closest_pick=%d hue_dist=%.3f sat_delta=%.3f val_delta=%.3f "
      "hue_term=%.3f sat_term=%.3f dup_factor=%.3f",
      pickNumber, candidate.index, candidate.score, BaseBinScore(bin), candidate.diff,
      candidate.familyMass, candidate.familyBoost, candidate.warmChainPenalty, bin.count,
      bin.occurrence, bin.penalty, bin.h * 360, bin.s, bin.v, difference.closestPickIndex,
      difference.hueDistance, difference.satDelta, difference.valueDelta, difference.hueTerm,
      difference.satTerm, difference.dupFactor);
}

std::vector<hue_palette::Candidate> CandidatesOf(const Bins& bins) {
  std::vector<hue_palette::Candidate> candidates;
  candidates.reserve(bins.size());
  for (const Bin& bin : bins) candidates.push_back(CandidateOf(bin));
  return candidates;
}

// How much of the picture is of a similar hue, 0..1 for each bin.
std::vector<double> HueFamilyMass(const Bins& sources) {
  std::vector<double> weights;
  for (const Bin& bin : sources) {
    // The ramp starts at a saturation of 0.15 and ends at 0.78.
    const double purity = hue_palette::SmoothStep((bin.s - 0.15) / 0.63);
    // The root softens large scores, so four times the score weighs only twice as much. Negative
    // scores are raised to 0 first, as their root would not be a number. Greyish bins still count
    // with 0.72 of their weight.
    weights.push_back(std::sqrt(std::max(BaseBinScore(bin), 0.0)) * (0.72 + 0.28 * purity));
  }
  // Each bin starts with its own weight, because the loops below visit only pairs of different
  // bins, each pair once. They add from `weights` and not from the growing `masses`, so the order
  // of the bins has no influence.
  std::vector<double> masses = weights;
  for (size_t i = 0; i < sources.size(); ++i) {
    for (size_t j = i + 1; j < sources.size(); ++j) {
      const double distance = hue_palette::HueDistance(sources[i].luvHue, sources[j].luvHue);
      // A distance of 0.06 still counts with 0.61, one of 0.12 with only 0.14.
      const double nearness = std::exp(-distance * distance / 0.0072);
      masses[i] += weights[j] * nearness;
      masses[j] += weights[i] * nearness;
    }
  }
  const double largest = masses.empty() ? 0 : *std::max_element(masses.begin(), masses.end());
  // The largest family becomes 1. If all masses are zero they stay so, instead of being divided by
  // zero.
  if (largest > 1e-12) {
    for (double& mass : masses) mass = hue_recovered::Clamp01(mass / largest);
  }
  return masses;
}

}  // namespace

// Candidates carry the plain hue `h`, whereas HueFamilyMass compares bins by `luvHue`.
hue_palette::Candidate CandidateOf(const Bin& bin) {
  return {bin.h, bin.s, bin.v, BaseBinScore(bin)};
}

hue_palette::DifferenceTuning TuningOf(const ExtractorParams& params) {
  hue_palette::DifferenceTuning tuning;
  tuning.hueScale = params.diffHueScale;
  tuning.hueExponent = params.diffHueExponent;
  tuning.saturationExponent = params.diffSaturationExponent;
  tuning.saturationWeight = params.diffSaturationWeight;
  tuning.valueWeight = params.diffValueWeight;
  // The limit follows from the two weights: 0.2 and 0.5 give 1.7. Tuning either weight moves it
  // too.
  tuning.limit = params.diffValueWeight + params.diffSaturationWeight + 1;
  tuning.farDifference = 1;
  return tuning;
}

double ColorDifferenceScore(const Bin& bin, const Bins& picked, const ExtractorParams& params) {
  return DifferenceToPicked(CandidateOf(bin), CandidatesOf(picked), TuningOf(params)).difference;
}

GreedySelection PickGreedily(const Bins& sources, const ExtractorParams& params, int32_t count) {
  // This goes into the step records and the log only; it does not change a score.
  const std::vector<double> familyMass = HueFamilyMass(sources);
  hue_palette::GreedyPicker picker(CandidatesOf(sources), TuningOf(params));
  GreedySelection selection;
  // No more steps are made than there are bins, and a count of zero or less gives an empty
  // selection.
  for (int32_t pick = 1; pick <= std::min<int32_t>(count, sources.size()); ++pick) {
    PickStepDebug step;
    step.pickNumber = pick;
    for (size_t i = 0; i < sources.size(); ++i) {
      CandidateDebug candidate =
          CandidateDebugOf(static_cast<int32_t>(i), sources[i], DebugOf(picker.Difference(i)));
      candidate.familyMass = familyMass[i];
      // A picked bin must not win again, and Decide accepts only scores above 0. It can still
      // appear among the top candidates.
      if (picker.IsPicked(i)) candidate.score = 0;
      Offer(step, candidate);
    }
    Decide(step, selection.bins.size());
    for (const CandidateDebug& candidate : step.topCandidates) {
      TraceCandidate(pick, candidate, sources[candidate.index]);
    }
    // Leaving before anything is stored keeps the two lists equally long, so that steps[i]
    // explains bins[i].
    if (step.bestIndex < 0) break;
    // The picker has to learn of the pick before the next round asks it for differences.
    picker.Pick(step.bestIndex);
    selection.bins.push_back(sources[step.bestIndex]);
    // The move comes last because the lines above still read the step.
    selection.steps.push_back(std::move(step));
  }
  return selection;
}

// Makes one pick and compares every bin afresh with all of `picked`. It does not know which
// sources these came from, so no score is set to 0 as in PickGreedily and only the difference
// holds back repeats. `step` may be null when the caller needs just the index.
int32_t PickColorFromHistogram(const Bins& sources, const Bins& picked,
                               const ExtractorParams& params, int32_t pickNumber,
                               PickStepDebug* step) {
  const std::vector<hue_palette::Candidate> pickedColors = CandidatesOf(picked);
  const hue_palette::DifferenceTuning tuning = TuningOf(params);
  PickStepDebug found;
  found.pickNumber = pickNumber;
  for (size_t i = 0; i < sources.size(); ++i) {
    const auto difference = DifferenceToPicked(CandidateOf(sources[i]), pickedColors, tuning);
    Offer(found, CandidateDebugOf(static_cast<int32_t>(i), sources[i], DebugOf(difference)));
  }
  Decide(found, picked.size());
  // The index is copied before the record is moved away.
  const int32_t best = found.bestIndex;
  if (step != nullptr) *step = std::move(found);
  return best;
}

}  // namespace hue_reverse

/*
 * Moves score from candidates with lonely hues to those in dense runs of hues, while the sum stays
 * the same apart from rounding. ComputeStructuredInput starts from the base scores with zero
 * deltas, and that is its result whenever a gate fails. Past the gates, PeakEnergies weighs each
 * hue with its neighbours, and Strength sets how far a score moves towards its share of that
 * energy.
 */
#include "recovered/structured_input.h"

#include <algorithm>
#include <numeric>

#include "color/rgb.h"
#include "recovered/color_steps.h"

namespace hue_recovered {
namespace {

// How much moves, 0 to 0.82.
double Strength(const PathOwnership& paths) {
  // One component gives 0, two at most 0.41, three or more at most 0.82. The other factors reach 0
  // at an extent of 0.84 and a seam ratio of 0.0065.
  return Clamp01(std::max(paths.componentCount - 1, 0) * 0.5) * 0.82 *
         Clamp01((0.84 - paths.jumpOwnedComponentExtent) / 0.28) *
         Clamp01((0.0065 - paths.ownedComponentSeamRatio) / 0.0045);
}

std::vector<double> PeakEnergies(const Bins& candidates) {
  const size_t count = candidates.size();
  std::vector<size_t> byHue(count);
  std::iota(byHue.begin(), byHue.end(), 0);
  std::stable_sort(byHue.begin(), byHue.end(),
                   [&](size_t a, size_t b) { return candidates[a].h < candidates[b].h; });

  std::vector<double> energies(count);
  for (size_t place = 0; place < count; ++place) {
    const Bin& bin = candidates[byHue[place]];
    // Wraps round the hue circle, so count - 1 steps is one step back. From five candidates up,
    // the four neighbours used below are different bins.
    const auto distanceTo = [&](size_t steps) {
      return HueDistance(bin.h, candidates[byHue[(place + steps) % count]].h);
    };
    // A neighbour gives the more the nearer its hue is.
    const auto from = [&](size_t steps, double reach) {
      return Clamp01((reach - distanceTo(steps)) / reach) *
             candidates[byHue[(place + steps) % count]].baseScore;
    };
    // A mean distance of 0.09 to both adjacent hues gives a peak of 0.5, hence 1.725 times the
    // base score.
    const double peak = Clamp01((0.18 - (distanceTo(1) + distanceTo(count - 1)) / 2) / 0.18);
    energies[byHue[place]] = (1 + 1.45 * peak) * bin.baseScore +
                             0.85 * (from(1, 0.16) + from(count - 1, 0.16)) +
                             0.35 * (from(2, 0.24) + from(count - 2, 0.24));
  }
  return energies;
}

}  // namespace

StructuredInput ComputeStructuredInput(const Bins& candidates, const PathOwnership& paths,
                                       bool redistribute) {
  StructuredInput input;
  double sum = 0;
  for (const Bin& bin : candidates) {
    input.score.push_back(bin.baseScore);
    sum += bin.baseScore;
  }
  input.delta.resize(candidates.size());
  input.spatialPeakEnergy.resize(candidates.size());

  const double strength = Strength(paths);
  // The negated comparisons also stop on NaN.
  if (!redistribute || paths.jumpComponentCount != 1 || candidates.size() < 5 || !(sum > 0) ||
      !(strength > 0)) {
    return input;
  }
  input.spatialPeakEnergy = PeakEnergies(candidates);
  const double total =
      std::accumulate(input.spatialPeakEnergy.begin(), input.spatialPeakEnergy.end(), 0.0);
  if (!(total > 0)) return input;
  for (size_t i = 0; i < candidates.size(); ++i) {
    const double target = input.spatialPeakEnergy[i] / total * sum;
    // At strength 0.41, a score of 0.5 with a target of 0.7 gains 0.082.
    input.delta[i] = (target - candidates[i].baseScore) * strength;
    input.score[i] += input.delta[i];
  }
  return input;
}

}  // namespace hue_recovered

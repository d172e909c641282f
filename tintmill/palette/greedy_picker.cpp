/*
 * Picks colours one after another, each time favouring a high base score that is also far from
 * what was picked before. The caller alternates Best, which only looks, and Pick, which marks the
 * choice and updates the nearest pick of every candidate. Since each Pick compares with the new
 * colour alone, the cost per pick stays linear in the candidates.
 */
#include "palette/greedy_picker.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace hue_palette {
namespace {

// Takes the pick over as the nearest one when it is.
void Compare(const Candidate& candidate, const Candidate& pick, int pickNumber,
             const DifferenceTuning& tuning, ColorDifference& nearest) {
  ColorDifference found;
  found.closestPick = pickNumber;
  found.hueDistance = HueDistance(candidate.h, pick.h);
  found.saturationDelta = std::abs(candidate.s - pick.s);
  found.valueDelta = std::abs(candidate.v - pick.v);
  found.lowerSaturation = std::min(candidate.s, pick.s);
  found.hueTerm =
      std::pow(std::min(2 * found.hueDistance * tuning.hueScale, 1.0), tuning.hueExponent);
  found.saturationTerm = std::pow(found.saturationDelta, tuning.saturationExponent);
  // The lower saturation scales the hue term, so against a grey the hue hardly counts.
  found.difference = found.hueTerm * found.lowerSaturation +
                     found.saturationTerm * tuning.saturationWeight +
                     found.valueDelta * tuning.valueWeight;
  // Two shades of one colour: the last digit of their means shall not tell them apart.
  if (found.difference < 1e-9) found.difference = 0;
  // Until a neighbour is found the limit decides; a pick at or beyond it leaves farDifference in
  // place. On a tie the earlier pick stays.
  const double bound = nearest.closestPick < 0 ? tuning.limit : nearest.difference;
  if (found.difference < bound) nearest = found;
}

ColorDifference NoNeighbour(const DifferenceTuning& tuning) {
  ColorDifference far;
  far.difference = tuning.farDifference;
  return far;
}

}  // namespace

double HueDistance(double from, double to) {
  const double distance = std::abs(from - to);
  // Both hues must lie within 0..1: 0.9 and 0.1 are 0.8 apart directly and 0.2 the other way
  // round.
  return std::min(distance, 1 - distance);
}

ColorDifference DifferenceToPicked(const Candidate& candidate, const std::vector<Candidate>& picked,
                                   const DifferenceTuning& tuning) {
  if (picked.empty()) return {};
  ColorDifference nearest = NoNeighbour(tuning);
  for (size_t i = 0; i < picked.size(); ++i) {
    Compare(candidate, picked[i], static_cast<int>(i), tuning, nearest);
  }
  return nearest;
}

// The sizes are read from candidates_ after the move, so that member must be declared before
// nearest_ and picked_.
GreedyPicker::GreedyPicker(std::vector<Candidate> candidates, const DifferenceTuning& tuning)
    : candidates_(std::move(candidates)),
      tuning_(tuning),
      nearest_(candidates_.size()),
      picked_(candidates_.size(), false) {}

std::optional<size_t> GreedyPicker::Best() const {
  std::optional<size_t> best;
  double bestScore = 0;
  for (size_t i = 0; i < candidates_.size(); ++i) {
    // A score of 0, as for a shade of a picked colour, is never chosen, nor is NaN. Equal scores
    // go to the lower index.
    if (picked_[i] || !(Score(i) > bestScore)) continue;
    best = i;
    bestScore = Score(i);
  }
  return best;
}

void GreedyPicker::Pick(size_t index) {
  // Only from the first pick on does having no neighbour mean farDifference; until then the
  // default ColorDifference applies, as in DifferenceToPicked.
  if (pickCount_ == 0) nearest_.assign(candidates_.size(), NoNeighbour(tuning_));
  picked_[index] = true;
  for (size_t i = 0; i < candidates_.size(); ++i) {
    Compare(candidates_[i], candidates_[index], pickCount_, tuning_, nearest_[i]);
  }
  // Counted up after the comparisons, so picks are numbered from 0.
  ++pickCount_;
}

double GreedyPicker::Score(size_t index) const {
  return candidates_[index].baseScore * nearest_[index].difference;
}

}  // namespace hue_palette

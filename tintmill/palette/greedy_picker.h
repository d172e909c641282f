#pragma once

#include <cstddef>
#include <optional>
#include <vector>

namespace hue_palette {

// A colour that may be picked. A hue is a fraction of a turn.
struct Candidate {
  double h = 0, s = 0, v = 0;
  double baseScore = 0;
};

// How much hue, saturation and value count when two colours are compared.
struct DifferenceTuning {
  double hueScale = 3.0;
  double hueExponent = 2.0;
  double saturationExponent = 1.0;
  double saturationWeight = 0.5;
  double valueWeight = 0.0;
  // Only a picked colour nearer than `limit` counts as a neighbour; without one the difference is
  // `farDifference`.
  double limit = 2.0;
  double farDifference = 2.0;
};

// The difference of a colour to the nearest of the picked ones, with the terms it is made of.
struct ColorDifference {
  double difference = 1.0;
  int closestPick = -1;
  double hueDistance = 0;      // The short way round, 0..0.5.
  double saturationDelta = 0;  // Absolute.
  double valueDelta = 0;       // Absolute.
  double hueTerm = 0;          // Scaled and raised, not yet times the lower saturation.
  double saturationTerm = 0;   // Raised, not yet weighted.
  double lowerSaturation = 0;
};

// The short way round from one hue to another, 0..0.5.
double HueDistance(double from, double to);

// The earliest of equally near picks counts. With nothing picked the difference is 1.
ColorDifference DifferenceToPicked(const Candidate& candidate, const std::vector<Candidate>& picked,
                                   const DifferenceTuning& tuning);

// Picks colour after colour: the one whose score times its difference to those already picked is
// highest. Work per pick grows with the number of candidates only.
class GreedyPicker {
 public:
  GreedyPicker(std::vector<Candidate> candidates, const DifferenceTuning& tuning);

  // The candidate that is next, the earliest of equal ones; none when no score is above 0.
  std::optional<size_t> Best() const;
  void Pick(size_t index);

  // What Best() compares, for whoever records the pick.
  double Score(size_t index) const;
  const ColorDifference& Difference(size_t index) const { return nearest_[index]; }
  bool IsPicked(size_t index) const { return picked_[index]; }

 private:
  std::vector<Candidate> candidates_;
  DifferenceTuning tuning_;
  std::vector<ColorDifference> nearest_;
  std::vector<bool> picked_;
  int pickCount_ = 0;
};

}  // namespace hue_palette

/*
 * Follows the picker through whole rounds of Best and Pick, then checks the measure of difference
 * by itself. Best only proposes an index; Pick must be called with it before the next proposal
 * takes it into account. The loop ends when what remains does not differ from the picks.
 */
#include "palette/greedy_picker.h"

#include <gtest/gtest.h>

using hue_palette::Candidate;
using hue_palette::DifferenceToPicked;
using hue_palette::DifferenceTuning;
using hue_palette::GreedyPicker;

TEST(GreedyPicker, PrefersStrongColorsThatDifferFromThePickedOnes) {
  // Members are hue in turns, saturation, brightness and strength. After the strongest, cyan at
  // 0.3 beats the red at 0.5, because that red is just 0.02 of a turn away from the first pick.
  const std::vector<Candidate> candidates = {
      {0.00, 1.0, 1.0, 0.5},  // A red, weaker than the next one.
      {0.02, 1.0, 1.0, 0.9},  // The strongest.
      {0.50, 1.0, 1.0, 0.3},  // Cyan: weak, but the opposite.
      {0.02, 1.0, 0.5, 0.8},  // The strongest again, in the shade.
  };
  GreedyPicker picker(candidates, {});
  std::vector<size_t> picks;
  while (const auto best = picker.Best()) {
    picks.push_back(*best);
    picker.Pick(*best);
  }
  // The shade differs from its colour in brightness alone, which does not count.
  EXPECT_EQ(picks, (std::vector<size_t>{1, 2, 0}));
}

TEST(GreedyPicker, MeansThatDifferInTheLastDigitAreOneColor) {
  // 0.1 + 0.2 gives 0.30000000000000004. Without a tolerance that tiny gap would count as a
  // difference and the second candidate would be offered.
  const double hue = 0.1 + 0.2, sameHue = 0.3;
  ASSERT_NE(hue, sameHue);
  GreedyPicker picker({{hue, 0.7, 0.9, 1}, {sameHue, 0.7 + 1e-16, 0.5, 1}}, {});
  picker.Pick(*picker.Best());
  EXPECT_FALSE(picker.Best());
}

TEST(ColorDifference, MeasuresTheNearestPick) {
  DifferenceTuning steep;
  steep.saturationWeight = 10;
  // In the pale case the opposite hue counts by the lower saturation, 0.2, and the saturation gap
  // of 0.8 adds 0.4. From 0.99 to 0.01 is a gap of 0.02 across the end of the circle, so the
  // second pick is nearest. An index of -1 means that no pick is near enough.
  const struct {
    const char* what;
    Candidate candidate;
    std::vector<Candidate> picked;
    DifferenceTuning tuning;
    double difference;
    int closest;
  } cases[] = {
      {"nothing picked yet", {0.5, 1, 1}, {}, {}, 1, -1},
      {"opposite hues", {0.5, 1, 1}, {{0, 1, 1}}, {}, 1, 0},
      {"a pale colour has little hue to differ in", {0.5, 0.2, 1}, {{0, 1, 1}}, {}, 0.2 + 0.4, 0},
      {"hues meet at the end of the circle",
       {0.99, 1, 1},
       {{0.5, 1, 1}, {0.01, 1, 1}},
       {},
       0.0144,
       1},
      {"the earlier of two alike", {0.5, 1, 1}, {{0, 1, 1}, {0, 1, 1}}, {}, 1, 0},
      {"too far to be a neighbour", {0, 1, 1}, {{0, 0, 1}}, steep, 2, -1},
  };
  for (const auto& c : cases) {
    const auto found = DifferenceToPicked(c.candidate, c.picked, c.tuning);
    EXPECT_NEAR(found.difference, c.difference, 1e-12) << c.what;
    EXPECT_EQ(found.closestPick, c.closest) << c.what;
  }
}

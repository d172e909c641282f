/*
 * Bounds the factors by which BinScorer lowers the score of a colour. A factor of 1 leaves the
 * colour its full score, and smaller ones push it back. Whites are measured against a choice of
 * curves, so the same colour may be a white by one and a tint by another.
 */
#include "palette/bin_scorer.h"

#include <gtest/gtest.h>

#include "color/mapper.h"
#include "color/temperature.h"

using namespace hue_palette;
using namespace hue_recovered;

TEST(BinScorer, WhitesAndTheirTintsCountLittle) {
  const Rgb warmWhite = Warp2021XyToRgb(ColorTemperature::BblXyFromTemperature(3000), 1);
  const Rgb white = Warp2021XyToRgb(kGamut2021.white, 1);
  const struct {
    const char* what;
    Rgb color;
    WhiteLocus locus;
    double lowest, highest;
  } cases[] = {
      {"a white", warmWhite, WhiteLocus::kTable, 0.1, 0.15},
      {"the same by the other curve", warmWhite, WhiteLocus::kCubic, 0.1, 0.15},
      {"daylight, 0.0054 off the curve", white, WhiteLocus::kCubic, 0.245, 0.26},
      {"lamps of 6500 K are built like that", white, WhiteLocus::kAnsiTable, 0.1, 0.14},
      {"a colour", {0, 0, 1}, WhiteLocus::kTable, 1, 1},
  };
  for (const auto& c : cases) {
    const double penalty = BinScorer({.locus = c.locus}).WhitePenalty(c.color);
    // The lower bound may be the exact result, so it gets room for rounding.
    EXPECT_GE(penalty, c.lowest - 1e-9) << c.what;
    EXPECT_LE(penalty, c.highest) << c.what;
  }
}

TEST(BinScorer, VividBrightAndFrequentColorsCountFully) {
  const BinScorer scorer({});
  EXPECT_DOUBLE_EQ(scorer.SaturationTerm(1) * scorer.ValueTerm(1) * scorer.OccurrenceScore(1), 1);
  // A colour without saturation keeps a small factor, so the product does not become zero through
  // this term.
  EXPECT_DOUBLE_EQ(scorer.SaturationTerm(0), 0.001);
  EXPECT_NEAR(scorer.OccurrenceScore(0.5), 0.8123, 1e-4);
}

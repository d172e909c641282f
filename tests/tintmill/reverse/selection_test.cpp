/*
 * Checks how the colour bins of a picture become a palette: a selection is measured and scored,
 * picked hue by hue or laid out in a fixed pattern of five, and put in order. The bins are made by
 * hand, with hues given in degrees and stored as fractions of the circle. Where a SourceSummary is
 * needed it is built from the bins first, and the functions under test then read it. Several tests
 * share kColorful, whose scores decide which shade of a hue wins.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "reverse/palette_order.h"
#include "reverse/path_selection.h"
#include "reverse/selection_score.h"
#include "reverse/strong_bins.h"
#include "reverse/structured_palette.h"
#include "test_bins.h"

using namespace hue_reverse;

namespace {

std::vector<int> HuesOf(const Bins& bins) {
  std::vector<int> hues;
  // Rounded, since 5 / 360 * 360 need not come back as exactly 5, and a plain cast could then give
  // 4.
  for (const Bin& bin : bins) hues.push_back(static_cast<int>(std::lround(bin.h * 360)));
  return hues;
}

// Reds, greens and blues in two shades each, and a faint grey.
const Bins kColorful = {MakeBin(5, 0.9, 0.9, 0.7),    MakeBin(25, 0.8, 0.9, 0.4),
                        MakeBin(100, 0.7, 0.8, 0.5),  MakeBin(120, 0.8, 0.7, 0.3),
                        MakeBin(215, 0.8, 0.9, 0.6),  MakeBin(235, 0.9, 0.8, 0.35),
                        MakeBin(300, 0.02, 0.5, 0.01)};

}  // namespace

TEST(PaletteOrder, MayBeginWarmWhereMostIsWarm) {
  const Palette colors = {{{0.1, 0.2, 1}, 0.9},
                          {{0.6, 0.1, 0.9}, 0.1},
                          {{1, 0, 0.4}, 0.1},
                          {{1, 0, 0}, 0.1},
                          {{1, 0.4, 0}, 0.1}};
  // The list already runs from blue over violet and red to orange, so the plain call keeps 0 to 4.
  // The flag leaves the neighbours as they are and turns the path round.
  const PaletteOrder usual = OrderPalette(colors);
  EXPECT_EQ(usual.finalPath, (std::vector<int>{0, 1, 2, 3, 4}));
  EXPECT_EQ(OrderPalette(colors, true).finalPath, (std::vector<int>{4, 3, 2, 1, 0}));
}

TEST(SelectionSupport, HueSpanGoesRoundOverRed) {
  // 18 and 342 degrees are 0.05 and 0.95 of the circle: 0.1 apart across red, not 0.9.
  EXPECT_NEAR(SourceHueSpan({MakeBin(18, 1, 1), MakeBin(342, 1, 1)}, 0), 0.1, 1e-12);
  EXPECT_NEAR(SourceHueSpan({MakeBin(108, 1, 1), MakeBin(144, 1, 1)}, 0), 0.1, 1e-12);
  EXPECT_EQ(SourceHueSpan({MakeBin(18, 1, 1)}, 0), 0);
}

TEST(SelectionSupport, TellsWhatASelectionLeavesOut) {
  const SourceSummary sources(kColorful);
  const SelectionSupport all = ComputeSelectionSupport(kColorful, sources);
  EXPECT_NEAR(all.CoveredShare(), 1, 1e-9);
  // One region for the reds, one for the greens and two for the blues make four, so the faint grey
  // adds none.
  EXPECT_EQ(all.significant_regions, 4) << "the blues lie in two";

  const SelectionSupport redOnly = ComputeSelectionSupport({kColorful[0]}, sources);
  // Covered and missing split one total: nothing may be lost or counted twice.
  EXPECT_NEAR(redOnly.covered + redOnly.missing, redOnly.significant_total, 1e-9);
  EXPECT_GT(redOnly.MissingShare(), 0.7);
  EXPECT_EQ(redOnly.endpoint_validity, 0) << "one colour has no ends";
}

TEST(SelectionScore, PrefersVarietyToRepetition) {
  const SourceSummary sources(kColorful);
  const auto total = [&](const Bins& selection) {
    return ScoreSelection(selection, sources, {}, 3, 0).total;
  };
  // By score alone the repeated red would win, with 3 * 0.7 = 2.1 against 0.7 + 0.5 + 0.6 = 1.8,
  // so the total has to reward variety as well.
  EXPECT_GT(total({kColorful[0], kColorful[2], kColorful[4]}),
            total({kColorful[0], kColorful[0], kColorful[0]}));
  // Minus infinity loses to any finite total, so an empty selection cannot win a comparison.
  EXPECT_EQ(total({}), -std::numeric_limits<double>::infinity());
}

TEST(PathSelection, TakesTheStrongestShadeOfEachHue) {
  const SourceSummary sources(kColorful);
  Bins palette = SelectPathPalette(sources, {}, 3);
  std::sort(palette.begin(), palette.end(), [](const Bin& a, const Bin& b) { return a.h < b.h; });
  EXPECT_EQ(HuesOf(palette), (std::vector<int>{5, 100, 215}));
  EXPECT_EQ(SelectPathPalette(sources, {}, 16).size(), 7u) << "no more than there are";
  EXPECT_TRUE(SelectPathPalette(SourceSummary({}), {}, 5).empty());
}

TEST(PathSelection, AddsOnlyWhatAPictureOfOneHueHas) {
  // Three colours are asked for in both cases. A third red that differs by 0.04 in value is left
  // out, and one that is darker by 0.3 is taken.
  const Bin red = MakeBin(0, 0.8, 0.6, 0.5), twin = MakeBin(2, 0.8, 0.62, 0.45);
  const struct {
    const char* what;
    Bins sources;
    size_t count;
  } cases[] = {
      {"two of a kind are enough", {red, twin, MakeBin(4, 0.8, 0.64, 0.4)}, 2},
      {"a dark shade is another kind", {red, twin, MakeBin(4, 0.8, 0.3, 0.4)}, 3},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(SelectPathPalette(SourceSummary(c.sources), {}, 3).size(), c.count) << c.what;
  }
}

TEST(CandidatePool, HoldsTheExtremesOfAPictureOfOneHue) {
  // Twenty equal reds of score 0.3 could fill a pool of 14 by themselves. The brightest (index 20)
  // and the darkest (index 21) score 0.15, so they get in by their value and not by their
  // strength.
  Bins reds(20, MakeBin(5, 0.8, 0.6));
  reds.push_back(MakeBin(5, 0.8, 0.95, 0.15));
  reds.push_back(MakeBin(5, 0.8, 0.35, 0.15));
  const auto holds = [](const Bins& bins, int index) {
    const std::vector<int> pool = BuildCandidatePool(SourceSummary(bins), 14);
    return std::find(pool.begin(), pool.end(), index) != pool.end();
  };
  EXPECT_TRUE(holds(reds, 20));
  EXPECT_TRUE(holds(reds, 21));

  Bins colorful = reds;
  // Half of the strong bins move to 180 degrees, so the picture no longer has one hue.
  for (int i = 0; i < 10; ++i) colorful[i].h = 0.5;
  EXPECT_FALSE(holds(colorful, 20)) << "there it takes the strongest";
}

TEST(StructuredSelection, IsAnEndAStepABridgeAStepAndAnEnd) {
  const SourceSummary sources(kColorful);
  // 215 and 25 are the ends, 235 and 5 the steps beside them, and 100 is the bridge. The pattern
  // needs five places, so a palette of four comes back empty.
  EXPECT_EQ(HuesOf(SelectStructuredPalette(sources, {}, 5)),
            (std::vector<int>{215, 235, 100, 5, 25}));
  EXPECT_TRUE(SelectStructuredPalette(sources, {}, 4).empty());

  const Bins reds = {MakeBin(0, 1, 1), MakeBin(5, 1, 1), MakeBin(10, 1, 1), MakeBin(15, 1, 1),
                     MakeBin(20, 1, 1)};
  EXPECT_TRUE(SelectStructuredPalette(SourceSummary(reds), {}, 5).empty()) << "no distant ends";
}

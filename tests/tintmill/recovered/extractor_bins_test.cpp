/*
 * Checks how the pixels of a photo are gathered into bins of similar colour, and what happens to
 * these bins afterwards. The first tests send small painted photos through BuildExtractorBins. The
 * others fill the counts of a grid by hand and pass it to the merging of small bins or to the
 * judging of hue slots, so they depend on no pixels.
 */
#include "recovered/extractor_bins.h"

#include <gtest/gtest.h>

#include "recovered/hue_slot_structure.h"
#include "recovered/small_bin_merge.h"
#include "test_photo.h"

using namespace hue_recovered;

namespace {

// The optional stages start switched off, and each test turns on only the one it is about.
BinSettings Relaxed(const HistogramGrid& grid = {18, 5, 5, false}) {
  BinSettings settings;
  settings.strict = false;
  settings.singleGate = false;
  settings.rawHueAverage = false;
  settings.grid = grid;
  return settings;
}

BinsResult BinsOf(const TestPhoto& photo, const BinSettings& settings,
                  const ExtractorParams& params = {}) {
  return BuildExtractorBins(photo.View(), params, settings, params.satGate, true);
}

}  // namespace

TEST(ExtractorBins, ColorsThatGoOnWeighMore) {
  BinSettings settings = Relaxed();
  settings.continuity = true;
  ExtractorParams params;
  params.contWeightScale = 1;
  // Each pixel counts its neighbours to the left, above and, at 0.7, above on both sides.
  const int width = 6, height = 4;
  const BinsResult bins = BinsOf(TestPhoto(width, height, {200, 40, 30}), settings, params);
  ASSERT_EQ(bins.rawBins.size(), 1u);
  // The first row counts 5 left neighbours. In each of the 3 rows below, the first pixel has 1 +
  // 0.7, the last 1 + 1 + 0.7 and the 4 between them 3.4 each, 18 in all. The total is 5 + 3 * 18
  // = 59.
  EXPECT_NEAR(bins.rawBins[0].continuitySupport,
              (width - 1) + (height - 1) * (1.7 + 2.7 + (width - 2) * 3.4), 1e-9);
  // Only the pixel at the top left has no neighbour that counts.
  EXPECT_EQ(bins.diagnostics.continuityBoostedPixels, width * height - 1);
  EXPECT_EQ(bins.diagnostics.continuityBinsTouched, 1);
}

TEST(ExtractorBins, ARegionIsWhateverOneCanWalkThroughInSmallSteps) {
  BinSettings settings = Relaxed();
  settings.regionGrowing = true;
  TestPhoto gradient(200, 5);
  // Green rises by 1 a column, so neighbours are almost equal although the two ends differ by 199.
  for (int x = 0; x < 200; ++x) gradient.Fill(x, 0, x + 1, 5, {255, uint8_t(x), 0});
  EXPECT_EQ(BinsOf(gradient, settings).rawBins.size(), 1u);
  gradient.Fill(100, 0, 101, 5, {0, 0, 255});
  EXPECT_EQ(BinsOf(gradient, settings).rawBins.size(), 3u) << "cut in two by a blue line";
}

TEST(ExtractorBins, RedsOnBothSidesOfTheCircleAreRed) {
  // Hues 0.99 and 0.01; their plain mean would be cyan.
  const auto photo = TestPhoto::OfBands({{10, {250, 0, 15}}, {10, {250, 15, 0}}});
  // A grid of a single cell forces both reds into the same bin, so their hues have to be averaged.
  const BinsResult bins = BinsOf(photo, Relaxed({1, 1, 1, false}));
  ASSERT_EQ(bins.rawBins.size(), 1u);
  // The smaller of the two distances is taken because a hue just below 1 is as red as one just
  // above 0.
  EXPECT_LT(std::min(bins.rawBins[0].h, 1 - bins.rawBins[0].h), 1e-3);
}

TEST(SmallBins, AFewStrayPixelsJoinTheirNeighbours) {
  const BinSettings settings = Relaxed({1, 4, 4, false});
  // Takes cells as saturation, value and count, all in one hue slot, and returns how many cells
  // still hold pixels after the merge.
  const auto merge = [&](std::vector<std::array<int32_t, 3>> cells) {
    Bins bins(settings.grid.CellCount());
    for (const auto& [saturation, value, count] : cells) {
      bins[settings.grid.Cell(0, saturation, value)].count = count;
    }
    MergeSmallBins(bins, settings, true);
    return std::count_if(bins.begin(), bins.end(), [](const Bin& bin) { return bin.count > 0; });
  };
  EXPECT_EQ(merge({{0, 0, 2}, {1, 0, 1}, {0, 1, 1}}), 1) << "four pixels in a corner";
  EXPECT_EQ(merge({{0, 0, 2}, {1, 0, 2}, {0, 1, 1}}), 3) << "five are too many";
  EXPECT_EQ(merge({{0, 0, 1}, {2, 0, 1}}), 2) << "not neighbours";
  EXPECT_EQ(merge({{0, 3, 9}, {3, 3, 1}}), 1) << "a single bright pixel joins the paler ones";
  EXPECT_EQ(merge({{0, 3, 1}, {3, 3, 9}}), 2) << "but not the purer ones";
}

TEST(HueSlots, AreJudgedByTheirLargestPatch) {
  const BinSettings settings = Relaxed({1, 5, 5, false});
  // The large patch is in the corner cell and the small one lies on the diagonal, so at place 2 a
  // gap separates them and at place 1 they meet only at a corner.
  const auto judge = [&](int32_t large, int32_t small, int32_t place) {
    Bins bins(settings.grid.CellCount());
    bins[settings.grid.Cell(0, 0, 0)].count = large;
    bins[settings.grid.Cell(0, place, place)].count = small;
    return FindComponentStructure(bins, settings)[0].regime;
  };
  // The cases bracket the limits without fixing them: a share of 95 in 100 is coherent, 90 is
  // mixed and 70 is fragmented.
  EXPECT_EQ(judge(95, 5, 2), ComponentRegime::kCoherent);
  EXPECT_EQ(judge(90, 10, 2), ComponentRegime::kMixed);
  EXPECT_EQ(judge(70, 30, 2), ComponentRegime::kFragmented);
  EXPECT_EQ(judge(70, 30, 1), ComponentRegime::kFragmented) << "corners do not touch";
  // A slot without pixels counts as coherent.
  EXPECT_EQ(judge(0, 0, 2), ComponentRegime::kCoherent);
}

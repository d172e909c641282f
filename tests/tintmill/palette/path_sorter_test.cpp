/*
 * Checks the order that SortPath gives to small palettes, and the distances and white crossings
 * that shape it. Results are lists of indexes into the input, read from the leading end to the
 * other. Finding neighbours and choosing the leading end are separate matters, so several cases
 * keep the colours and change just a weight.
 */
#include "palette/path_sorter.h"

#include <gtest/gtest.h>

#include <cmath>

using hue_palette::PathOptions;
using hue_palette::SortPath;
using hue_palette::WhiteCrossingFactor;
using hue_recovered::WeightedRgb;
using hue_recovered::Xy;

namespace {

constexpr WeightedRgb kRed{{1, 0, 0}, 0.2}, kOrange{{1, 0.5, 0}, 0.2}, kYellow{{1, 1, 0}, 0.2},
    kGreen{{0, 1, 0}, 0.2};

WeightedRgb Weighing(WeightedRgb color, double weight) {
  color.weight = weight;
  return color;
}

}  // namespace

TEST(PathSorter, PutsNeighboursSideBySideAndTheHeavierEndFirst) {
  const struct {
    const char* what;
    std::vector<WeightedRgb> colors;
    std::vector<int> order;
  } cases[] = {
      {"nothing", {}, {}},
      {"one colour", {kRed}, {0}},
      {"two keep their order", {kRed, kGreen}, {0, 1}},
      {"the heavier of two leads", {kRed, Weighing(kGreen, 0.3)}, {1, 0}},
      {"a rainbow is put together", {kYellow, kRed, kGreen, Weighing(kOrange, 0.3)}, {1, 3, 0, 2}},
      {"and begins where it is heavy",
       {kYellow, kRed, Weighing(kGreen, 0.9), kOrange},
       {2, 0, 3, 1}},
  };
  // The weights do not disturb who stands next to whom, they turn the line round: green at 0.9
  // makes the rainbow start at green, though its neighbours stay the same.
  for (const auto& c : cases) EXPECT_EQ(SortPath(c.colors, {}).order, c.order) << c.what;
}

TEST(PathSorter, OrdersManyColorsByHue) {
  // Ten colours are ordered by hue, and weight decides within a hue: the red of 0.6 precedes that
  // of 0.1, and equal greens keep their input order. The greens weigh 1.6 together against 0.7 and
  // still do not lead.
  std::vector<WeightedRgb> colors(8, kGreen);
  colors.push_back(Weighing(kRed, 0.1));
  colors.push_back(Weighing(kRed, 0.6));
  const auto path = SortPath(colors, {});
  EXPECT_EQ(path.order, (std::vector<int>{9, 8, 0, 1, 2, 3, 4, 5, 6, 7}));
}

TEST(PathSorter, FullIntensityMakesShadesAlike) {
  // The second red is the first at 0.3 of its intensity, so raising both to full leaves no
  // distance.
  const std::vector<WeightedRgb> shades = {{{1, 0, 0}, 1}, {{0.3, 0, 0}, 1}};
  EXPECT_GT(SortPath(shades, {}).distance[0][1], 0.05);
  EXPECT_NEAR(SortPath(shades, {.fullIntensity = true}).distance[0][1], 0, 1e-9);
}

TEST(PathSorter, ComparesAndTurnsAsItIsTold) {
  using hue_palette::ColorDistance;
  const std::vector<WeightedRgb> colors = {kRed, kGreen};
  const struct {
    ColorDistance by;
    double distance;  // From tables of these colours, without their lightness.
  } cases[] = {{ColorDistance::kLab, 170.58},
               {ColorDistance::kUv, std::hypot(0.4507 - 0.125, 0.5229 - 0.5625)},
               {ColorDistance::kXy, std::hypot(0.64 - 0.3, 0.33 - 0.6)}};
  for (const auto& c : cases) {
    const auto path = SortPath(colors, {.distance = c.by, .lightnessWeight = 0});
    EXPECT_NEAR(path.distance[0][1], c.distance, c.distance * 0.001) << int(c.by);
  }
  // Two colours exceed a limit of one, so no search takes place and its cost matrix stays empty.
  EXPECT_TRUE(SortPath(colors, {.mostSearched = 1}).cost.empty());
  // This step goes right through the whites, but factors of 1 switch the lengthening off.
  EXPECT_EQ(WhiteCrossingFactor({0.6, 0.39}, {0.2, 0.36}, {1, 1}), 1);

  // Orange looks more like red, but stands in the middle; yellow weighs down the other end.
  const std::vector<WeightedRgb> rainbow = {Weighing(kRed, 0.1), kOrange, Weighing(kYellow, 0.2)};
  EXPECT_EQ(SortPath(rainbow, {.turnsByLikeness = false}).order, (std::vector<int>{2, 1, 0}));
}

TEST(WhiteCrossingFactor, MakesStepsThroughTheWhitesLonger) {
  const Xy red{0.69, 0.31}, blue{0.15, 0.06}, white{0.4, 0.39}, pinkish{0.42, 0.345};
  // Crossing the border of the whites multiplies by 1.2 and that of the near whites by 1.1.
  // Entering the whites passes both borders, 1.32; going through passes each twice, 1.7424. A step
  // within one zone costs nothing extra, and one without length must give 1 even on a border.
  const struct {
    const char* what;
    Xy from, to;
    double factor;
  } cases[] = {
      {"keeps clear", red, blue, 1},
      {"stays among the whites", white, {0.41, 0.39}, 1},
      {"into the whites", red, white, 1.2 * 1.1},
      {"into the near whites", blue, pinkish, 1.1},
      {"right through", {0.6, 0.39}, {0.2, 0.36}, 1.2 * 1.2 * 1.1 * 1.1},
      {"no step at all, on the very border", {0.345, 0.324}, {0.345, 0.324}, 1},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(WhiteCrossingFactor(c.from, c.to), c.factor, 1e-12) << c.what;
    // The factor must be the same both ways, or a path and its reverse would differ in cost.
    EXPECT_NEAR(WhiteCrossingFactor(c.to, c.from), c.factor, 1e-12) << c.what << ", backwards";
  }
}

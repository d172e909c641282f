/*
 * Checks how connected strokes and patches of counted pixels are measured, and which of them is
 * taken to own the picture. Analyse turns rows of text into a pixel map, so each test can draw its
 * case, and returns the finished record.
 */
#include "recovered/path_ownership.h"

#include <gtest/gtest.h>

using namespace hue_recovered;

namespace {

// Pixels are digits, which stand for hues in tenths; anything else was not counted.
PathOwnership Analyse(const std::vector<std::string>& rows, const BinSettings& settings = {}) {
  // The width comes from the first row, so all rows must be at least that long.
  PixelMap map(static_cast<int32_t>(rows[0].size()), static_cast<int32_t>(rows.size()));
  for (int32_t y = 0; y < map.height; ++y) {
    for (int32_t x = 0; x < map.width; ++x) {
      const char pixel = rows[y][x];
      map.accepted[map.Index(x, y)] = pixel >= '0' && pixel <= '9';
      // Other characters get a meaningless hue, a dot for example -0.2, which must not matter
      // because the pixel is not accepted.
      map.colors[map.Index(x, y)] = {(pixel - '0') / 10.0, 1, 1};
    }
  }
  PathOwnership record;
  AnalysePathOwnership(map, settings, record);
  return record;
}

}  // namespace

TEST(PathOwnership, AStrokeOwnsThePictureAndNotTheBlotBesideIt) {
  const PathOwnership paths = Analyse({
      "0.....000",
      ".0....000",
      "..0...000",
      "...0..000",
  });
  EXPECT_EQ(paths.componentCount, 2);
  // The blot has 3 * 4 = 12 pixels and the stroke only 4, yet the stroke is the owner. Its pixels
  // touch only at corners, so diagonal steps connect.
  EXPECT_EQ(paths.dominantComponentPixels, 12);
  EXPECT_EQ(paths.ownedComponentPixels, 4);
  EXPECT_EQ(paths.ownedComponentEndpointCount, 2);
  EXPECT_EQ(paths.ownedComponentJunctionCount, 0);
  EXPECT_DOUBLE_EQ(paths.ownedComponentExtent, 0.25);
  EXPECT_EQ(paths.ownedComponentSatellitePixels, 12);
  EXPECT_FALSE(paths.ownedComponentMatchesDominant);
}

TEST(PathOwnership, GapsOfOnePixelCanBeJumped) {
  const PathOwnership dashed = Analyse({"0.0.0.0", "......."});
  EXPECT_EQ(dashed.componentCount, 4);
  EXPECT_EQ(dashed.isolatedPixelCount, 4);
  EXPECT_EQ(dashed.jumpComponentCount, 1);
  EXPECT_EQ(dashed.jumpOwnedComponentPixels, 4);
  EXPECT_EQ(Analyse({"0..0", "...."}).jumpComponentCount, 2) << "two pixels are too far";
}

TEST(PathOwnership, SharpStepsAreSeamsAndCutPathsWhenColorsCount) {
  const std::vector<std::string> flag = {"0005"};
  const PathOwnership blind = Analyse(flag);
  EXPECT_EQ(blind.componentCount, 1);
  EXPECT_EQ(blind.ownedComponentSeamEdges, 1);
  // Four pixels in a row have three edges, and only the step from hue 0.0 to 0.5 is a seam.
  EXPECT_DOUBLE_EQ(blind.ownedComponentSeamRatio, 1 / 3.0);
  BinSettings settings;
  settings.colorAwarePaths = true;
  EXPECT_EQ(Analyse(flag, settings).componentCount, 2);
}

TEST(PathOwnership, OfNothingIsNothing) {
  EXPECT_EQ(Analyse({"..", ".."}).componentCount, 0);
  EXPECT_EQ(Analyse({"..", ".."}).ownedComponentPixels, 0);
}

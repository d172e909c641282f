/*
 * Tests how pixels are gathered into bins: which pixels count, how a cell with a dim and a bright
 * part is treated, and which pixel stands for a group. Cluster wraps a painted picture in an image
 * view and passes it to ClusterImageToBins with the settings under test. The test of StrongPixels
 * skips the picture and adds its pixels by hand.
 */
#include "reverse/clustering.h"

#include <gtest/gtest.h>

#include <cmath>

#include "reverse/strong_pixels.h"
#include "test_picture.h"

using namespace hue_reverse;

namespace {

ClusterResult Cluster(const Picture& picture, const WrapperSettings& settings,
                      bool withDetails = false) {
  const hue_palette::ImageView image = {picture.rgb.data(), picture.width, picture.height,
                                        picture.width * 3, hue_palette::PixelFormat::kRgb};
  return ClusterImageToBins(image, {}, 0.3, settings, withDetails);
}

// Two shades of red that fall into one cell.
const std::vector<Band> kDimAndBrightRed = {{90, {195, 30, 30}}, {10, {255, 39, 39}}};

}  // namespace

TEST(Clustering, SplitsOffTheBrightPartOfACell) {
  const ClusterResult split = Cluster(Bands(kDimAndBrightRed), {});
  ASSERT_EQ(split.bins.size(), 2u);
  // One cell was filled but two bins came out of it, and both keep the raw index of that cell.
  EXPECT_EQ(split.nonEmptyBins, 1);
  EXPECT_NEAR(split.bins[1].v, 1, 1e-9);
  EXPECT_LT(split.bins[0].v, 0.95);
  EXPECT_LT(split.bins[1].count, split.bins[0].count / 2);
  EXPECT_EQ(split.bins[1].rawIndex, split.bins[0].rawIndex);
}

TEST(Clustering, TakesPlainMeansOnTheStrictRoad) {
  WrapperSettings strict;
  strict.strictSo = true;
  const ClusterResult plain = Cluster(Bands(kDimAndBrightRed), strict);
  ASSERT_EQ(plain.bins.size(), 1u);
  // Weighted by width, this is 201/255, about 0.79, so the bright tenth is mixed in and not split
  // off.
  EXPECT_NEAR(plain.bins[0].v, (0.9 * 195 + 0.1 * 255) / 255, 1e-9);

  const Bin described = Cluster(Bands(kDimAndBrightRed), strict, true).bins[0];
  EXPECT_EQ(described.v, plain.bins[0].v) << "looking closer changes nothing";
  EXPECT_NEAR(described.peakV, 1, 1e-9);
}

TEST(StrongPixels, AreRepresentedByOneOfTheManyNotByTheStrongest) {
  StrongPixels pixels;
  pixels.Add({0.1, 0.9, 1.0}, 1);
  for (int i = 0; i < 8; ++i) pixels.Add({0.1, 0.7, 0.8}, 0.9);
  Bin bin;
  // Describe gets the number of pixels from the bin, so it has to match the nine that were added.
  bin.count = 9;
  pixels.Describe(bin);
  EXPECT_EQ(bin.peakV, 1.0);
  // Exactly the value of the eight pixels. A mean over all nine would be about 0.82.
  EXPECT_EQ(bin.exemplarV, 0.8);
}

TEST(Clustering, LeavesOutDarkOrPalePixels) {
  const Picture picture = Bands({{10, {0, 60, 0}}, {20, {240, 235, 238}}, {30, {250, 0, 0}}});
  WrapperSettings settings;
  // The green has a value of 60/255, about 0.24, and is left out. The other two bands have 50
  // columns of 100 rows.
  EXPECT_EQ(Cluster(picture, settings).acceptedPixels, 5000u);
  settings.saturationGate = true;
  // The gate changes the measure and does not add a second one: the pale band with its saturation
  // of about 0.02 goes, but the dark, saturated green comes back, which makes 10 + 30 columns.
  EXPECT_EQ(Cluster(picture, settings).acceptedPixels, 4000u);
}

/*
 * Checks where samples are taken, how they become one colour and where the regions lie. Each
 * region's colour is a trimean, which weighs the quartiles once and the median twice, and input
 * that cannot be sampled makes the analysis throw.
 */
#include "video/region_sampling.h"

#include <gtest/gtest.h>

#include "test_frame.h"

using namespace hue_recovered::video;

TEST(SampleCoordinates, FormAnEvenGridColumnByColumn) {
  // 100 * 50 / 8 is 625, the square of 25, so the points stand 25 apart in four columns of two.
  const std::vector<SampleCoordinate> grid = {{0, 0},  {0, 25},  {25, 0}, {25, 25},
                                              {50, 0}, {50, 25}, {75, 0}, {75, 25}};
  EXPECT_EQ(GenerateLinearSampleCoordinates(100, 50, 8), grid);
  EXPECT_EQ(GenerateLinearSampleCoordinates(100, 50, 1), std::vector<SampleCoordinate>(1));
  EXPECT_TRUE(GenerateLinearSampleCoordinates(100, 0, 8).empty());
}

TEST(Trimean, IsHardlyMovedByAFewBrightPixels) {
  std::vector<uint8_t> pixels;
  for (int i = 0; i < 100; ++i) {
    const uint8_t level = i < 20 ? 255 : 51;
    pixels.insert(pixels.end(), {level, 102, static_cast<uint8_t>(i % 2 * 255), 7});
  }
  const TukeyTrimeanRgb color = ComputeTukeyTrimean32Bgra(pixels.data(), 100);
  // The quartiles and the median are all 51, which gives 51 / 255 = 0.2; a mean would be 91.8.
  EXPECT_DOUBLE_EQ(color.blue, 0.2);
  EXPECT_DOUBLE_EQ(color.green, 0.4);
  // (0 + 2 * 255 + 255) / 4 is 191.25, or 0.75 of 255.
  EXPECT_DOUBLE_EQ(color.red, 0.75) << "of two halves the upper median counts";
  EXPECT_EQ(color.sampleCount, 100u);
}

TEST(Regions, LieOverThePictureAndNotOverItsBars) {
  TestFrame frame(640, 360, {255, 255, 255});
  frame.Fill(0, 36, 320, 324, {255, 0, 0}).Fill(320, 36, 640, 324, {0, 0, 255});
  const auto regions =
      AnalyzeOfficialVideo32Bgra(frame.Pixels(), 640, 360, frame.Stride(), {0, 0.1f, 1, 0.9f});
  EXPECT_EQ(regions[0].color.blue, 1);
  EXPECT_EQ(regions[2].color.red, 1);
  // The region begins at 0.8 of the picture's height: 0.1 + 0.8 * 0.8 = 0.74.
  EXPECT_FLOAT_EQ(regions[4].roi.top, 0.74f);
  // Only the white bars contain green.
  for (const VideoRoiResult& region : regions) EXPECT_EQ(region.color.green, 0);
}

TEST(Regions, RefuseWhatCannotBeRead) {
  const TestFrame frame(64, 36);
  const auto analyse = [&](uint32_t width, uint64_t stride, const NormalizedRoi& content) {
    return AnalyzeOfficialGame32Bgra(frame.Pixels(), width, 36, stride, content);
  };
  EXPECT_ANY_THROW(analyse(64, 255, {0, 0, 1, 1})) << "rows too short";
  EXPECT_ANY_THROW(analyse(64, 256, {0.5f, 0, 0.5f, 1})) << "no picture";
  EXPECT_ANY_THROW(analyse(3, 256, {0, 0, 1, 1})) << "a region without pixels";
}

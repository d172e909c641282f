/*
 * Checks how dark scenes are steadied and stripped of their tint. The single functions are tried
 * first with a configuration for a screen, then DarkSceneState, which counts the dark frames of
 * each region itself. A level is the strongest channel in whole steps of 255.
 */
#include "video/dark_scene.h"

#include <gtest/gtest.h>

using namespace hue_recovered::video;

namespace {

DarkSmoothingConfig ScreenConfig() {
  const DarkTables& tables = StandardDarkTables();
  // The configuration borrows both tables by pointer, and the one size has to hold for the two of
  // them.
  return {.gainCap = 4,
          .baseLevel = 20,
          .floorLevel = 3,
          .framesBeforeSmoothing = 25,
          .darkLightnessAlphas = tables.lightnessAlphas.data(),
          .darkChromaAlphas = tables.chromaAlphas.data(),
          .tableSize = tables.lightnessAlphas.size()};
}

}  // namespace

TEST(DarkSmoothing, BeginsWithTheTwentyFifthDarkFrameAndEndsWithTheFirstBrightOne) {
  const DarkSmoothingConfig config = ScreenConfig();
  // The count belongs to the caller, and each call carries it on or sets it back.
  uint32_t frames = 0;
  for (int i = 1; i < 25; ++i) {
    EXPECT_FALSE(RunDarkSmoothing(config, &frames, 0.07, 0, 0).active) << "frame " << i;
  }
  const DarkSmoothingResult smoothed = RunDarkSmoothing(config, &frames, 0.07, 0, 0);
  EXPECT_TRUE(smoothed.active);
  // 0.07 * 255 is 17.85, cut to level 17. Between the floor of 3 and the base of 20 that is (17 -
  // 3) / (20 - 3) = 14 / 17.
  EXPECT_FLOAT_EQ(smoothed.lightnessAlpha, 0.005f * (1 + 14 / 17.f));
  EXPECT_FALSE(RunDarkSmoothing(config, &frames, 0, 0.08, 0).active) << "20 of 255 is not dark";
  EXPECT_FALSE(RunDarkSmoothing(config, &frames, 0, 0, 0).active) << "and begins to count anew";
}

TEST(DarkDesaturation, TakesTheTintOutOfDarkColors) {
  const auto& scales = StandardDarkTables().desaturationScales;
  const struct {
    const char* what;
    double channel;
    DarkDesaturationBranch branch;
    float lightness, chroma;
  } cases[] = {
      {"bright enough", 0.08, DarkDesaturationBranch::kUnchanged, 5, 10},
      {"dark", 0.07, DarkDesaturationBranch::kScaled, 5, 10 * 14 / 17.f},
      {"almost black", 0.005, DarkDesaturationBranch::kNearBlack, 0.9f, 0},
  };
  for (const auto& c : cases) {
    // Set anew for each case, as the call changes them in place.
    float L = 5, a = 10, b = 10;
    EXPECT_EQ(ApplyDarkDesaturation(ScreenConfig(), scales.data(), scales.size(), c.channel,
                                    c.channel, c.channel, &L, &a, &b),
              c.branch)
        << c.what;
    EXPECT_FLOAT_EQ(L, c.lightness) << c.what;
    EXPECT_FLOAT_EQ(a, c.chroma) << c.what;
    EXPECT_FLOAT_EQ(b, c.chroma) << c.what;
  }
}

TEST(DarkSceneState, KeepsARegionSteadyOnceItStaysDark) {
  DarkSceneState scene;
  for (int i = 1; i < 25; ++i) EXPECT_FALSE(scene.Observe(3, 0, 0, 0).active);
  const DarkSceneCoefficients dark = scene.Observe(3, 0, 0.005, 0);
  EXPECT_TRUE(dark.active);
  EXPECT_EQ(dark.chromaScale, 0);
  // 0.005 is level 1, below the floor, so nothing is added to the lowest alpha of 0.005.
  EXPECT_EQ(dark.lightnessAlpha, 0.005);
  EXPECT_FALSE(scene.Observe(4, 0, 0, 0).active) << "every region counts for itself";
  EXPECT_EQ(scene.Observe(3, 0.02, 0, 0).chromaAlpha, 1);
  // An index outside the regions gets an inactive result instead of an error.
  EXPECT_FALSE(scene.Observe(14, 0, 0, 0).active) << "no such region";
}

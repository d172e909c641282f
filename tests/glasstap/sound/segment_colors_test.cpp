/*
 * Checks the conversions between sRGB, xy and Lab, and how SegmentColors moves from colour to
 * colour. SetPalette only names the colours to aim for once something is shown; it is Tick that
 * moves them, so the tests read Color before and after ticks.
 */
#include "segment_colors.h"

#include <gmock/gmock.h>

#include <cmath>

namespace desktop_capture {
namespace {

using testing::FloatNear;

constexpr uint8_t kRed[] = {255, 0, 0};

// The fixed seed makes the random choices repeat in each run.
SegmentColors Colors() { return SegmentColors(std::mt19937(1)); }

TEST(SegmentColors, GoThroughLabAndBack) {
  const struct {
    const char* what;
    Lab lab;
    Xy xy;
  } cases[] = {
      {"sRGB red", LabOfSrgb(kRed), {0.64f, 0.33f}},
      {"a point without a colour", LabOfXy({0.2f, 0.6f}), {0.2f, 0.6f}},
      {"a point that is none", LabOfXy({0.3f, 0}), {0.3127f, 0.329f}},
      {"darkness", {}, {0.3127f, 0.329f}},
  };
  // A y of 0 cannot be divided by, and darkness has no hue, so both must come back as the D65
  // white point, 0.3127 and 0.329.
  for (const auto& c : cases) {
    const Xy xy = XyOfLab(c.lab);
    EXPECT_THAT(xy.x, FloatNear(c.xy.x, 0.0005f)) << c.what;
    EXPECT_THAT(xy.y, FloatNear(c.xy.y, 0.0005f)) << c.what;
  }
  EXPECT_THAT(LabOfSrgb(kRed).L, FloatNear(53.24f, 0.02f));
}

TEST(SegmentColors, ShowTheFirstPaletteAtOnceAndGlideToTheNext) {
  SegmentColors colors = Colors();
  const float red[] = {0.64f, 0.33f}, blue[] = {0.15f, 0.06f};
  // A palette is a flat list of x and y pairs, so these two numbers are one colour.
  colors.SetPalette(red, {});
  EXPECT_THAT(colors.Color(0).x, FloatNear(0.64f, 0.001f));

  colors.SetPalette(blue, {});
  EXPECT_THAT(colors.Color(0).x, FloatNear(0.64f, 0.001f));
  colors.Tick(1 / 30.f, 0.5f, 1);
  const float halfway = colors.Color(0).x;
  // One short tick must leave x strictly between 0.64 and 0.15; thirty more must arrive.
  EXPECT_TRUE(0.2f < halfway && halfway < 0.6f) << halfway;
  for (int i = 0; i < 30; ++i) colors.Tick(1 / 30.f, 0.5f, 1);
  EXPECT_THAT(colors.Color(0).x, FloatNear(0.15f, 0.001f));

  colors.SetPalette({}, {});
  for (int i = 0; i < 60; ++i) colors.Tick(1 / 30.f, 0.5f, 1);
  EXPECT_THAT(colors.Color(0).x, FloatNear(0.15f, 0.001f)) << "no palette changes nothing";
}

TEST(SegmentColors, ChangeVisiblyEachSecond) {
  SegmentColors colors = Colors();
  const float palette[] = {0.64f, 0.33f, 0.3f, 0.6f, 0.15f, 0.06f};
  colors.SetPalette(palette, {});
  for (int second = 0; second < 20; ++second) {
    const float before = colors.Color(1).x;
    colors.Tick(1, 1, 30);
    // The x values of the palette are 0.64, 0.3 and 0.15. The closest two differ by 0.15, so a
    // move from one colour to another passes 0.1 and standing still does not.
    EXPECT_GT(std::abs(colors.Color(1).x - before), 0.1f) << "in second " << second;
  }
}

}  // namespace
}  // namespace desktop_capture

/*
 * Checks the conversions between RGB and chromaticity, there and back, for the Warp2021 functions
 * and for the mapper classes. Chromaticity alone carries no brightness, so the way back needs it
 * as a separate value, and the tests take the largest channel for it.
 */
#include "color/mapper.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "color/rgb.h"

namespace hue_recovered {
namespace {

constexpr double kNan = std::numeric_limits<double>::quiet_NaN();
constexpr double kInf = std::numeric_limits<double>::infinity();

TEST(Warp2021, PutsColorsWhereTheLightsShowThem) {
  // Channels are brought into 0..1 first, and those that are no numbers count as 0, so the last
  // two cases are plain red. Only exact black is treated as white; 1e-9 of red still has red's
  // chromaticity.
  const struct {
    const char* what;
    Rgb color;
    Xy xy;
  } cases[] = {
      {"white", {1, 1, 1}, {0.3127, 0.3290}},
      {"black looks like a white that is off", {0, 0, 0}, {0.3127, 0.3290}},
      {"almost black keeps its hue", {1e-9, 0, 0}, {0.6915, 0.3083}},
      {"red, a corner of the gamut", {1, 0, 0}, {0.6915, 0.3083}},
      {"yellow, on the rim between two corners", {1, 1, 0}, {0.4496, 0.4900}},
      {"channels beyond their range", {2, -1, 0}, {0.6915, 0.3083}},
      {"channels that are no numbers", {1, kNan, -kInf}, {0.6915, 0.3083}},
  };
  for (const auto& c : cases) {
    const Xy xy = Warp2021RgbToXy(c.color);
    EXPECT_NEAR(xy.x, c.xy.x, 0.0005) << c.what;
    EXPECT_NEAR(xy.y, c.xy.y, 0.0005) << c.what;
  }
}

// Most drags end at the rim of the wheel, where a light must not leap.
TEST(Warp2021, NeighboursOnTheRimStayNeighbours) {
  Xy before = Warp2021RgbToXy(HsvToRgb({0, 1, 1}));
  // Steps of a tenth of a degree. The last has hue 1, which is red again, so the seam of the
  // circle is tested too.
  for (int i = 1; i <= 3600; ++i) {
    const double hue = i / 3600.0;
    const Xy rim = Warp2021RgbToXy(HsvToRgb({hue, 1, 1}));
    // Just inside the rim, to catch a leap between colors on the edge of the gamut and those
    // within it.
    const Xy inside = Warp2021RgbToXy(HsvToRgb({hue, 0.9999, 1}));
    EXPECT_LT(std::hypot(rim.x - before.x, rim.y - before.y), 0.005) << "along the rim at " << hue;
    EXPECT_LT(std::hypot(rim.x - inside.x, rim.y - inside.y), 0.005) << "towards it at " << hue;
    before = rim;
  }
}

TEST(Warp2021, FindsItsWayBack) {
  double worst = 0;
  for (int r = 0; r <= 10; ++r) {
    for (int g = 0; g <= 10; ++g) {
      for (int b = 0; b <= 10; ++b) {
        const Rgb color{r / 10.0, g / 10.0, b / 10.0};
        // The largest channel restores the brightness that x and y have lost; for black it is 0.
        const Rgb back = Warp2021XyToRgb(Warp2021RgbToXy(color), LargestChannel(color));
        worst = std::max({worst, std::fabs(back.red - color.red),
                          std::fabs(back.green - color.green), std::fabs(back.blue - color.blue)});
      }
    }
  }
  // Checked once for the worst channel of all 1331 colors, as the way back is only approximate.
  EXPECT_LT(worst, 0.03);
}

TEST(Warp2021, AnswersForEveryPoint) {
  const struct {
    const char* what;
    Xy xy;
    // Whatever the point is, the largest channel of the answer equals the brightness, cut to 0..1:
    // 1.5 gives 1.
    double brightness, largest;
  } cases[] = {
      {"outside the gamut", {0.8, 0.2}, 0.5, 0.5},
      {"no chromaticity", {0, 0}, 1, 1},
      {"dark", {0.4, 0.4}, 0, 0},
      {"too bright", {0.4, 0.4}, 1.5, 1},
      {"no numbers", {kNan, kNan}, 1, 1},
      {"endless", {kInf, -kInf}, 1, 1},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(LargestChannel(Warp2021XyToRgb(c.xy, c.brightness)), c.largest, 1e-9) << c.what;
  }
}

TEST(WarpMapper, GoesThereAndBack) {
  const struct {
    const char* what;
    Rgb color;
    // Red lies elsewhere than in the Warp2021 table above, 0.7006 against 0.6915, so the two
    // mappings can't stand in for each other. The third value is the largest channel, 0.5 for half
    // a blue.
    Xyb xyb;
  } cases[] = {
      {"white", {1, 1, 1}, {0.31273, 0.32902, 1}},
      {"red, a corner of both rims", {1, 0, 0}, {0.700606, 0.299301, 1}},
      {"half a blue", {0, 0, 0.5}, {0.135503, 0.039879, 0.5}},
  };
  const WarpMapper mapper;
  for (const auto& c : cases) {
    Xyb xyb;
    ASSERT_TRUE(mapper.RgbToXyb(c.color, &xyb).ok()) << c.what;
    EXPECT_NEAR(xyb.x, c.xyb.x, 1e-5) << c.what;
    EXPECT_NEAR(xyb.y, c.xyb.y, 1e-5) << c.what;
    EXPECT_EQ(xyb.brightness, c.xyb.brightness) << c.what;
    // The older function has to give the same point as the mapper.
    const Xy palette = ConvertRgbToXybLegacy(c.color);
    EXPECT_NEAR(palette.x, c.xyb.x, 1e-5) << c.what;
    EXPECT_NEAR(palette.y, c.xyb.y, 1e-5) << c.what;
  }
  // Starts as white, so a black result proves that the mapper has written it.
  Rgb black{1, 1, 1};
  ASSERT_TRUE(mapper.XybToRgb({0.3, 0.0, 1}, &black).ok());
  EXPECT_EQ(LargestChannel(black), 0.0) << "without y there is no light";
}

// A missing output is an error with a message, not a crash. The wording differs between the two
// mappers, and both wordings are fixed here.
TEST(IColorSpaceMapper, SaysWhichOutputIsMissing) {
  const Warp2021Mapper mapper;
  EXPECT_STREQ(mapper.RgbToXyb({}, nullptr).message, "out xyb is null");
  EXPECT_STREQ(mapper.XybToRgb({}, nullptr).message, "out rgb is null");
  EXPECT_STREQ(mapper.RgbToXy({}, nullptr).message, "out xy is null");
  EXPECT_STREQ(WarpMapper().RgbToXyb({}, nullptr).message, "xyb output is null");
  EXPECT_STREQ(WarpMapper().XybToRgb({}, nullptr).message, "rgb output is null");
}

}  // namespace
}  // namespace hue_recovered

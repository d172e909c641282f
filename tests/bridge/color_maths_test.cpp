/*
 * Checks the colour conversions and palette helpers against fixed numbers and simple properties:
 * screen colours, xy points, white temperatures, Oklab blends, and the ways a palette is cut down
 * or stretched to a given size. The tests share a few saturated constants and one helper but no
 * changing state, so they can run in any order. Most floating point results carry a tolerance,
 * while final colours are mostly compared exactly.
 */
#include "color_maths.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "color/wheel_hue.h"
#include "oklab.h"
#include "palette_reduction.h"
#include "palette_resampling.h"
#include "smooth_gradient.h"

using testing::Each;
using testing::ElementsAre;

namespace {

// Compares by 8-bit rgba, because equality of QColor also looks at its colour spec and 16-bit
// channels.
std::vector<QRgb> rgbOf(const QList<QColor>& colors) {
  std::vector<QRgb> result;
  for (const QColor& color : colors) result.push_back(color.rgba());
  return result;
}

const QColor red(255, 0, 0);
const QColor yellow(255, 255, 0);
const QColor green(0, 255, 0);
const QColor blue(0, 0, 255);

}  // namespace

TEST(ColorMaths, ScreenColorsBecomeWhatLightsUnderstand) {
  // Black gives X = Y = Z = 0, which has no xy quotient, so a fixed point has to stand in.
  const struct {
    const char* what;
    RgbColor color;
    XyPoint xy;
  } cases[] = {
      {"black counts as daylight", {0, 0, 0}, {0.3127, 0.329}},
      {"white is the sum of the matrix", {1, 1, 1}, {0.322727, 0.329023}},
      {"pure red is the gamut's corner", {1, 0, 0}, {0.700606, 0.299301}},
  };
  for (const auto& c : cases) {
    const XyPoint xy = rgbToXy(c.color);
    EXPECT_NEAR(xy.x, c.xy.x, 1e-6) << c.what;
    EXPECT_NEAR(xy.y, c.xy.y, 1e-6) << c.what;
  }
}

TEST(ColorMaths, LightColorsBecomeVisibleOnes) {
  EXPECT_EQ(xyToColor({0.3127, 0.329}), QColor(229, 238, 239));
  EXPECT_EQ(xyToColor({0.7, 0.3}), QColor(255, 5, 0));
  // Going from xy back to XYZ divides by y, so y = 0 needs an answer of its own, black.
  EXPECT_EQ(xyToColor({0.3, 0}), QColor(0, 0, 0)) << "no such colour";
}

TEST(ColorMaths, DaylightHasAColor) {
  const struct {
    int kelvin;
    XyPoint xy;
  } cases[] = {{6500, {0.3128, 0.3292}}, {7000, {0.3054, 0.3216}}, {4000, {0.3823, 0.3838}}};
  for (const auto& c : cases) {
    EXPECT_NEAR(kelvinToXy(c.kelvin).x, c.xy.x, 2e-4) << c.kelvin;
    EXPECT_NEAR(kelvinToXy(c.kelvin).y, c.xy.y, 2e-4) << c.kelvin;
  }
  // Temperatures are held within 1000 to 25000, so values outside give exactly the result of the
  // nearer end.
  EXPECT_EQ(kelvinToXy(500), kelvinToXy(1000));
  EXPECT_EQ(kelvinToXy(30000), kelvinToXy(25000));
}

TEST(ColorMaths, AWarmWhiteIsRed) {
  // Between 3999 and 4000 y jumps from 0.377 to 0.384, seven times the tolerance, so the table
  // fixes on which side of 4000 the change lies.
  const struct {
    int kelvin;
    XyPoint xy;
  } cases[] = {{500, {0.653, 0.345}},  {1000, {0.653, 0.345}}, {1350, {0.605, 0.381}},
               {2000, {0.527, 0.413}}, {2700, {0.460, 0.411}}, {3999, {0.380, 0.377}},
               {4000, {0.382, 0.384}}};
  for (const auto& c : cases) {
    EXPECT_NEAR(whiteToXy(c.kelvin).x, c.xy.x, 1e-3) << c.kelvin;
    EXPECT_NEAR(whiteToXy(c.kelvin).y, c.xy.y, 1e-3) << c.kelvin;
  }
}

TEST(ColorMaths, HuesGoTheShortWay) {
  // Hues are fractions of a turn: 0.75 forward is 0.25 back, and exactly half a turn keeps its
  // sign.
  EXPECT_DOUBLE_EQ(shortestHueDelta(0.5), 0.5);
  EXPECT_DOUBLE_EQ(shortestHueDelta(0.75), -0.25);
  EXPECT_DOUBLE_EQ(shortestHueDelta(-0.25), -0.25);
}

TEST(ColorMaths, WheelFadesToWhiteInItsMiddle) {
  const QColor middle = fallbackDisplayPointToColor({0, 0});
  const QColor rim = fallbackDisplayPointToColor({1, 0});
  EXPECT_LT(middle.hsvSaturation(), rim.hsvSaturation());
  EXPECT_EQ(fallbackDisplayPointToColor({3, 0}), rim) << "beyond the rim";
}

TEST(Oklab, BlendsAsTheEyeDoes) {
  const QColor grey(128, 128, 128);
  const QColor soon = blendColorsOklch(grey, red, 0.1);
  EXPECT_NEAR(OklchColor::fromColor(soon).hue, OklchColor::fromColor(red).hue, 0.02)
      << "grey has no hue to start from";
  // The hues lie on both sides of zero. Their plain average is 3.14, the opposite side of the
  // wheel; the short way gives about 6.28. The remainder accepts results just below a full turn as
  // well as just above zero.
  const OklchColor before{0.7, 0.1, 6.1};
  const OklchColor after{0.7, 0.1, 0.18};
  EXPECT_LT(std::abs(std::remainder(OklchColor::lerp(before, after, 0.5).hue, 6.2831853)), 0.01);
  const QList<QColor> three = blendPaletteOklab({red, blue}, 3);
  EXPECT_EQ(three.first().rgb(), red.rgb());
  EXPECT_EQ(three.last().rgb(), blue.rgb());
  EXPECT_EQ(three[1].rgb(), QColor(140, 83, 162).rgb());
}

TEST(SmoothGradient, AsksTheWheelOnlyWhenThereIsSomethingToBlend) {
  int calls = 0;
  // The stub answers green, which is in none of the inputs, so a green result proves that the
  // wheel was asked.
  const WheelGradient wheel = [&](const QList<QColor>&, int count) {
    ++calls;
    return QList<QColor>(count, green);
  };
  EXPECT_TRUE(smoothGradientColors({}, wheel).isEmpty());
  EXPECT_EQ(smoothGradientColors(QList<QColor>(10, red), wheel), QList<QColor>(5, red));
  EXPECT_EQ(calls, 0);
  // The two reds differ only in alpha, and that already counts as something to blend.
  EXPECT_EQ(smoothGradientColors({red, QColor(255, 0, 0, 128)}, wheel), QList<QColor>(5, green));
  const WheelGradient broken = [](const QList<QColor>&, int) -> QList<QColor> {
    throw std::runtime_error("no library");
  };
  EXPECT_EQ(smoothGradientColors({red, blue}, broken), resamplePalette({red, blue}, 5));
}

TEST(ResamplePalette, ChoosesGivenColorsInTheOrderOfTheWheel) {
  EXPECT_TRUE(resamplePalette({QColor(1, 2, 3, 0)}, 5).isEmpty()) << "all invisible";
  // A count of 1 is raised to 2, and the single colour fills both places.
  EXPECT_EQ(rgbOf(resamplePalette({red}, 1)), std::vector<QRgb>(2, red.rgba()));
  EXPECT_EQ(resamplePalette({QColor(100, 100, 100), QColor(101, 101, 101)}, 5).count(), 5);

  QList<QColor> rainbow;
  // Steps of 36 times 7 give the ten hues shuffled: 0, 252, 144, 36 and so on. The detour over
  // rgb() stores them as RGB, so that contains() can find them.
  for (int hue = 0; hue < 360; hue += 36) {
    rainbow << QColor(QColor::fromHsv(hue * 7 % 360, 255, 255).rgb());
  }
  const QList<QColor> five = resamplePalette(rainbow, 5);
  ASSERT_EQ(five.size(), 5);
  const auto placeOf = [](const QColor& c) { return hue_recovered::WheelPositionOf(c.hueF()); };
  double way = 0;
  for (int j = 0; j < 5; ++j) {
    EXPECT_TRUE(rainbow.contains(five[j])) << "never a blend";
    if (j > 0) {
      // Each step is counted forwards, so a step back by 0.1 adds 0.9 and drives the sum past one
      // turn.
      way += wrapTurn(placeOf(five[j]) - placeOf(five[j - 1]));
    }
  }
  EXPECT_LT(way, 1) << "once round at most, never back";
}

TEST(ReducePalette, KeepsFourColorsThatStandForAll) {
  const auto reduced = [](std::vector<RgbColor> colors) {
    std::vector<QRgb> result;
    for (const RgbColor& color : reducePalette(colors)) result.push_back(color.toColor().rgb());
    return result;
  };
  EXPECT_TRUE(reduced({}).empty());
  EXPECT_EQ(reduced({{1, 0, 0}, {1, 0, 0}}).size(), 1u);
  const std::vector<QRgb> four =
      reduced({{1, 0, 0}, {1, 0.02, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 1}});
  ASSERT_EQ(four.size(), 4u) << "the two reds are one";
  // Saturation runs to 255, so below 40 only white or a near white qualifies; it must not be
  // merged into a strong colour.
  const auto pale =
      std::ranges::find_if(four, [](QRgb c) { return QColor(c).hsvSaturation() < 40; });
  EXPECT_NE(pale, four.end());
}

TEST(ColorSignature, IsEqualForWhatLooksEqual) {
  EXPECT_EQ(colorSignature({}), "empty");
  EXPECT_EQ(colorSignature({red, QColor(0, 16, 255, 128)}), "255,0,0,255|0,16,255,128");
}

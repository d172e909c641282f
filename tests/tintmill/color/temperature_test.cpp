/*
 * Checks conversions between chromaticity and colour temperature in both directions, then the
 * mappers that build on them to turn weighted colours into one white. Expected values are fixed
 * numbers or come from the opposite conversion. The tolerances differ with the method: tight where
 * a function should undo another, wider where two approximations of the same curve meet.
 */
#include "color/temperature.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

#include "color/white_mapping.h"

namespace hue_recovered {
namespace {

constexpr double kNan = std::numeric_limits<double>::quiet_NaN();

TEST(ColorTemperature, FindsTheTemperatureOfALocusPoint) {
  // Steps of 3 % spread the samples evenly by ratio. The tolerance grows likewise, from 0.17 K at
  // 1700 K to about 2 K at the upper end.
  for (double kelvin = 1700; kelvin < 20000; kelvin *= 1.03) {
    const Xy locus = ColorTemperature::BblXyFromTemperature(kelvin);
    EXPECT_NEAR(ColorTemperature::CctCieFromXy(locus), kelvin, kelvin * 1e-4);
    EXPECT_NEAR(ColorTemperature::CctFromXy(locus), kelvin, kelvin * 1e-4);
    const Xy cubic = PlanckianLocusPoint(kelvin);
    EXPECT_NEAR(cubic.x, locus.x, 0.001) << kelvin;
    EXPECT_NEAR(cubic.y, locus.y, 0.001) << kelvin;
  }
}

TEST(ColorTemperature, KnowsTheUsualWhites) {
  // A result of 0 means that there is no temperature: x and y must not be negative, must be
  // numbers and must not add up to more than 1, as 0.6 + 0.5 does. A valid colour that is too warm
  // is held at 1666.67 K instead, which is 600 mired.
  const struct {
    const char* what;
    Xy xy;
    double kelvin;
  } cases[] = {
      {"daylight", {0.3127, 0.329}, 6504},
      {"a light bulb", {0.4476, 0.4074}, 2855},
      {"printers' light", {0.3457, 0.3585}, 5001},
      {"beyond the warmest", {0.69, 0.3}, 1666.67},
      {"x is negative", {-0.1, 0.3}, 0},
      {"more than a whole", {0.6, 0.5}, 0},
      {"not a number", {kNan, 0.3}, 0},
  };
  for (const auto& c : cases) {
    EXPECT_NEAR(ColorTemperature::CctCieFromXy(c.xy), c.kelvin, 1.0) << c.what;
  }
}

TEST(ColorTemperature, PinksUseStraighterIsotherms) {
  // Both points share x and lie on either side of the locus. Above it the two methods must agree
  // to the last bit; below it they must part by more than a fifth.
  const Xy above{0.35, 0.38}, below{0.35, 0.28};
  EXPECT_EQ(ColorTemperature::CctFromXy(above), ColorTemperature::CctCieFromXy(above));
  EXPECT_GT(ColorTemperature::CctFromXy(below), 1.2 * ColorTemperature::CctCieFromXy(below));
}

TEST(ColorTemperature, LampsLieALittleAboveTheLocus) {
  // The lamp curve differs mainly in y, here by 0.00523 against 0.00072 in x.
  const Xy plain = ColorTemperature::BblXyFromTemperature(6500);
  const Xy lamp = ColorTemperature::BblAnsiXyFromTemperature(6500);
  EXPECT_NEAR(plain.x, 0.31353, 1e-5);
  EXPECT_NEAR(plain.y, 0.32353, 1e-5);
  EXPECT_NEAR(lamp.x, 0.31281, 1e-5);
  EXPECT_NEAR(lamp.y, 0.32876, 1e-5);
}

TEST(LocusReferenceX, FindsTheWhiteOfATint) {
  const struct {
    const char* what;
    Xy xy;
    double white_x;
  } cases[] = {
      {"daylight itself", {0.3127, 0.329}, 0.3127},
      {"between the two warmest", {0.45, 0.41}, 0.4490},
      {"warmer than the warmest", {0.5, 0.4}, 0.459693},
      {"a blue", {0.3, 0.2}, 0.3136},
  };
  for (const auto& c : cases) EXPECT_NEAR(LocusReferenceX(c.xy), c.white_x, 5e-5) << c.what;
}

TEST(WhiteMapper, CondensesAPaletteIntoOneWhite) {
  const Xy warm = ColorTemperature::BblXyFromTemperature(2700);
  const Xy cold = ColorTemperature::BblXyFromTemperature(6500);
  // Weights of zero or less are skipped, and with no colour left the answer is 4000 K at full
  // brightness. 2700 K and 6500 K are 370.4 and 153.8 mired; their mean of 262.1 gives 3815 K,
  // where a mean in kelvin would give 4600. The halved brightness of the cold colour does not
  // shift that mean.
  const struct {
    const char* what;
    std::vector<WeightedXyb> colors;
    double kelvin, brightness;
  } cases[] = {
      {"nothing", {}, 4000, 1},
      {"nothing that counts", {{warm.x, warm.y, 0.5, 0}, {cold.x, cold.y, 0.5, -1}}, 4000, 1},
      {"the middle in mired, not in kelvin",
       {{warm.x, warm.y, 1, 1}, {cold.x, cold.y, 0.5, 1}},
       3815,
       0.75},
      {"no chromaticity counts as the warmest", {{2, 2, 1, 1}}, 2700, 1},
  };
  for (const auto& c : cases) {
    WhiteResult white;
    ASSERT_TRUE(WhiteMapperCt().CalculateWhite(c.colors, &white).ok()) << c.what;
    EXPECT_NEAR(white.kelvin, c.kelvin, 2) << c.what;
    EXPECT_NEAR(white.mired, 1e6 / white.kelvin, 1e-9) << c.what;
    EXPECT_NEAR(white.brightness, c.brightness, 1e-9) << c.what;
  }
}

TEST(WhiteMapper, PullsSaturatedColorsToAWhite) {
  // Declared before the mapper that is given its address, so it is destroyed after it.
  const SaturationWhiteTargetMapper target;
  const WhiteMapperSp mapper(&target);
  const struct {
    const char* what;
    WeightedXyb color;
    double kelvin;
  } cases[] = {
      {"daylight", {0.3127, 0.329, 1, 1}, 6360},
      {"red", {0.6915, 0.3038, 1, 1}, 2700},
      {"blue", {0.1532, 0.0475, 1, 1}, 6500},
  };
  for (const auto& c : cases) {
    WhiteResult white;
    ASSERT_TRUE(mapper.CalculateWhite(std::span(&c.color, 1), &white).ok()) << c.what;
    EXPECT_NEAR(white.kelvin, c.kelvin, 15) << c.what;
  }
  WhiteResult white;
  // Missing parts are reported in the returned status, even when there are no colours to work on.
  EXPECT_STREQ(mapper.CalculateWhite({}, nullptr).message, "out white result is null");
  EXPECT_STREQ(WhiteMapperSp(nullptr).CalculateWhite({}, &white).message,
               "white target mapper is null");
}

}  // namespace
}  // namespace hue_recovered

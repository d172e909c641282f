/*
 * Checks the lookups behind the color conversion: wrapping a hue to one turn, curves on a circle
 * and on a line, the hue wheel and a table of 65 values. Most tests hold worked values, with
 * inputs beyond the ends among them.
 */
#include "color/lookup.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "color/wheel_hue.h"

namespace hue_recovered {
namespace {

TEST(WrapHue, CanKeepTheSign) {
  const struct {
    // Half a turn stays 0.5, and 0.75 becomes -0.25. For -1e-20, taking the floor away gives 1
    // after rounding, which has to become 0.
    double turn, fraction, delta, truncated_fraction, truncated_delta;
  } cases[] = {{0.25, 0.25, 0.25, 0.25, 0.25},     {0.5, 0.5, 0.5, 0.5, 0.5},
               {0.75, 0.75, -0.25, 0.75, -0.25},   {1.25, 0.25, 0.25, 0.25, 0.25},
               {-0.25, 0.75, -0.25, -0.25, -0.25}, {-1e-20, 0, 0, 0, 0}};
  for (const auto& c : cases) {
    EXPECT_DOUBLE_EQ(WrapHueFraction(c.turn, AngleWrap::kFloor), c.fraction) << c.turn;
    EXPECT_DOUBLE_EQ(WrapHueDelta(c.turn, AngleWrap::kFloor), c.delta) << c.turn;
    EXPECT_NEAR(WrapHueFraction(c.turn, AngleWrap::kTruncate), c.truncated_fraction, 1e-15);
    EXPECT_NEAR(WrapHueDelta(c.turn, AngleWrap::kTruncate), c.truncated_delta, 1e-15);
  }
}

TEST(CircularLookup, GoesTheShorterWayRound) {
  // From 0.9 to 0.1 the short way is 0.2 upwards, so halfway lies 0. Behind the last point the
  // curve goes on to the first, at 1.1: 0.95 is a quarter of the way from 0.2 down to -0.1, which
  // gives 0.125.
  const CurvePoint table[] = {{0.1, 0.9}, {0.5, 0.1}, {0.9, 0.2}};
  const struct {
    const char* what;
    double turn, value;
  } cases[] = {
      {"on a point", 0.5, 0.1},          {"across zero in the values", 0.3, 0.0},
      {"between two points", 0.7, 0.15}, {"behind the last point", 0.95, 0.125},
      {"before the first", 0.05, 0.975}, {"a turn later", 1.7, 0.15},
  };
  for (const auto& c : cases) {
    // Compared as turns, so that 0 and 1 are the same.
    EXPECT_NEAR(SignedTurnDelta(CircularLookup(table, c.turn), c.value), 0, 1e-12) << c.what;
  }
}

TEST(SmoothCurveLookup, GlidesFromPointToPoint) {
  // Eased between points: a quarter of the way counts as 3/16 - 1/32 = 0.15625, and 0.3 + 0.17 *
  // 0.15625 is 0.3265625.
  const CurvePoint curve[] = {{0, 0}, {0.4, 0.18}, {0.5, 0.3}, {0.6, 0.47}, {0.7, 0.65}, {1, 1}};
  const struct {
    double x, y;
  } cases[] = {{-1, 0}, {0.5, 0.3}, {0.525, 0.3265625}, {0.55, 0.385}, {0.6, 0.47}, {2, 1}};
  for (const auto& c : cases) EXPECT_NEAR(SmoothCurveLookup(curve, c.x), c.y, 1e-12) << c.x;
}

TEST(WheelHue, GoesRoundAndBack) {
  EXPECT_DOUBLE_EQ(WheelHueAt(0.02), 0.796078431372549);
  EXPECT_NEAR(WheelHueAt(0.99), (0.874509803921569 + 0.796078431372549) / 2, 1e-12)
      << "past the end";
  EXPECT_GT(WheelHueAt(0.845), 0.93) << "from 0 backwards, not through all other hues";
  for (double hue = 0; hue < 1; hue += 0.0371) {
    EXPECT_NEAR(WheelHueAt(WheelPositionOf(hue)), hue, 1e-9);
  }
}

TEST(Lut65Lookup, EndsAtItsEnds) {
  // Entry i holds i * i, so 0.5 meets entry 32, 1024. Between entries 1 and 4 the middle is 2.5.
  std::array<double, 65> squares;
  for (size_t i = 0; i < 65; ++i) squares[i] = static_cast<double>(i * i);
  const struct {
    double x, value;
  } cases[] = {{-1, 0}, {0.5, 1024}, {1.5 / 64, 2.5}, {1, 4096}, {2, 4096}, {std::nan(""), 0}};
  for (const auto& c : cases) EXPECT_DOUBLE_EQ(Lut65Lookup(squares, c.x), c.value) << c.x;
}

}  // namespace
}  // namespace hue_recovered

/*
 * Checks sizes scaled from 96 dots per inch and windows moved into an area, by their pixels.
 */
#include "window_placement.h"

#include <gtest/gtest.h>

namespace {

TEST(ScaledTo, CutsTowardsZero) {
  EXPECT_EQ(ScaledTo(96, 420), 420);
  EXPECT_EQ(ScaledTo(144, 780), 1170);
  EXPECT_EQ(ScaledTo(120, 101), 126);
}

TEST(FittedInto, KeepsAllOfTheWindowVisible) {
  // The area ends at x 3200 and y 740, so 3000 moves to 3200 - 426 = 2774, and a height of 809 is
  // cut to 700.
  const PixelRect area = {1920, 40, 1280, 700};
  const struct {
    const char* what;
    PixelRect window, fitted;
  } cases[] = {
      {"fits", {2000, 100, 426, 500}, {2000, 100, 426, 500}},
      {"too high: its title stays in reach", {2000, 100, 426, 809}, {2000, 40, 426, 700}},
      {"past the right edge", {3000, 100, 426, 500}, {2774, 100, 426, 500}},
      {"on the monitor to the left", {100, 100, 426, 500}, {1920, 100, 426, 500}},
  };
  for (const auto& c : cases) EXPECT_EQ(FittedInto(area, c.window), c.fitted) << c.what;
}

}  // namespace

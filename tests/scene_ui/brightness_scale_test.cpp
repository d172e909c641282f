/*
 * Checks how brightness maps to a place on the slider's track and back, how it is written as a
 * percentage, and how a drag turns pointer heights into brightness. A drag needs start before
 * update, and finish ends it.
 */
#include "brightness_scale.h"

#include <gmock/gmock.h>

using testing::DoubleNear;
using testing::Optional;

TEST(BrightnessScale, GivesTheNightAFifthOfTheTrack) {
  const BrightnessScale scale;
  // Above 0.2 the track runs evenly from 0.01 to 1: 0.6 is halfway, giving 0.01 + 0.99 / 2 =
  // 0.505.
  const struct {
    double brightness, position;
  } cases[] = {{0.001, 0}, {0.01, 0.2}, {0.505, 0.6}, {1, 1}};
  for (const auto& c : cases) {
    EXPECT_NEAR(scale.toPosition(c.brightness), c.position, 1e-9);
    EXPECT_NEAR(scale.fromPosition(c.position), c.brightness, 1e-9);
  }
  EXPECT_EQ(scale.toPosition(0), 0) << "darker than the least";
}

TEST(BrightnessScale, SaysWhatPeopleRead) {
  const struct {
    double minimum, brightness;
    const char* label;
  } cases[] = {{0.001, 0, "0%"},          {0.001, 0.0001, "0.1%"},  {0.001, 0.0025, "0.3%"},
               {0.001, 0.0095, "1.0%"},   {0.001, 0.01, "1%"},      {0.001, 0.555, "56%"},
               {0.0001, 0.0004, "0.04%"}, {0.0001, 0.0025, "0.3%"}, {0.0001, 0.00999, "1%"}};
  for (const auto& c : cases) {
    EXPECT_EQ(BrightnessScale{c.minimum}.label(c.brightness), c.label) << c.brightness;
  }
}

TEST(BrightnessDrag, AnswersAtOnceOnTheWayBack) {
  BrightnessDragTracker drag(180);
  EXPECT_EQ(drag.update(5), std::nullopt) << "not begun";
  EXPECT_EQ(drag.start(300, 0), 0.001);
  drag.start(300, 0.505);
  EXPECT_THAT(drag.update(100), Optional(1.0)) << "far past the end";
  // Counts from where the end was hit, not from 300: 18 of 180 pixels back is position 0.9, or
  // 0.01 + 0.99 * 0.7 / 0.8.
  EXPECT_THAT(drag.update(118), Optional(DoubleNear(0.87625, 1e-9))) << "a tenth of the track";
  EXPECT_THAT(drag.finish(), Optional(DoubleNear(0.87625, 1e-9)));
  EXPECT_EQ(drag.finish(10), std::nullopt) << "ended already";
}

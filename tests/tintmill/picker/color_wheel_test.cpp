/*
 * Turns places on the colour wheels into colours and back, first on the wheels alone and then
 * through PickerReplay, which adds mirroring and chromaticity. A place on a wheel is a turn and a
 * radius, with 1 at the rim; PickerReplay takes x and y. The templates put both kinds of wheel
 * through the same checks.
 */
#include "picker/color_wheel.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "color/hue.h"
#include "picker/picker_replay.h"

namespace hue_recovered {
namespace {

template <typename Wheel>
Rgb ColorOf(double turn, double radius) {
  Rgb color;
  // ASSERT cannot be used in a function that returns a value, so a failure is noted and the test
  // goes on.
  EXPECT_TRUE(Wheel().PositionToRgb({turn, radius}, &color).ok());
  return color;
}

TEST(PtColorWheel, HasItsPrimariesInPlace) {
  // Turns repeat after 1, so 1.32 and -0.68 are both 0.32, and a radius above 1 is held at the
  // rim. At half the radius green and blue are 0.75, since the colour's share is the radius
  // squared.
  const struct {
    const char* what;
    double turn, radius;
    Rgb color;
  } cases[] = {
      {"red", 0.32, 1, {1, 0, 0}},
      {"halfway to red the colour is a quarter", 0.32, 0.5, {1, 0.75, 0.75}},
      {"another turn", 1.32, 1, {1, 0, 0}},
      {"backwards", -0.68, 1, {1, 0, 0}},
      {"beyond the rim", 0.32, 2, {1, 0, 0}},
      {"orange", 0.25, 1, {1, 0.2823529, 0}},
      {"the centre", 0.7, 0, {1, 1, 1}},
  };
  for (const auto& c : cases) {
    const Rgb color = ColorOf<PtColorWheel>(c.turn, c.radius);
    EXPECT_NEAR(color.red, c.color.red, 1e-6) << c.what;
    EXPECT_NEAR(color.green, c.color.green, 1e-6) << c.what;
    EXPECT_NEAR(color.blue, c.color.blue, 1e-6) << c.what;
  }
}

template <typename Wheel>
void ExpectEveryPlaceToBeFoundAgain() {
  for (double turn = 0.005; turn < 1; turn += 0.01) {
    for (const double radius : {0.1, 0.5, 1.0}) {
      PolarPoint back;
      ASSERT_TRUE(Wheel().RgbToPosition(ColorOf<Wheel>(turn, radius), &back).ok());
      // The difference is taken round the circle, so 0.999 and -0.001 would count as the same
      // place.
      EXPECT_NEAR(SignedTurnDelta(back.turn, turn), 0, 1e-9) << turn << " " << radius;
      EXPECT_NEAR(back.radius, radius, 1e-9) << turn << " " << radius;
    }
  }
  for (const double grey : {0.0, 0.5, 1.0}) {
    // Starts away from the centre, so a call that wrote nothing would be noticed. Black, grey and
    // white all land there, as brightness has no place on the wheel.
    PolarPoint center{0.5, 0.5};
    ASSERT_TRUE(Wheel().RgbToPosition({grey, grey, grey}, &center).ok());
    EXPECT_EQ(center.radius, 0) << grey;
  }
}

TEST(PtColorWheel, FindsEveryPlaceAgain) { ExpectEveryPlaceToBeFoundAgain<PtColorWheel>(); }
TEST(HsvColorWheel, FindsEveryPlaceAgain) { ExpectEveryPlaceToBeFoundAgain<HsvColorWheel>(); }

TEST(PickerReplay, MirrorsPointsBothWays) {
  // The replays below are given the addresses of both, so these must outlive them.
  const PtColorWheel wheel;
  const Warp2021Mapper mapper(AngleWrap::kFloor);
  const PickerReplay direct(&wheel, &mapper, PickerPresentationGeometry::Direct,
                            PickerDisplayMode::ColorSpace);
  const PickerReplay flipped(&wheel, &mapper, PickerPresentationGeometry::FlipY,
                             PickerDisplayMode::ColorSpace);
  Rgb color, mirrored;
  ASSERT_TRUE(direct.DisplayPointToRgb({0.3, 0.6}, &color).ok());
  ASSERT_TRUE(flipped.DisplayPointToRgb({0.3, -0.6}, &mirrored).ok());
  // Mirroring merely changes the sign of y, which is exact, so the colours can be compared without
  // a tolerance.
  EXPECT_EQ(color.red, mirrored.red);
  Point2d point;
  ASSERT_TRUE(flipped.RgbToDisplayPoint(color, &point).ok());
  EXPECT_NEAR(point.x, 0.3, 1e-9);
  EXPECT_NEAR(point.y, -0.6, 1e-9);
  Xy xy;
  ASSERT_TRUE(direct.DisplayPointToXy({0.3, 0.6}, &xy).ok());
  ASSERT_TRUE(direct.XyToDisplayPoint(xy, &point).ok());
  // The way through chromaticity is less exact than the one through RGB, hence the much wider
  // tolerance.
  EXPECT_NEAR(std::hypot(point.x - 0.3, point.y - 0.6), 0, 0.02);
}

TEST(PickerReplay, SaysWhatIsMissing) {
  const PickerReplay empty(nullptr, nullptr, PickerPresentationGeometry::Direct,
                           PickerDisplayMode::ColorSpace);
  Rgb color;
  Xy xy;
  Point2d point;
  EXPECT_STREQ(empty.DisplayPointToRgb({}, &color).message, "color wheel is null");
  EXPECT_STREQ(empty.RgbToDisplayPoint({}, &point).message, "color wheel is null");
  EXPECT_STREQ(empty.XyToDisplayPoint({}, &point).message, "color space mapper is null");
  EXPECT_STREQ(empty.DisplayRgbToXy({}, &xy).message, "color space mapper is null");
  // The wheel and mapper are missing here too, so these last three also show that the output
  // pointer is checked first.
  EXPECT_STREQ(empty.DisplayPointToDisplayRgb({}, nullptr).message, "out rgb is null");
  EXPECT_STREQ(empty.DisplayPointToXy({}, nullptr).message, "out xy is null");
  EXPECT_STREQ(empty.RgbToDisplayPoint({}, nullptr).message, "out point is null");
}

}  // namespace
}  // namespace hue_recovered

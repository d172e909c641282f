// The standard wheel as other programs see it: through the C header.
#include <gtest/gtest.h>

#include <cmath>

#include "c_caller.h"
#include "picker/standard_palette.h"
#include "picker/standard_palette_assets.h"
#include "tintmill.h"

namespace {

// One step of an 8-bit channel plus one percent, so a value that is one step off passes in spite
// of rounding and one that is two steps off fails.
constexpr double kByte = 1.01 / 255;

// Every other field is zero, which selects the standard wheel and not a special one.
HuePickerPointRequest At(double x, double y) {
  HuePickerPointRequest request{};
  request.x = x;
  request.y = y;
  return request;
}

HueXy XyAt(double x, double y) {
  const HuePickerPointRequest request = At(x, y);
  HueXy xy{};
  EXPECT_EQ(hue_recovered_picker_display_point_to_xy(&request, &xy), 0);
  return xy;
}

TEST(StandardWheel, ShowsItsColors) {
  // The y axis points down, as on a screen: (0, 1) is at the bottom and (0, -1) at the top. The
  // point (2, 0) must give the same as (1, 0), because points outside are drawn back to the rim.
  const struct {
    const char* what;
    double x, y;
    int red, green, blue;
    double cie_x, cie_y;
  } cases[] = {
      {"the centre is white", 0, 0, 255, 255, 255, 0.3127, 0.3290},
      {"halfway it is pale", 0.5, 0.25, 191, 255, 175, 0.3169, 0.4330},
      {"yellow-green on the right", 1, 0, 205, 255, 0, 0.3961, 0.5302},
      {"outside is the rim", 2, 0, 205, 255, 0, 0.3961, 0.5302},
      {"blue below", 0, 1, 0, 167, 255, 0.1557, 0.1463},
      {"purple on the left", -1, 0, 238, 0, 255, 0.2574, 0.0981},
      {"orange above", 0, -1, 255, 72, 0, 0.6393, 0.3475},
  };
  for (const auto& c : cases) {
    const HuePickerPointRequest request = At(c.x, c.y);
    HueRgb color{};
    ASSERT_EQ(hue_recovered_picker_display_point_to_rgb(&request, &color), 0) << c.what;
    EXPECT_NEAR(color.red, c.red / 255.0, kByte) << c.what;
    EXPECT_NEAR(color.green, c.green / 255.0, kByte) << c.what;
    EXPECT_NEAR(color.blue, c.blue / 255.0, kByte) << c.what;
    // The xy value is asked for separately, so both exports have to agree with the table about the
    // same point.
    const HueXy xy = XyAt(c.x, c.y);
    EXPECT_NEAR(xy.x, c.cie_x, 0.0005) << c.what;
    EXPECT_NEAR(xy.y, c.cie_y, 0.0005) << c.what;
  }
}

TEST(StandardWheel, FindsTheColorsAgain) {
  const HuePickerRgbRequest red{1, 0, 0, 0, 0};
  HuePoint point{};
  ASSERT_EQ(hue_recovered_picker_display_rgb_to_point(&red, &point), 0);
  // The squares 0.1813 and 0.8187 add up to 1, so pure red lies on the rim, in the upper left.
  EXPECT_NEAR(point.x, -0.4258, 0.0001);
  EXPECT_NEAR(point.y, -0.9048, 0.0001);

  // The last field asks for the special wheel, for which this search answers 2. The point still
  // holds the result of the first call, and that makes the check after it meaningful.
  const HuePickerRgbRequest special{1, 0, 0, 0, 1};
  EXPECT_EQ(hue_recovered_picker_display_rgb_to_point(&special, &point), 2);
  EXPECT_NEAR(point.x, -0.4258, 0.0001) << "a refused call leaves the result alone";
}

// What a pin goes through when its light is asked for its colour.
TEST(StandardWheel, APinComesBackFromItsLight) {
  double sum = 0, worst = 0;
  int count = 0;
  for (double turn = 0; turn < 1; turn += 0.01) {
    // The radius stays below 0.95, which keeps the round trip off the rim itself.
    for (double radius = 0; radius < 0.95; radius += 0.05, ++count) {
      const double x = radius * std::cos(turn * 6.2831853), y = radius * std::sin(turn * 6.2831853);
      const HueXy xy = XyAt(x, y);
      // Rounding to multiples of 1 / 65535 imitates a light that reports its colour in 16 bits, so
      // the way back starts from a slightly different xy.
      const HuePickerXyRequest request{std::round(xy.x * 65535) / 65535,
                                       std::round(xy.y * 65535) / 65535, 0, 0};
      HuePoint back{};
      ASSERT_EQ(hue_recovered_picker_xy_to_display_point(&request, &back), 0);
      const double error = std::hypot(back.x - x, back.y - y);
      sum += error;
      worst = std::max(worst, error);
    }
  }
  // Single pins may move by up to 0.1, while the mean has to be far smaller; a change that shifts
  // the whole wheel a little shows in the second limit first.
  EXPECT_LT(worst, 0.1);
  EXPECT_LT(sum / count, 0.004);
}

TEST(StandardWheel, TheSearchOverTheWholeWheelIsNeverWorse) {
  const struct {
    const char* what;
    HueXy xy;
  } cases[] = {{"white", {0.3127, 0.329}},
               {"a deep red outside the gamut", {0.72, 0.27}},
               {"a candle", {0.52, 0.41}},
               {"a pale blue", {0.25, 0.25}}};
  for (const auto& c : cases) {
    // The error is measured in xy between the colour asked for and the colour shown at the point
    // found. Two searches may find different places, so comparing the points themselves would say
    // little, and a colour outside the gamut can't reach zero anyway.
    const auto error = [&](int32_t search) {
      // With a search, `invert_y` makes the point one of the display.
      const HuePickerXyRequest request{c.xy.x, c.xy.y, 1, search};
      HuePoint point{};
      EXPECT_EQ(hue_recovered_picker_xy_to_display_point(&request, &point), 0) << c.what;
      const HueXy shown = XyAt(point.x, point.y);
      return std::hypot(shown.x - c.xy.x, shown.y - c.xy.y);
    };
    // The small allowance lets both searches find the same place with different rounding.
    EXPECT_LE(error(1), error(0) + 1e-12) << c.what;
  }
  // The requests differ in `invert_y` alone, so the two points have to be mirror images: the same
  // x and opposite y.
  const HuePickerXyRequest upwards{0.52, 0.41, 0, 1}, downwards{0.52, 0.41, 1, 1};
  HuePoint up{}, down{};
  hue_recovered_picker_xy_to_display_point(&upwards, &up);
  hue_recovered_picker_xy_to_display_point(&downwards, &down);
  EXPECT_EQ(up.x, down.x);
  EXPECT_EQ(up.y, -down.y);
}

// Two sectors of the wheel that this one is modelled on, at four radii.
TEST(StandardWheel, PaleColorsFillMostOfIt) {
  // The fraction stays well behind the radius: at turn 0 a radius of 0.504 has reached 0.419, and
  // at turn 0.3334 just 0.211. Strong colours are therefore pressed towards the rim.
  const struct {
    double turn, radius, fraction;
  } cases[] = {{0, 0.117647, 0.0318},      {0, 0.503937, 0.4186},      {0, 0.858268, 0.9209},
               {0.3334, 0.117647, 0.0119}, {0.3334, 0.503937, 0.2110}, {0.3334, 0.858268, 0.7498}};
  const auto& inverse = hue_recovered::GetStandardVisualPaletteAssets().inverse;
  for (const auto& c : cases) {
    // The two functions undo each other along a fixed turn, so each row is checked in both
    // directions.
    EXPECT_NEAR(inverse.FractionAt(c.turn, c.radius), c.fraction, 0.01)
        << c.turn << " " << c.radius;
    EXPECT_NEAR(inverse.RadiusAt(c.turn, c.fraction), c.radius, 0.02) << c.turn << " " << c.radius;
  }
}

TEST(StandardWheel, CanBeDrawnByOthers) {
  HueStandardWheelDescriptor wheel{};
  ASSERT_EQ(hue_recovered_standard_wheel_get_descriptor(&wheel), 0);
  EXPECT_EQ(wheel.version, 2);
  EXPECT_EQ(wheel.primary_count, 6);
  EXPECT_EQ(wheel.ring_count, 144);
  EXPECT_EQ(wheel.chroma_count, 13);
  EXPECT_EQ(wheel.response_count, 11);
  for (int i = 0; i < 6; ++i) {
    // Each primary direction serves as a point of the wheel, and the colour found there must be
    // the one the descriptor lists, or a wheel drawn from it would not match the picker.
    const HuePickerPointRequest request =
        At(wheel.primary_directions[i].x, wheel.primary_directions[i].y);
    HueRgb color{};
    hue_recovered_picker_display_point_to_rgb(&request, &color);
    EXPECT_NEAR(color.red, wheel.primary_colors[i].red, 1e-9) << i;
    EXPECT_NEAR(color.blue, wheel.primary_colors[i].blue, 1e-9) << i;
  }
  // The ring has 144 entries, so 36 is a quarter of the way round. Its green of 72 is that of the
  // orange at (0, -1) in the first test.
  EXPECT_NEAR(wheel.ring_colors[36].green, 72 / 255.0, kByte) << "a quarter turn is above";
  // Index 10 is the last of the 11 entries, so the curve ends at full output.
  EXPECT_EQ(wheel.response_curve[10].output, 1);
}

TEST(SceneInverse, PrefersThePlaceThatFitsBoth) {
  // The xy and the colour both come from one known place, so a candidate that fits both has to lie
  // there.
  const HueXy orange = XyAt(0.3, -0.8);
  const HuePickerPointRequest at = At(0.3, -0.8);
  HueRgb color{};
  hue_recovered_picker_display_point_to_rgb(&at, &color);
  const HueSceneInverseRequest request{
      orange.x, orange.y, color.red, color.green, color.blue, 0, 14, 220, 1.0, 0.2, 0.15, 40, 20};
  HueSceneInverseResult result{};
  ASSERT_EQ(hue_recovered_picker_standard_scene_inverse(&request, &result), 0);
  EXPECT_EQ(result.count, 16) << "a search of the whole wheel fills the list";
  const auto& best = result.candidates[result.best_index];
  EXPECT_LT(std::hypot(best.point.x - 0.3, best.point.y + 0.8), 0.01);
  // A lower score is better, and the best index must point to the lowest in the list. Equal scores
  // are allowed.
  for (int i = 0; i < result.count; ++i) EXPECT_GE(result.candidates[i].score, best.score) << i;
}

double Distance(const HuePoint& a, const HuePoint& b) { return std::hypot(a.x - b.x, a.y - b.y); }

TEST(DiscreteColors, KeepTheirDistance) {
  const HueDiscreteColor white{0.3127, 0.329, 1, 1, 1, 1}, unknown{0, 0, 0, 0, 0, 0};
  const HueDiscreteColor pink{0.4, 0.33, 1, 0.7, 0.7, 1}, red{0.6915, 0.3083, 1, 0, 0, 1};
  // Asking for 0.14 gives slightly more, about 0.1428, and a distance of 0 is treated like 0.14. A
  // distance of 1.0 can't be kept and ends near 0.45. Counts are held between 0 and 5, so 7
  // becomes 5 and -1 becomes 0.
  const struct {
    const char* what;
    HueDiscreteColorsRequest request;
    int32_t count;
    double nearest, farthest;  // Bounds for the two nearest points.
  } cases[] = {
      {"two equal colours", {2, {pink, pink}, 0.14, 0}, 2, 0.1427, 0.1429},
      {"two at the rim, which they may not leave", {2, {red, red}, 0.14, 0}, 2, 0.139, 0.1429},
      {"five whites", {5, {white, white, white, white, white}, 0.14, 0}, 5, 0.1427, 0.1429},
      {"no distance given", {2, {pink, pink}, 0, 0}, 2, 0.1427, 0.1429},
      {"more than the wheel has room for", {2, {red, red}, 1.0, 0}, 2, 0.44, 0.46},
      {"nothing known", {3, {unknown, unknown, red}, 0.14, 0}, 3, 0.1399, 0.1429},
      {"more than five", {7, {white, pink, white, pink, unknown}, 0.1, 0}, 5, 0.099, 0.11},
      {"fewer than none", {-1, {}, 0.1, 0}, 0, 0, 9},
  };
  for (const auto& c : cases) {
    HueDiscreteColorsResult result{};
    ASSERT_EQ(hue_recovered_picker_discrete_colors_to_points(&c.request, &result), 0) << c.what;
    ASSERT_EQ(result.count, c.count) << c.what;
    // An empty result has no pairs and would keep the 9, so it starts at 0, within the bounds of
    // its row.
    double nearest = c.count == 0 ? 0 : 9;
    for (int i = 0; i < result.count; ++i) {
      // Points are kept within a radius of 0.96, even when pushing two of them apart would lead
      // beyond it.
      EXPECT_LE(std::hypot(result.points[i].x, result.points[i].y), 0.96 + 1e-9) << c.what;
      // Stopping at i visits each pair once and never compares a point with itself; five points
      // make ten pairs.
      for (int j = 0; j < i; ++j) {
        nearest = std::min(nearest, Distance(result.points[i], result.points[j]));
      }
    }
    EXPECT_GE(nearest, c.nearest) << c.what;
    EXPECT_LE(nearest, c.farthest) << c.what;
  }
}

TEST(Temperature, LooksLikeItsKelvin) {
  // A value far too low and NaN give the same deep orange, so a temperature that isn't a number
  // ends at the warm limit.
  const struct {
    double kelvin;
    int red, green, blue;
  } cases[] = {{2700, 254, 209, 158}, {4000, 249, 241, 225},  {6500, 224, 234, 240},
               {100, 255, 80, 0},     {90000, 140, 195, 255}, {std::nan(""), 255, 80, 0}};
  for (const auto& c : cases) {
    HueRgb color{};
    ASSERT_EQ(hue_recovered_temperature_kelvin_to_rgb(c.kelvin, &color), 0);
    EXPECT_NEAR(color.red, c.red / 255.0, kByte) << c.kelvin;
    EXPECT_NEAR(color.green, c.green / 255.0, kByte) << c.kelvin;
    EXPECT_NEAR(color.blue, c.blue / 255.0, kByte) << c.kelvin;
  }
  // The helper from c_caller.h has to give the same red as the first row of the table.
  EXPECT_NEAR(RedOfKelvinInC(2700), 254 / 255.0, kByte);
}

TEST(Temperature, LiesOnTheWheelFromTopToBottom) {
  const struct {
    const char* what;
    HuePoint point;
    int32_t invert_y;
    double position;
  } cases[] = {{"the top is warm", {0, -1}, 0, 0},
               {"turned round it is cold", {0, -1}, 1, 1},
               {"outside is the rim", {0.9, 0.9}, 0, 0.8536},
               {"outside and turned round", {0.9, 0.9}, 1, 0.1464}};
  for (const auto& c : cases) {
    HueRgb at_point{}, at_position{};
    ASSERT_EQ(hue_recovered_temperature_point_to_rgb(&c.point, c.invert_y, &at_point), 0);
    ASSERT_EQ(hue_recovered_temperature_normalized_to_rgb(c.position, &at_position), 0);
    // The positions in the table have four decimals, so the two blues can't be expected to match
    // exactly.
    EXPECT_NEAR(at_point.blue, at_position.blue, 0.001) << c.what;
  }
}

TEST(Temperature, ALightIsPaler) {
  HueRgb by_kelvin{}, by_position{};
  // Mired is a million divided by kelvin, so this is 525 mired or about 1905 kelvin. It must match
  // position 0.5, the middle of the scale, which would not hold if positions ran evenly in kelvin.
  ASSERT_EQ(hue_recovered_temperature_kelvin_to_light_rgb(1e6 / 525, &by_kelvin), 0);
  ASSERT_EQ(hue_recovered_temperature_normalized_to_light_rgb(0.5, &by_position), 0);
  EXPECT_NEAR(by_kelvin.blue, by_position.blue, 1e-9) << "positions run evenly in mired";
  // The middle of the scale is still a warm light, so the channels have to fall from red to blue.
  EXPECT_GT(by_kelvin.red, by_kelvin.green);
  EXPECT_GT(by_kelvin.green, by_kelvin.blue);
}

}  // namespace

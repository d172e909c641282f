/*
 * Checks how a few pins on the colour wheel become a path, from the blending of two points up to
 * the C functions that return a whole frame. Pins are first spread into gradient stops, and the
 * stops are then joined by a curve of many points, so the tests look at each stage alone and at
 * both together. Expected values come from geometry on the unit disc, where the centre is white
 * and the angle is the hue. The last tests call the exported functions, compare their status codes
 * and match a frame's samples with single point queries.
 */
#include "picker/picker_path.h"

#include <gtest/gtest.h>

#include <cmath>

#include "color/hue.h"
#include "tintmill.h"

namespace hue_recovered {
namespace {

// The turn is a fraction of a full circle, so At(0.25, 0.5) lies at (0, 0.5) and a turn of 0.9 is
// as good as -0.1.
Point2d At(double turn, double radius) {
  return {radius * std::cos(2 * kPi * turn), radius * std::sin(2 * kPi * turn)};
}

double Distance(const Point2d& a, const Point2d& b) { return std::hypot(a.x - b.x, a.y - b.y); }

// EXPECT is used because ASSERT can't leave a function that returns a value. After a failure the
// caller still gets a path, so it must check sizes before it indexes.
PickerPathResult Build(const Path& pickers, const GradientPathConfig& config) {
  PickerPathResult path;
  EXPECT_TRUE(PickerPathRuntime().BuildFromPickers(pickers, config, &path).ok());
  return path;
}

// The way the application asks.
const GradientPathConfig kSmooth{.curve_type = 7};

// Three pins give five stops, a pin at each even index and a midpoint at each odd one. The five
// stops leave four gaps of 20 steps, which makes 4 * 20 + 1 = 81 curve points.
TEST(PickerPath, GoesThroughThePins) {
  const Path pins{At(0.1, 0.9), At(0.4, 0.8), At(0.6, 0.3)};
  const PickerPathResult path = Build(pins, kSmooth);
  ASSERT_EQ(path.anchor_points.size(), 3u);
  ASSERT_EQ(path.gradient_points.size(), 5u);
  ASSERT_EQ(path.curve_points.size(), 81u);
  for (size_t i = 0; i < 5; ++i) {
    if (i % 2 == 0) {
      EXPECT_EQ(Distance(path.gradient_points[i], pins[i / 2]), 0) << i;
    }
    // No two points of the unit disc are more than 2 apart, so 9 is replaced by the first real
    // distance.
    double nearest = 9;
    for (const Point2d& p : path.curve_points) {
      nearest = std::min(nearest, Distance(p, path.gradient_points[i]));
    }
    EXPECT_LT(nearest, 0.02) << "the curve misses stop " << i;
  }
  EXPECT_EQ(Distance(path.curve_points.front(), pins.front()), 0);
  EXPECT_EQ(Distance(path.curve_points.back(), pins.back()), 0);
  for (size_t i = 1; i < path.curve_points.size(); ++i) {
    EXPECT_LT(Distance(path.curve_points[i], path.curve_points[i - 1]), 0.1) << "a leap at " << i;
  }
}

// Half of a white pin's neighbour is a paler neighbour, never another hue.
TEST(PickerPath, RunsStraightToAWhitePin) {
  const struct {
    const char* what;
    Point2d white;
  } cases[] = {{"exactly white", {0, 0}}, {"as a light reports it", {0.004, -0.005}}};
  for (const auto& c : cases) {
    // An eighth is exact in binary, so the loop takes eight directions without drift and never
    // reaches 1.
    for (double turn = 0; turn < 1; turn += 0.125) {
      const Point2d color = At(turn, 1);
      const Point2d expected{color.x / 2, color.y / 2};
      // Both orders are tried, since the white end may come first or second and the midpoint must
      // not depend on it.
      EXPECT_LT(Distance(CurvedMidpoint(c.white, color), expected), 0.01) << c.what << " " << turn;
      EXPECT_LT(Distance(CurvedMidpoint(color, c.white), expected), 0.01) << c.what << " " << turn;
    }
  }
  // The pins are (-1, 0), (0, 0) and (1, 0), so a curve that runs straight through white has no
  // height. The tolerance is for the sine of half a turn, which isn't exactly zero.
  const PickerPathResult path = Build({At(0.5, 1), {0, 0}, At(0, 1)}, kSmooth);
  for (const Point2d& p : path.curve_points) EXPECT_NEAR(p.y, 0, 1e-9);
}

TEST(PickerPath, FollowsTheHuesNearTheRim) {
  // The two pins are 0.2 of a turn apart across turn 0. Halfway is therefore turn 0; plain
  // averaging of 0.9 and 0.1 would give 0.5, the opposite side.
  const Point2d from = At(0.9, 1), to = At(0.1, 1);
  const struct {
    const char* what;
    Point2d point, expected;
  } cases[] = {
      {"along the circle", PolarLerp(from, to, 0.5), At(0, 1)},
      {"equal radii follow the circle", BlendLerp(from, to, 0.5), At(0, 1)},
      {"from the centre it is straight", BlendLerp({0, 0}, to, 0.5), At(0.1, 0.5)},
      {"opposite colours meet in white", GapFadedBlendLerp(At(0.25, 1), At(0.75, 1), 0.5), {0, 0}},
      {"near ones do not", GapFadedBlendLerp(from, to, 0.5), At(0, 1)},
  };
  for (const auto& c : cases) EXPECT_LT(Distance(c.point, c.expected), 1e-9) << c.what;
}

TEST(GradientPathBuilder, SpreadsItsStops) {
  // The gaps are 0.1, 0.1 and 0.6 wide. Six stops from four anchors leave two to add: by default
  // both go into the first gap, while distribution 1 puts both into the widest and cuts it into
  // steps of 0.2. Distribution 2 ignores the inner pins and divides 0.8 evenly.
  const Path pins{{0, 0}, {0.1, 0}, {0.2, 0}, {0.8, 0}};
  const struct {
    const char* what;
    GradientPathConfig config;
    std::vector<double> xs;
  } cases[] = {
      {"the first segment is served twice",
       {.anchor_count = 4, .target_count = 6},
       {0, 0.1 / 3, 0.2 / 3, 0.1, 0.2, 0.8}},
      {"where the gap is widest",
       {.anchor_count = 4, .target_count = 6, .distribution = 1},
       {0, 0.1, 0.2, 0.4, 0.6, 0.8}},
      {"all at equal distances",
       {.anchor_count = 4, .target_count = 5, .distribution = 2},
       {0, 0.2, 0.4, 0.6, 0.8}},
      {"no fewer than the anchors", {.anchor_count = 4, .target_count = 1}, {0, 0.1, 0.2, 0.8}},
      {"an odd number of anchors counts as three",
       {.anchor_count = 7, .target_count = 3},
       {0, 0.1, 0.8}},
      {"a short path gets few stops",
       {.anchor_count = 2,
        .target_count = 9,
        .distribution = 1,
        .sample_density = 1,
        .adaptive = true},
       {0, 0.8 / 2, 0.8}},
  };
  for (const auto& c : cases) {
    Path stops;
    ASSERT_TRUE(GradientPathBuilder().BuildGradient(pins, c.config, &stops).ok()) << c.what;
    ASSERT_EQ(stops.size(), c.xs.size()) << c.what;
    for (size_t i = 0; i < stops.size(); ++i) {
      EXPECT_NEAR(stops[i].x, c.xs[i], 0.02) << c.what << ", stop " << i;
    }
  }
}

TEST(CurveBuilder, DrawsWhatIsAskedFor) {
  const Path three{At(0, 1), At(0.25, 0.5), At(0.5, 1)};
  const Path four{At(0, 1), At(0.2, 0.5), At(0.4, 1), At(0.6, 1)};
  // Smooth curves take 20 steps for each gap plus the starting point: 41 for three stops and 61
  // for four. A type that doesn't apply returns the stops as they are, and a density of zero or
  // NaN comes down to one step for each gap.
  const struct {
    const char* what;
    const Path& points;
    int32_t type;
    double density;
    size_t count;
  } cases[] = {
      {"the stops themselves", three, 0, 1, 3},
      {"an unknown curve", three, 9, 1, 3},
      {"arcs", three, 1, 1, 41},
      {"straighter arcs", four, 2, 1, 61},
      {"through the centre", four, 3, 1, 61},
      {"Bézier", four, 4, 1, 61},
      {"Bézier for three only", three, 5, 1, 41},
      {"and not for four", four, 6, 1, 4},
      {"spline", four, 7, 1, 61},
      {"as coarse as possible", four, 7, 0, 4},
      {"as fine as nothing", four, 7, std::nan(""), 4},
  };
  for (const auto& c : cases) {
    Path curve;
    GradientPathConfig config;
    config.curve_type = c.type;
    config.curve_density = c.density;
    ASSERT_TRUE(CurveBuilder().BuildCurve(c.points, config, &curve).ok()) << c.what;
    ASSERT_EQ(curve.size(), c.count) << c.what;
    EXPECT_LT(Distance(curve.front(), c.points.front()), 1e-9) << c.what;
    EXPECT_LT(Distance(curve.back(), c.points.back()), 1e-9) << c.what;
  }
}

// The count is separate from the three points that are filled in, so a test can claim none or too
// many. The rest of the frame request stays zero, which means no special palette.
HuePickerFrameRequest FrameOf(int32_t count) {
  HuePickerFrameRequest request{};
  request.path = {3, 5, 0, 7, 1.0, 75.0 / 37, 0, count, {{0.9, 0}, {0, 0.5}, {-0.9, 0}}};
  return request;
}

TEST(PickerPathExports, SayWhyThereIsNoPath) {
  // The lambdas capture nothing and so convert to plain function pointers, each spoiling one thing
  // in a request that is otherwise good.
  const struct {
    const char* what;
    void (*change)(HuePickerFrameRequest&);
    int32_t status;
  } cases[] = {
      {"nothing wrong", [](auto&) {}, 0},
      {"no points", [](auto& r) { r.path.point_count = 0; }, 2},
      {"too many points", [](auto& r) { r.path.point_count = 9; }, 2},
      {"a point that is no number", [](auto& r) { r.path.points[1].x = std::nan(""); }, 3},
      {"more stops than there is room for", [](auto& r) { r.path.target_count = 2000000000; }, 4},
      {"a finer curve than there is room for", [](auto& r) { r.path.curve_density = 1e300; }, 4},
      {"an unknown token", [](auto& r) { r.special = 1, r.token = "nobody"; }, 5},
      {"no token", [](auto& r) { r.special = 1; }, 5},
  };
  for (const auto& c : cases) {
    HuePickerFrameRequest request = FrameOf(3);
    c.change(request);
    HuePickerFrameResult frame{};
    EXPECT_EQ(hue_recovered_build_picker_frame(&request, &frame), c.status) << c.what;
    HuePickerPathResult path{};
    // The path request has no token, so a case that fails with 5 as a frame must still succeed as
    // a path.
    EXPECT_EQ(hue_recovered_build_picker_path(&request.path, &path), c.status == 5 ? 0 : c.status)
        << c.what;
  }
}

TEST(PickerPathExports, AFrameHasTheColorsOfItsPath) {
  const HuePickerFrameRequest request = FrameOf(3);
  HuePickerFrameResult frame{};
  ASSERT_EQ(hue_recovered_build_picker_frame(&request, &frame), 0);
  ASSERT_EQ(frame.anchor_sample_count, 3);
  ASSERT_EQ(frame.gradient_sample_count, 5);
  for (int i = 0; i < 5; ++i) {
    const HuePickerFrameSample& sample = frame.gradient_samples[i];
    HuePickerPointRequest point{};
    point.x = sample.point.x;
    point.y = sample.point.y;
    HueRgb color{};
    HueXy xy{};
    hue_recovered_picker_display_point_to_rgb(&point, &color);
    hue_recovered_picker_display_point_to_xy(&point, &xy);
    // Exact equality is intended: the sample must carry the very point of the path, and the same
    // point asked for alone must give the same colour.
    EXPECT_EQ(sample.point.x, frame.path.gradient_points[i].x) << i;
    EXPECT_EQ(sample.green, color.green) << i;
    EXPECT_EQ(sample.xy.y, xy.y) << i;
  }
}

}  // namespace
}  // namespace hue_recovered

// Wheels that belong to a palette.
#include <gtest/gtest.h>

#include <atomic>
#include <cmath>
#include <thread>
#include <vector>

#include "color/hue.h"
#include "color/rgb.h"
#include "picker/special_palette.h"
#include "tintmill.h"

namespace {

using hue_recovered::AnchorPalette;
using hue_recovered::HsvToRgb;
using hue_recovered::kPi;
using hue_recovered::Rgb;
using hue_recovered::VisualPaletteAnchor;

// Two or more hues are moved to equal distances: two stops lie 180 degrees apart and three lie 120
// apart, so the hue at 180 in the last case moves to 240. A single hue has nothing to be spread
// against and keeps its angle.
TEST(AnchorPalette, SpreadsTheHuesOfItsAnchors) {
  const struct {
    const char* what;
    std::vector<double> hues;    // In degrees.
    std::vector<double> angles;  // Where they lie on the wheel.
  } cases[] = {
      {"one colour stays where it is", {80}, {80}},
      {"near hues count as one", {10, 20, 200}, {20, 200}},
      {"across red too", {5, 100, 355}, {0, 180}},
      {"three of them", {0, 120, 180}, {0, 120, 240}},
  };
  for (const auto& c : cases) {
    std::vector<VisualPaletteAnchor> anchors;
    // The position of each anchor is left at its default, so the angles can come from nothing but
    // the colours.
    for (const double hue : c.hues) anchors.push_back({{}, HsvToRgb({hue / 360, 1, 1})});
    const AnchorPalette palette(anchors);
    ASSERT_EQ(palette.stops().size(), c.angles.size()) << c.what;
    for (size_t i = 0; i < c.angles.size(); ++i) {
      // The remainder lies between -180 and 180, so an angle just below 360 counts as close to 0
      // instead of a full turn away.
      const double difference =
          std::remainder(palette.stops()[i].angle * 180 / kPi - c.angles[i], 360);
      EXPECT_NEAR(difference, 0, 1e-6) << c.what << ", stop " << i;
    }
  }
}

TEST(AnchorPalette, IsWhiteInTheCentreAndColoredAtTheRim) {
  const std::vector<VisualPaletteAnchor> anchors{{{1, 0}, {1, 0, 0}}, {{-1, 0}, {0, 0, 1}}};
  const AnchorPalette palette(anchors);
  const Rgb center = palette.ColorAt({0, 0});
  EXPECT_GT(std::min({center.red, center.green, center.blue}), 0.999);
  // The stops are sorted out by their colour further down, because the test doesn't rely on which
  // of the two comes first.
  const double red_angle = palette.stops()[0].angle, blue_angle = palette.stops()[1].angle;
  // Takes polar coordinates, as the stops are given by angle. The radius may exceed 1, which the
  // check outside the rim uses.
  const auto at = [&](double angle, double radius) {
    return palette.ColorAt({radius * std::cos(angle), radius * std::sin(angle)});
  };
  const bool red_first = at(red_angle, 1).red > at(blue_angle, 1).red;
  const Rgb red = at(red_first ? red_angle : blue_angle, 1);
  EXPECT_GT(red.red, red.blue + 0.2);
  // The angle is the same as for the rim colour above, so the radius of 50 is the one thing that
  // could make a difference.
  const Rgb far_away = at(red_first ? red_angle : blue_angle, 50);
  EXPECT_NEAR(far_away.green, red.green, 1e-9) << "outside is the rim";
  EXPECT_EQ(AnchorPalette({}).ColorAt({1, 0}).red, 0) << "without anchors there is nothing to see";
}

TEST(SpecialWheel, WithoutAPaletteItHasColorsOfItsOwn) {
  // The token stays null. A single point is then still answered from built-in colours, whereas a
  // whole frame with the special flag and no token is refused with status 5.
  HuePickerPointRequest request{};
  request.x = 1;
  request.special = 1;
  HueRgb color{};
  ASSERT_EQ(hue_recovered_picker_display_point_to_rgb(&request, &color), 0);
  // The tolerance of 0.005 is a little more than one step of an 8-bit channel, 1 / 255 = 0.0039.
  EXPECT_NEAR(color.red, 1, 0.005);
  EXPECT_NEAR(color.green, 156 / 255.0, 0.005);
  EXPECT_NEAR(color.blue, 1, 0.005);
}

// Places the colours evenly on the unit circle, starting at (1, 0): three of them lie at 0, 120
// and 240 degrees. The token is stored as a pointer, so the text must outlive the descriptor; the
// callers here pass literals.
HueSpecialSessionDescriptor Palette(const char* token, const std::vector<Rgb>& colors) {
  HueSpecialSessionDescriptor palette{};
  palette.version = 2;
  palette.token = token;
  palette.anchor_count = static_cast<int32_t>(colors.size());
  // At most eight anchors are written, although the count above takes the full size. An empty list
  // skips the loop and with it the division by zero.
  for (size_t i = 0; i < colors.size() && i < 8; ++i) {
    const double angle = 2 * kPi * static_cast<double>(i) / static_cast<double>(colors.size());
    palette.anchor_points[i] = {std::cos(angle), std::sin(angle)};
    palette.anchor_colors[i] = {colors[i].red, colors[i].green, colors[i].blue, 0};
  }
  return palette;
}

// A failed lookup is reported but doesn't stop the test; the caller then gets black.
HueRgb ColorAt(const char* token, double x, double y) {
  const HueSpecialPointRequest request{token, x, y, 0};
  HueRgb color{};
  EXPECT_EQ(hue_recovered_special_session_display_point_to_rgb(&request, &color), 0);
  return color;
}

TEST(SpecialSession, ItsRimRunsThroughThePalette) {
  // The anchors lie at (1, 0), (-0.5, 0.866) and (-0.5, -0.866), which are the rim points asked
  // for below.
  const auto palette = Palette("rim", {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}});
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  EXPECT_GT(ColorAt("rim", 1, 0).red, 0.9);
  EXPECT_GT(ColorAt("rim", -0.5, 0.866).green, 0.8);
  EXPECT_GT(ColorAt("rim", -0.5, -0.866).blue, 0.9);
  const HueRgb center = ColorAt("rim", 0, 0);
  EXPECT_GT(std::min({center.red, center.green, center.blue}), 0.93);
}

TEST(SpecialSession, ItsColorsFadeTowardsTheCentre) {
  HueSpecialSessionDescriptor palette{};
  palette.version = 2;
  palette.token = "fading";
  // Angles are in degrees and channels run from 0 to 255; the loop converts both.
  const struct {
    double degrees, red, green, blue;
  } anchors[] = {{10, 230, 60, 40},
                 {80, 250, 190, 60},
                 {150, 70, 180, 90},
                 {220, 40, 90, 210},
                 {300, 170, 60, 200}};
  for (const auto& anchor : anchors) {
    const double angle = anchor.degrees * kPi / 180;
    // The count doubles as the write index. It may go up only in the second assignment, or a point
    // and its colour would end up in different slots.
    palette.anchor_points[palette.anchor_count] = {std::cos(angle), std::sin(angle)};
    palette.anchor_colors[palette.anchor_count++] = {anchor.red / 255, anchor.green / 255,
                                                     anchor.blue / 255, 0};
  }
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  // This point has a radius of about 0.66 and an angle of about 161 degrees, between the green
  // anchor at 150 and the blue one at 220. The green anchor is about (0.27, 0.71, 0.35), so the
  // expected colour is clearly paler. The tolerance is half a unit of the fourth decimal.
  const HueRgb color = ColorAt("fading", -0.6261, 0.2138);
  EXPECT_NEAR(color.red, 0.6179, 5e-5);
  EXPECT_NEAR(color.green, 0.9533, 5e-5);
  EXPECT_NEAR(color.blue, 0.7463, 5e-5);
}

// Sends points over the whole disc to xy and back through the same session. The limit holds for
// the mean distance, so a single point may be further off.
TEST(SpecialSession, APinStaysWhereItWasPut) {
  const auto palette = Palette("pins", {{1, 0, 0}, {1, 0.5, 0}, {1, 1, 0}, {0, 1, 0}, {0, 0, 1}});
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  double sum = 0;
  int count = 0;
  for (double turn = 0; turn < 1; turn += 0.04) {
    // The number of rounds is counted rather than worked out, since steps of 0.04 and 0.1 aren't
    // exact in binary and the last one may or may not be reached.
    for (double radius = 0; radius <= 1; radius += 0.1, ++count) {
      const double x = radius * std::cos(2 * kPi * turn), y = radius * std::sin(2 * kPi * turn);
      // The last field is 1 here and in the request back. Both directions have to agree on it for
      // the point to return to its place.
      const HueSpecialPointRequest request{"pins", x, y, 1};
      HueXy xy{};
      ASSERT_EQ(hue_recovered_special_session_display_point_to_xy(&request, &xy), 0);
      const HueSpecialXyRequest back{"pins", xy.x, xy.y, 1};
      HuePoint point{};
      ASSERT_EQ(hue_recovered_special_session_xy_to_display_point(&back, &point), 0);
      sum += std::hypot(point.x - x, point.y - y);
    }
  }
  EXPECT_LT(sum / count, 0.02);
}

TEST(SpecialSession, FindsTheColorOfARimPoint) {
  const auto palette = Palette("colour", {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}});
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  // The point lies at 90 degrees, between red at 0 and green at 120, so the search has to find a
  // blend and not an anchor.
  const HueRgb color = ColorAt("colour", 0, 0.9);
  const HueSpecialRgbRequest request{color.red, color.green, color.blue, 0};
  HuePoint point{};
  ASSERT_EQ(hue_recovered_special_session_display_rgb_to_point("colour", &request, &point), 0);
  EXPECT_LT(std::hypot(point.x, point.y - 0.9), 0.03);
}

TEST(SpecialSession, DescribesItself) {
  // No colour equals its neighbour, so none are merged and all eight sectors remain.
  const std::vector<Rgb> eight{{1, 0, 0}, {1, 0.6, 0}, {0.9, 1, 0}, {0, 1, 0},
                               {0, 1, 1}, {0, 0.4, 1}, {0.4, 0, 1}, {1, 0, 1}};
  const struct {
    const char* what;
    HueSpecialSessionDescriptor palette;
    int32_t sectors;
    double feather_from, feather_to;
  } cases[] = {
      {"nothing at all is one sector", Palette("d", {}), 1, 0, 0},
      {"equal neighbours become one", Palette("d", {{1, 0, 0}, {1, 0, 0}, {0, 0, 1}}), 2, 0.05,
       0.0701},
      {"the first and the last are neighbours", Palette("d", {{1, 0, 0}, {0, 0, 1}, {1, 0, 0}}), 2,
       0.05, 0.0701},
      {"eight colours", Palette("d", eight), 8, 0.01125, 0.01576},
  };
  for (const auto& c : cases) {
    // Every case uses the token "d", so each upsert replaces the session before it and the
    // descriptor has to describe the newest palette.
    ASSERT_EQ(hue_recovered_special_session_upsert(&c.palette), 0) << c.what;
    HueSpecialSessionDescriptor out{};
    ASSERT_EQ(hue_recovered_special_session_get_descriptor("d", &out), 0) << c.what;
    EXPECT_EQ(out.version, 2) << c.what;
    EXPECT_EQ(out.lut_count, 96) << c.what;
    ASSERT_EQ(out.sector_count, c.sectors) << c.what;
    for (int32_t i = 0; i < out.sector_count; ++i) {
      // Centres are fractions of a turn: two sectors have theirs at 0 and 0.5. The anchors went in
      // at radius 1 and are reported at 0.58, so the output isn't a copy of the input.
      EXPECT_DOUBLE_EQ(out.sector_centers[i], static_cast<double>(i) / c.sectors) << c.what;
      EXPECT_NEAR(std::hypot(out.anchor_points[i].x, out.anchor_points[i].y), 0.58, 1e-9) << c.what;
      EXPECT_GE(out.left_feathers[i], c.feather_from) << c.what;
      EXPECT_LE(out.right_feathers[i], c.feather_to) << c.what;
    }
  }
}

// The anchor is blue and the rim point red at the same place, so the colour there tells which list
// was used.
TEST(SpecialSession, TheRimCountsOnlyWithoutAnchors) {
  auto palette = Palette("only rim", {{0, 0, 1}});
  palette.rim_count = 1;
  palette.rim_points[0] = {1, 0};
  palette.rim_colors[0] = {1, 0, 0, 0};
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  EXPECT_GT(ColorAt("only rim", 1, 0).blue, 0.9);
  // The blue entry stays in the array; the count alone takes it out of use.
  palette.anchor_count = 0;
  ASSERT_EQ(hue_recovered_special_session_upsert(&palette), 0);
  EXPECT_GT(ColorAt("only rim", 1, 0).red, 0.9) << "the old session must be gone";
}

// Status 1 stands for an empty token and 2 for one that nobody registered, but the lookup by xy
// answers 2 for an empty token as well.
TEST(SpecialSession, RefusesWhatItDoesNotKnow) {
  HueSpecialSessionDescriptor palette = Palette("", {{1, 0, 0}}), out{};
  EXPECT_EQ(hue_recovered_special_session_upsert(&palette), 1) << "a palette needs a token";
  EXPECT_EQ(hue_recovered_special_session_get_descriptor("nobody", &out), 2);
  EXPECT_EQ(hue_recovered_special_session_get_descriptor("", &out), 1);
  const HueSpecialPointRequest point{"nobody", 0, 0, 0};
  const HueSpecialXyRequest xy{"", 0.3, 0.3, 0};
  const HueSpecialRgbRequest rgb{1, 0, 0, 0};
  // No real channel or coordinate reaches 7, so any write by a refused call would show.
  HueRgb color{7, 7, 7};
  HuePoint place{7, 7};
  EXPECT_EQ(hue_recovered_special_session_display_point_to_rgb(&point, &color), 2);
  EXPECT_EQ(hue_recovered_special_session_xy_to_display_point(&xy, &place), 2);
  EXPECT_EQ(hue_recovered_special_session_display_rgb_to_point("", &rgb, &place), 1);
  EXPECT_EQ(hue_recovered_special_session_display_rgb_to_point("nobody", &rgb, &place), 2);
  EXPECT_EQ(color.red, 7);
  EXPECT_EQ(place.x, 7);
}

// Each reader sees one palette or the other, never a mixture.
TEST(SpecialSession, CanBeReplacedWhileEightThreadsReadIt) {
  const HueSpecialSessionDescriptor palettes[] = {
      Palette("shared", {{1, 0, 0}, {0, 1, 0}}),
      Palette("shared", {{0, 0, 1}, {1, 1, 0}, {0, 1, 1}})};
  // Both colours are taken before any reader starts, when nothing can replace the session in
  // between.
  HueRgb expected[2];
  for (const int i : {0, 1}) {
    ASSERT_EQ(hue_recovered_special_session_upsert(&palettes[i]), 0);
    expected[i] = ColorAt("shared", 0.3, 0.6);
  }
  // The readers share these two with the main thread without a lock, so both must be atomic. They
  // are captured by reference and have to live until the last join.
  std::atomic<bool> done = false;
  std::atomic<int> mixtures = 0;
  std::vector<std::thread> readers;
  for (int i = 0; i < 8; ++i) {
    readers.emplace_back([&] {
      while (!done) {
        const HueSpecialPointRequest request{"shared", 0.3, 0.6, 0};
        HueRgb color{};
        hue_recovered_special_session_display_point_to_rgb(&request, &color);
        if (color.red != expected[0].red && color.red != expected[1].red) ++mixtures;
      }
    });
  }
  testing::internal::CaptureStderr();  // Every palette tells what became of it.
  // The setup left the second palette in place, so starting with the first makes every one of the
  // hundred upserts a real change.
  for (int i = 0; i < 100; ++i) hue_recovered_special_session_upsert(&palettes[i % 2]);
  done = true;
  for (std::thread& reader : readers) reader.join();
  // Ends the capture and drops the text. It comes after the joins, so nothing the readers print
  // can slip out.
  testing::internal::GetCapturedStderr();
  EXPECT_EQ(mixtures, 0);
}

}  // namespace

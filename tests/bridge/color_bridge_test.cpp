/*
 * Checks the way between points on the wheel, CIE xy and display colours, often by going there and
 * back and measuring how far the result has moved. Three kinds of bridge take part: the default
 * one, one whose library cannot be found, and one given a library with odd answers. With the last
 * two it matters which calls fall back to simpler sums and which throw. Log lines are collected as
 * well, because a message has to appear once and not at every call.
 */
#include "color_bridge.h"

#include <gmock/gmock.h>

#include "color_maths.h"
#include "command_requests.h"
#include "light_services.h"
#include "palette_resampling.h"
#include "picker_gradient.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

const QColor red(255, 0, 0);
const QColor yellow(255, 255, 0);
const QColor blue(0, 0, 255);

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

// The largest difference in a single channel: (191, 255, 175) and (190, 255, 177) are 2 apart.
double distance(const QColor& a, const QColor& b) {
  return std::max({std::abs(a.red() - b.red()), std::abs(a.green() - b.green()),
                   std::abs(a.blue() - b.blue())});
}

std::vector<std::string> linesOf(const std::function<void()>& work) {
  // Static because Qt takes a plain function as its handler, and a lambda that captures cannot
  // become one. The lines are cleared at each call and returned as a copy, so calls must not be
  // nested.
  static std::vector<std::string> lines;
  lines.clear();
  const auto before =
      qInstallMessageHandler([](QtMsgType, const QMessageLogContext&, const QString& line) {
        lines.push_back(line.toStdString());
      });
  work();
  qInstallMessageHandler(before);
  return lines;
}

}  // namespace

TEST(ColorBridge, PinsTakeTheColorUnderThemAndTellItTheLight) {
  ColorBridge colors;
  const struct {
    const char* where;
    QPointF point;
    QColor color;
    const char* packet;
  } cases[] = {
      {"inside", {0.5, 0.25}, {191, 255, 175}, "51216ed8"},
      {"right edge", {1, 0}, {205, 255, 0}, "6526876a"},
  };
  for (const auto& c : cases) {
    EXPECT_LE(distance(colors.mapper.pickerDisplayPointToDisplayColor(c.point), c.color), 1)
        << c.where;
    // A point on the wheel may lie outside what a light can show, so it is brought into the
    // triangle before it is encoded.
    const XyPoint xy = clampToGamutTriangle(colors.mapper.pickerDisplayPointToXy(c.point));
    EXPECT_EQ(encodeBleXyColor(xy).toHex(), c.packet) << c.where;
  }
}

TEST(ColorBridge, WhatALightSaysFindsItsPlaceOnTheWheel) {
  ColorBridge colors;
  double worst = 0;
  // Goes once round, as 6.28 is just below two pi, and from the centre to the rim in steps of
  // 0.05.
  for (double angle = 0; angle < 6.28; angle += 0.05) {
    for (double radius = 0; radius <= 1; radius += 0.05) {
      const QPointF point(radius * std::cos(angle), radius * std::sin(angle));
      const XyPoint xy = clampToGamutTriangle(colors.mapper.pickerDisplayPointToXy(point));
      // Rounds to the 16-bit steps in which a light answers: 0.5 becomes 32768 / 65535, about
      // 0.500008.
      const XyPoint told{std::round(xy.x * 65535) / 65535, std::round(xy.y * 65535) / 65535};
      const PickedColor picked = colors.mapper.pickedColorFromXy(told);
      worst = std::max(worst, distance(picked.displayPoint(), point));
      EXPECT_EQ(picked.color(), xyToColor(told));
    }
  }
  EXPECT_LT(worst, 0.11) << "a pin must not jump when its light answers";

  // The point is moved to the red corner of the triangle, but a colour that is handed in is kept
  // as it is.
  const PickedColor named = colors.mapper.pickedColorFromXy({0.9, 0.1}, yellow);
  EXPECT_EQ(named.color(), yellow);
  EXPECT_EQ(named.xy(), (XyPoint{0.6915, 0.3038})) << "no light is redder than that";
}

TEST(ColorBridge, ColorsAreSpreadApart) {
  ColorBridge colors;
  const XyPoint orange{0.58, 0.39};
  // Two equal colours would share one place; they must end up 0.14 apart. The check allows a
  // little for rounding.
  const QList<QPointF> places = colors.mapper.discreteColorsToDisplayPoints(
      {orange, orange}, {QColor(255, 128, 0), QColor(255, 128, 0)}, 0.14);
  ASSERT_EQ(places.size(), 2);
  EXPECT_GT(distance(places[0], places[1]), 0.139);

  // Each case lies just outside a limit: five colours are allowed but not six, and a distance of
  // 1.92 but neither 0 nor anything wider.
  const struct {
    const char* what;
    QList<XyPoint> xys;
    double distance;
    const char* problem;
  } refused[] = {
      {"none", {}, 0.1, "(cieXys.length): Discrete picker supports between 1 and 5 colors.: 0"},
      {"six", QList<XyPoint>(6, orange), 0.1, "between 1 and 5 colors.: 6"},
      {"wider than the wheel", {orange}, 1.9200001, "(minDistance): Must be finite and within"},
      {"no distance", {orange}, 0, "(minDistance): Must be finite and within (0, 1.92].: 0"},
      {"no colour", {{NAN, 0.3}}, 0.5, "(cieXys): Every CIE xy coordinate must be finite."},
  };
  for (const auto& c : refused) {
    EXPECT_THAT([&] { colors.mapper.discreteColorsToDisplayPoints(c.xys, {}, c.distance); },
                ThrowsMessage<std::invalid_argument>(HasSubstr(c.problem)))
        << c.what;
  }
}

TEST(ColorBridge, WhitesLookWarmOrCold) {
  ColorBridge colors;
  EXPECT_LE(distance(colors.temperatures.kelvinToDisplayColor(2700), {254, 209, 158}), 1);
  EXPECT_LE(distance(colors.temperatures.kelvinToDisplayColor(6500), {224, 234, 240}), 1);
  // y grows downwards, so -1 is the top, where the whites are warm.
  const QColor top = colors.temperatures.temperaturePointToRgb({0, -1});
  const QColor bottom = colors.temperatures.temperaturePointToRgb({0, 1});
  EXPECT_GT(top.red(), top.blue());
  EXPECT_LT(bottom.red(), bottom.blue());
}

TEST(ColorBridge, APaletteHasAWheelOfItsOwn) {
  ColorBridge colors;
  // The log gives these places as angles: (0, -1) is 270 degrees, (1, 0) is 0 and (-1, 0) is 180.
  const QList<PaletteAnchor> anchors{{{0, -1}, red}, {{1, 0}, yellow}, {{-1, 0}, blue}};
  const std::vector<std::string> lines =
      linesOf([&] { colors.sessions.specialSessionFor("bridge-test", anchors); });
  EXPECT_THAT(lines,
              testing::IsSupersetOf({
                  std::string("[HueCppPickerMapper] registerSpecialSession token=bridge-test "
                              "rc=0 anchors=3 rim=0"),
                  std::string("[SPC_RT_DIAG] build token=bridge-test anchors=3 registered=true"),
                  std::string("[SPC_RT_DIAG] palette #0@270.0=#FF0000 #1@0.0=#FFFF00 "
                              "#2@180.0=#0000FF"),
              }));

  const NativeSpecialPaletteSession* wheel = nullptr;
  // Silence means that the second request for this token got the wheel already built.
  EXPECT_TRUE(
      linesOf([&] { wheel = &colors.sessions.specialSessionFor("bridge-test", anchors); }).empty())
      << "made once";
  for (const PaletteAnchor& anchor : anchors) {
    const QPointF place = wheel->colorToDisplayPoint(anchor.color);
    // Going to the wheel and back may turn the hue by up to 15 degrees.
    EXPECT_NEAR(wheel->displayPointToColor(place).hue(), anchor.color.hue(), 15);
  }
  const QPointF pin(0.6, -0.5);
  EXPECT_LT(distance(wheel->xyToDisplayPoint(wheel->displayPointToXy(pin)), pin), 0.2);
  EXPECT_LT(distance(wheel->colorToDisplayPoint(wheel->displayPointToColor(pin)), pin), 0.2);

  EXPECT_THAT([&] { colors.sessions.specialSessionFor("nothing", {}); },
              ThrowsMessage<std::runtime_error>(
                  "Failed to register native special session for token=nothing"));
  // The failed registration has left no session behind, and asking for a point in it gives nothing
  // instead of throwing.
  EXPECT_EQ(colors.mapper.specialSessionPointToColor("nothing", pin), std::nullopt);
  // The same token works once it has anchors. The pin lies between red at the top and yellow on
  // the right, away from blue.
  EXPECT_NE(colors.sessions.specialSessionFor("nothing", anchors).displayPointToColor(pin), blue)
      << "a refusal is not remembered";
}

TEST(ColorBridge, GradientsFollowTheWheel) {
  ColorBridge colors;
  const auto gradient = [&](const QList<QColor>& from, int count) {
    return buildNativePickerGradient(colors.mapper, colors.paths, from, count);
  };
  for (const int count : {1, 2, 5, 14, 32, 40}) {
    const QList<QColor> way = gradient({red, yellow, blue}, count);
    ASSERT_EQ(way.size(), count);
    EXPECT_LE(distance(way.first(), red), 8) << count;
    // A single colour is the start of the way, so the last one is then red as well.
    EXPECT_LE(distance(way.last(), count == 1 ? red : blue), 8) << count;
  }
  EXPECT_TRUE(gradient({}, 5).isEmpty());
  // The middle of three lies halfway in each channel: 0 and 200 give 100.
  EXPECT_EQ(resampleColors({QColor(0, 0, 0), QColor(100, 200, 50)}, 3)[1].rgb(),
            QColor(50, 100, 25).rgb());
}

TEST(ColorBridge, LightsAreUnderstoodWithoutTheLibrary) {
  ColorBridge colors({"/nowhere/tintmill", "nowhere"});
  const std::vector<std::string> lines = linesOf([&] {
    // Outside the triangle, so it is moved to the red corner even without the library.
    EXPECT_EQ(colors.colorOfXy({0.7, 0.3}).color(), xyToColor({0.6915, 0.3038}));
    EXPECT_EQ(colors.colorOfKelvin(2700), xyToColor(whiteToXy(2700)));
  });
  EXPECT_THAT(lines, ElementsAre(HasSubstr("/nowhere/tintmill, nowhere (")))
      << "said once, with both places";
  EXPECT_THAT(
      [&] {
        colors.mapper.pickerDisplayPointToXy({0, 0});
      },
      ThrowsMessage<std::invalid_argument>(HasSubstr("Failed to load")));
  // This call falls back to a simpler sum, where the exact one above throws.
  EXPECT_EQ(colors.mapper.displayColorOrFallback({1, 0}), fallbackDisplayPointToColor({1, 0}));
}

TEST(ColorBridge, TakesBetterVariantsAndDistrustsTheirAnswers) {
  ColorBridge colors({QCoreApplication::applicationDirPath() + "/odd/tintmill"});
  HueCppPickerMapper& mapper = colors.mapper;
  EXPECT_THAT(
      linesOf([&] {
        // Two calls but one log line: the function is looked up once and then kept.
        EXPECT_EQ(mapper.pickerDisplayPointToXy({0, 0}), (XyPoint{0.25, 0.5}));
        mapper.pickerDisplayPointToXy({0, 0});
      }),
      ElementsAre(std::string("[HueCppPickerMapper] displayPointToXy -> "
                              "symbol=hue_recovered_ios_bridge_picker_display_point_to_xy")));
  EXPECT_THAT(
      [&] {
        mapper.pickerDisplayPointToXy({2, 0});
      },
      ThrowsMessage<std::runtime_error>(
          "hue_recovered_picker_display_point_to_xy failed with code 7"));

  // The odd library lacks this function. Both calls throw, but the failed lookup is logged only
  // once.
  const auto ask = [&] { mapper.pickerXyToDisplayPoint(whiteD65); };
  const auto askTwice = [&] {
    const auto unavailable = HasSubstr("mapper is unavailable for xyToDisplayPoint.");
    EXPECT_THAT(ask, ThrowsMessage<std::runtime_error>(unavailable));
    EXPECT_THAT(ask, ThrowsMessage<std::runtime_error>(unavailable));
  };
  EXPECT_THAT(linesOf(askTwice), ElementsAre(HasSubstr("xyToDisplayPoint lookup failed")));
  EXPECT_EQ(mapper.specialSessionPointToXy("token", {0, 0}), std::nullopt);

  const auto place = [&](int count) {
    // `count` is copied because it is gone by the time the returned function runs.
    return [&, count] {
      mapper.discreteColorsToDisplayPoints(QList<XyPoint>(count, whiteD65), {}, 1);
    };
  };
  // Four places for five colours are refused, and so is (1.1, 0), which lies beyond the rim at
  // radius 1. A single place passes.
  EXPECT_THAT(place(5), ThrowsMessage<std::runtime_error>(HasSubstr("count: 4 (requested 5).")));
  EXPECT_THAT(place(2), ThrowsMessage<std::runtime_error>(HasSubstr("point at index 0: (1.1, 0)")));
  EXPECT_NO_THROW(place(1)());

  const QList<QPointF> pins{{0.5, 0}, {0, 0.5}, {-0.5, 0}};
  // A path has a fallback and is still drawn; a frame has none and stays empty.
  EXPECT_EQ(colors.paths.buildPickerPath(pins), buildPickerPathFallback(pins));
  EXPECT_FALSE(colors.paths.pickerFrame(pins));
}

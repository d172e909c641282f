/*
 * Checks how colours find their places on a wheel and how places give colours back. The fixture
 * holds one colour bridge and a standard wheel built on it; tests that need a special wheel make
 * their own and give it a palette first, since it can't answer before. Points carry a mapping key
 * that says on which wheel they were placed, and several tests depend on whether that key matches.
 */
#include "wheel_colors.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

class WheelColorsTest : public testing::Test {
 protected:
  ColorBridge bridge;
  WheelColors standard{bridge, WheelKind::Standard};

  static double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

  // Goes through the mapper of the bridge, so the anchors lie where the standard wheel has these
  // colours.
  PaletteAnchorSet gradientOf(const QList<QColor>& colors) {
    QList<PickedColor> picked;
    for (const QColor& color : colors) picked.append(bridge.mapper.colorToColorPoint(color));
    return buildGradientAnchorSet(bridge, picked);
  }
};

TEST_F(WheelColorsTest, FindsColorsOnTheStandardWheel) {
  const PointColor red = standard.pointColorForColor({0.68, 0.31}, QColor(255, 0, 0));
  // 0.4258² + 0.9048² is 1, so this red lies on the rim, above the centre because y points down.
  EXPECT_LT(distance(red.displayPoint, {-0.4258, -0.9048}), 1e-3);
  EXPECT_EQ(red.color, QColor(255, 0, 0));

  // The library alone puts every grey into the middle, and pale colours with them.
  const QColor pale(255, 250, 240);
  const PointColor place = standard.pointColorForColor(rgbToXy(RgbColor::of(pale)), pale);
  // The place is judged by the colour read back from it, as its coordinates alone wouldn't show
  // whether the pale tint survived. 0.05 is about 13 of 255 steps.
  const RgbColor shown = RgbColor::of(standard.colorAtPoint(place.displayPoint));
  EXPECT_NEAR(shown.red, pale.redF(), 0.05);
  EXPECT_NEAR(shown.green, pale.greenF(), 0.05);
  EXPECT_NEAR(shown.blue, pale.blueF(), 0.05);
}

TEST_F(WheelColorsTest, KeepsColorsWhereTheyWerePicked) {
  const PaletteColorPoint picked = standard.colorPointAtDisplayPoint({0.3, 0.4});
  PaletteColorPoint elsewhere = picked;
  // A key of another wheel makes the stored place meaningless here, although place and colour are
  // still those of picked.
  elsewhere.mappingKey = QStringLiteral("special-session:v1:");
  const auto placed = standard.layoutPaletteColors({picked, elsewhere});
  EXPECT_EQ(placed[0], picked);
  EXPECT_EQ(placed[1].mappingKey, picked.mappingKey) << "it was placed anew, by its colour";
}

// Whoever drops another light there gives it the colour that shines.
TEST_F(WheelColorsTest, AColorOfAnotherWheelLiesWhereItShines) {
  const QList<QColor> photo{"#3a0cff", "#1a6cff", "#a812fd", "#ff1493", "#fe0d18"};
  WheelColors special(bridge, WheelKind::Special);
  ASSERT_TRUE(special.setPalette(gradientOf(photo)));
  for (const QColor& color : photo) {
    const PickedColor own = bridge.mapper.colorToColorPoint(color);
    const auto there =
        special.layoutPaletteColors({PaletteColorPoint::of(own, PalettePointSource::Scene)});
    // The points come in with their places on the special wheel. The standard wheel has to drop
    // those and search by colour, while xy, which the light gets, stays exactly the same.
    const PaletteColorPoint here = standard.layoutPaletteColors(there).first();
    EXPECT_LT(distance(*here.displayPoint, own.displayPoint()), 0.03) << qPrintable(color.name());
    EXPECT_EQ(here.xy, own.xy());
  }
}

TEST_F(WheelColorsTest, ScattersColorsWithoutLettingThemTouch) {
  const PaletteColorPoint one = standard.colorPointAtDisplayPoint({0.3, 0.4});
  PaletteColorPoint free = one;
  // Without a place all four would belong where their common colour lies, which is on top of the
  // first.
  free.displayPoint.reset();
  const auto placed = standard.scatterPaletteColors({one, free, free, free, free}, 200);
  EXPECT_EQ(placed[0].displayPoint, one.displayPoint) << "this one was picked here";
  for (int i = 0; i < 5; ++i) {
    for (int j = i + 1; j < 5; ++j) {
      // The pairs must be more than 0.18 of the wheel's radius apart.
      EXPECT_GT(distance(*placed[i].displayPoint, *placed[j].displayPoint), 45 / 200. * 0.8);
    }
  }
}

TEST_F(WheelColorsTest, WhiteGivesASceneNoGoldenSector) {
  WheelColors special(bridge, WheelKind::Special);
  EXPECT_FALSE(special.isReady());
  // Before setPalette a special wheel has no colours, and asking for one throws instead of giving
  // a default.
  EXPECT_ANY_THROW(special.colorAtPoint({0, 0}));

  const PaletteAnchorSet palette = gradientOf({QColor(0xff, 0x20, 0x80), Qt::white});
  ASSERT_TRUE(special.setPalette(palette));
  EXPECT_EQ(palette.anchors.size(), 2) << "white keeps its slot";
  // 24 directions round the rim all have to show the same pink. If white took part as an anchor,
  // some of them would turn paler or take another hue.
  for (int degrees = 0; degrees < 360; degrees += 15) {
    const double angle = degrees * std::numbers::pi / 180;
    const QColor rim = special.colorAtPoint({std::cos(angle), std::sin(angle)});
    EXPECT_EQ(rim.name(), QStringLiteral("#fd007c")) << degrees;
  }
}

TEST_F(WheelColorsTest, SameColorsMakeTheSameWheel) {
  const PaletteAnchorSet one = PaletteAnchorSet::of({{{0.5, -0.25}, QColor(255, 128, 0)}});
  // The key is made from the content alone: places with four decimals, then the channels as whole
  // numbers. Equal anchors therefore give equal keys, however they came about.
  EXPECT_EQ(one.key, QStringLiteral("special-session:v1:0.5000,-0.2500,255,128,0"));
}

}  // namespace

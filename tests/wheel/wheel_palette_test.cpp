/*
 * Checks the palette that keeps the colours of one light as points on the wheel and decides which
 * of them are pins to be moved. The mode sets the pins: slots 0, 2 and 4 in Bracket, 0, 1 and 2 in
 * Mirrored, all five in Scatter; the other slots are derived from them. A load keeps the colours
 * it gets, and derived slots are worked out once a pin moves. Pins may be merged into groups that
 * move as one, and grouping by distance needs the size of the canvas.
 */
#include "wheel_palette.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <cmath>

namespace {

constexpr QPointF kTop{0, -1}, kRight{1, 0}, kBottom{0, 1};

class WheelPaletteTest : public testing::Test {
 protected:
  WheelPaletteTest() {
    // The canvas comes before the colours, because load joins pins by their distance in pixels and
    // can't do so without a size.
    palette.setCanvas({.size = 400, .left = 10, .top = 60});
    palette.load(colorsAt({kTop, {0.5, 0}, kRight, {0, 0.5}, kBottom}), PointMode::Bracket);
  }

  QList<PaletteColorPoint> colorsAt(const QList<QPointF>& places) const {
    QList<PaletteColorPoint> colors;
    for (const QPointF& place : places) colors.append(standard.colorPointAtDisplayPoint(place));
    return colors;
  }

  // As the lights get them: two numbers of 16 bits for each colour.
  void expectColors(const QList<quint32>& expected) const {
    const QList<PickedColor> colors = palette.wheelColorPoints();
    ASSERT_EQ(colors.size(), expected.size());
    // x is in the upper 16 bits and y in the lower: 0xA32A584C is 41770 / 65535 = 0.637 and 22604
    // / 65535 = 0.345. The tolerance of 0x180 is about 0.006.
    for (qsizetype i = 0; i < colors.size(); ++i) {
      EXPECT_NEAR(colors[i].xy().x * 65535, expected[i] >> 16, 0x180) << "x of " << i;
      EXPECT_NEAR(colors[i].xy().y * 65535, expected[i] & 0xffff, 0x180) << "y of " << i;
    }
  }

  // The slot must exist and have a place; neither is checked here.
  QPointF placeOf(int slot) const { return *palette.state().points[slot].displayPoint; }

  // The order of these three matters: each is built with a reference to the one before.
  ColorBridge bridge;
  WheelColors standard{bridge, WheelKind::Standard};
  WheelPalette palette{standard};
};

TEST_F(WheelPaletteTest, ALightKeepsItsColorsUntilAPinMoves) {
  // Slot 1 lies off the line between its neighbours, so a palette that derived it during load
  // would be noticed.
  const QList<PaletteColorPoint> own = colorsAt({kTop, {-0.5, 0.3}, kRight, {0, 0.5}, kBottom});
  for (const PointMode mode : {PointMode::Bracket, PointMode::Mirrored, PointMode::Scatter}) {
    palette.load(own, mode);
    EXPECT_EQ(palette.wheelColorPoints(), toPickedColors(own)) << int(mode);
  }
}

TEST_F(WheelPaletteTest, BracketPutsTwoColorsOnTheWayBetweenThree) {
  // The pin is moved to where it already is. That changes no pin but makes the palette work out
  // slots 1 and 3.
  palette.movePoint(0, kTop);
  expectColors({0xA32A584C, 0x7D1D7535, 0x6526876A, 0x2B1CA353, 0x27DF2575});
  EXPECT_FALSE(palette.path().isEmpty());
  EXPECT_EQ(palette.pins().size(), 3);
}

TEST_F(WheelPaletteTest, MirroredRepeatsTheFirstTwo) {
  // The last two places are fillers that have to vanish: slot 3 takes the colour of slot 1, and
  // slot 4 that of slot 0.
  palette.load(colorsAt({kTop, kRight, kBottom, {0, 0}, {0, 0}}), PointMode::Mirrored);
  palette.movePoint(0, kTop);
  expectColors({0xA32A584C, 0x6526876A, 0x27DF2575, 0x6526876A, 0xA32A584C});
  palette.movePoint(0, kBottom);
  expectColors({0x27DF2575, 0x6526876A, 0x27DF2575, 0x6526876A, 0x27DF2575});
}

TEST_F(WheelPaletteTest, MergedPointsMoveTogetherUntilOneIsSplitOut) {
  palette.merge(2, 0);
  palette.movePoint(0, {0.1, 0.2});
  EXPECT_EQ(placeOf(0), QPointF(0.1, 0.2));
  EXPECT_EQ(placeOf(2), QPointF(0.1, 0.2));
  EXPECT_EQ(placeOf(4), kBottom);
  EXPECT_EQ(palette.pin(0)->role, MarkerMergeRole::Main);
  EXPECT_EQ(palette.pin(2)->role, MarkerMergeRole::Merged);
  EXPECT_EQ(palette.pin(3), std::nullopt) << "it has no pin in this mode";

  // The main point itself leaves the group. The one that was merged into it stays where both were
  // and becomes a group of its own.
  palette.splitOut(0, kTop);
  EXPECT_EQ(placeOf(0), kTop);
  EXPECT_EQ(placeOf(2), QPointF(0.1, 0.2));
  EXPECT_EQ(palette.grouping(), PointMergeGrouping::singles({0, 2, 4}));

  palette.merge(2, 0);
  palette.merge(4, 0);
  EXPECT_TRUE(palette.path().isEmpty()) << "a single pin has no way to another";
}

TEST_F(WheelPaletteTest, PointsThatPeopleSeeAsOneAreOne) {
  // At a size of 400 the radius is 200 pixels, so 0.1 is 20 pixels. Slots 1 and 3 have no pins in
  // this mode and don't appear in the groups.
  const auto near = colorsAt({{0, 0}, {0, 0}, {0.1, 0}, {0, 0}, kBottom});
  palette.load(near, PointMode::Bracket);
  const PointMergeGrouping merged({{0, {0, 2}}, {4, {4}}});
  EXPECT_EQ(palette.grouping(), merged) << "20 pixels apart";

  WheelPalette unseen(standard);
  unseen.load(near, PointMode::Bracket);
  EXPECT_EQ(unseen.grouping(), PointMergeGrouping::singles({0, 2, 4}));
  // The grouping is made up for as soon as distances in pixels are known, without another load.
  unseen.setCanvas({.size = 400, .left = 0, .top = 0});
  EXPECT_EQ(unseen.grouping(), merged) << "now the wheel has a size";
}

TEST_F(WheelPaletteTest, KeepsWhatWasMergedByHand) {
  const auto colors = colorsAt({kTop, {0, 0}, kRight, {0, 0}, kBottom});
  // Slots 2 and 4 are far apart here, so only the given grouping can join them. Slot 2 then takes
  // the place of slot 4, the main one.
  palette.load(colors, PointMode::Bracket, PointMergeGrouping({{0, {0}}, {4, {2, 4}}}));
  EXPECT_EQ(placeOf(2), kBottom);
  // Slot 4 is no pin in Mirrored, so the whole grouping is dropped and the pins are judged by
  // distance again.
  palette.load(colors, PointMode::Mirrored, PointMergeGrouping({{0, {0}}, {4, {2, 4}}}));
  EXPECT_EQ(palette.grouping(), PointMergeGrouping::singles({0, 1, 2})) << "of other points";
}

TEST_F(WheelPaletteTest, ScatterSetsColorsFreeWhereTheyAre) {
  palette.applyPointMode(PointMode::Scatter);
  EXPECT_EQ(palette.pins().size(), 5);
  EXPECT_TRUE(palette.path().isEmpty());
  for (const int slot : {0, 2, 4}) {
    EXPECT_EQ(palette.pin(slot)->role, MarkerMergeRole::None);
  }
  EXPECT_EQ(placeOf(0), kTop);
  palette.movePoint(1, {0.2, 0.2});
  EXPECT_EQ(placeOf(1), QPointF(0.2, 0.2));
  // Slot 1 is derived again in this mode, so the place it was given while scattered is lost.
  palette.applyPointMode(PointMode::Bracket);
  EXPECT_EQ(palette.pins().size(), 3);
  EXPECT_NE(placeOf(1), QPointF(0.2, 0.2)) << "back on the line";
}

// Scattered, its pins lie apart, or nobody could take hold of one.
TEST_F(WheelPaletteTest, ALightOfOneColorKeepsItWhateverStyleIsTried) {
  const QPointF place(0.5, 0.3);
  const XyPoint color = standard.colorPointAtDisplayPoint(place).xy;
  palette.load(colorsAt(QList<QPointF>(5, place)), PointMode::Bracket);
  // The order leaves Scatter for both other modes and also goes from Mirrored straight to Bracket.
  // The five pins have to come together again each time, and their colour must not drift with the
  // places they had in between.
  for (const PointMode mode : {PointMode::Scatter, PointMode::Bracket, PointMode::Scatter,
                               PointMode::Mirrored, PointMode::Bracket}) {
    palette.applyPointMode(mode);
    EXPECT_EQ(palette.grouping().groups().size(), mode == PointMode::Scatter ? 5 : 1) << int(mode);
    for (const PickedColor& point : palette.wheelColorPoints()) {
      EXPECT_NEAR(point.xy().x, color.x, 1e-3) << int(mode);
      EXPECT_NEAR(point.xy().y, color.y, 1e-3) << int(mode);
    }
  }
}

TEST_F(WheelPaletteTest, FlippedTwiceAllIsAsBefore) {
  palette.merge(2, 0);
  const WheelPalette::State before = palette.state();
  // The result maps old slots to new ones and leaves out slot 2, which stays in the middle. The
  // group {0, 2} has to follow its main point and becomes {4, 2}.
  EXPECT_EQ(palette.flipOrientation(), (QMap<int, int>{{0, 4}, {4, 0}}));
  EXPECT_EQ(placeOf(0), kBottom);
  EXPECT_EQ(palette.grouping(), PointMergeGrouping({{0, {0}}, {4, {2, 4}}}));
  palette.flipOrientation();
  EXPECT_EQ(palette.grouping(), before.grouping);
  EXPECT_EQ(placeOf(0), kTop);

  palette.applyPointMode(PointMode::Scatter);
  // Scattered points have no order along a line, so there is nothing to flip and the map is empty.
  EXPECT_TRUE(palette.flipOrientation().isEmpty());
}

TEST_F(WheelPaletteTest, ALightWithOneColorHasOnePoint) {
  palette.load(colorsAt({kTop}), PointMode::Mirrored);
  EXPECT_EQ(palette.pins().size(), 1);
  // The mode would ask for three pins and two copies, but a light of one colour still gets exactly
  // one.
  palette.movePoint(0, kRight);
  expectColors({0x6526876A});
}

TEST_F(WheelPaletteTest, NothingChangesWithoutTheColorLibrary) {
  // The bridge is given a search path without the library, so no colour can be mapped.
  ColorBridge nothing{QStringList{QStringLiteral("/nowhere")}};
  WheelColors unknown(nothing, WheelKind::Standard);
  WheelPalette empty(unknown);
  QSignalSpy changes(&empty, &WheelPalette::changed);
  // The exception must leave the palette as it was: no half-loaded pins, and no signal that would
  // make listeners read them.
  EXPECT_ANY_THROW(empty.load({PaletteColorPoint()}, PointMode::Bracket));
  EXPECT_TRUE(empty.pins().isEmpty());
  EXPECT_TRUE(changes.isEmpty());
}

}  // namespace

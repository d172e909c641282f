/*
 * Checks the conversion between pixels of the page and wheel units, in which the centre is (0, 0)
 * and the rim has radius 1, the limiting of points to that disc, and the text keys that name one
 * colour of a light.
 */
#include "wheel_canvas_geometry.h"

#include <gtest/gtest.h>

#include <limits>

#include "picker_element_id.h"

TEST(WheelCanvasGeometry, TurnsPlacesOnThePageIntoPlacesOnTheWheelAndBack) {
  // The radius is 100 and the centre (200, 150), with y pointing down. (500, 550) therefore
  // becomes (300 / 100, 400 / 100) = (3, 4): the conversion itself doesn't clamp, or the way back
  // would lose the place.
  const WheelCanvasGeometry wheel{.size = 200, .left = 100, .top = 50};
  const struct {
    const char* what;
    QPointF onPage, onWheel;
  } cases[] = {
      {"the centre", {200, 150}, {0, 0}},
      {"the top", {200, 50}, {0, -1}},
      {"the right edge", {300, 150}, {1, 0}},
      {"beside the wheel", {500, 550}, {3, 4}},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(wheel.toWheelUnit(c.onPage), c.onWheel) << c.what;
    EXPECT_EQ(wheel.displayPointToCanvasOffset(c.onWheel), c.onPage) << c.what;
  }
}

TEST(WheelCanvasGeometry, KeepsPointsOnTheWheel) {
  const double nothing = std::numeric_limits<double>::quiet_NaN();
  EXPECT_EQ(clampToUnitDisk({0.6, -0.7}), QPointF(0.6, -0.7));
  // The length is 5, so both parts are divided by 5 and the direction stays.
  EXPECT_EQ(clampToUnitDisk({3, 4}), QPointF(0.6, 0.8));
  EXPECT_EQ(clampToUnitDisk({nothing, 0}), QPointF(0, 0));
  // A wheel without a size has no radius to divide by; its centre is the answer.
  const WheelCanvasGeometry noRoom{.size = 0, .left = 0, .top = 0};
  EXPECT_EQ(noRoom.toWheelUnit({20, 20}), QPointF(0, 0));
}

TEST(PickerElementKey, TellsAColorOfALightFromTheLight) {
  const ColorPickerElementId third{QStringLiteral("AA:BB:CC:DD:EE:FF"), 2};
  EXPECT_EQ(pickerElementKey(third), QStringLiteral("AA:BB:CC:DD:EE:FF:2"));
  EXPECT_EQ(parsePickerElementKey(pickerElementKey(third)), third);
  // A bare address must not pass for slot 1 of a shorter one, and slots outside 0 to 4 are
  // refused.
  for (const char* other : {"AA:BB:CC:DD:EE:01", "AA:BB:CC:DD:EE:FF:5", "AA:BB:CC:DD:EE:FF:-1",
                            "AA:BB:CC:DD:EE:FF:x", ":2", "lamp", ""}) {
    EXPECT_EQ(parsePickerElementKey(QString::fromLatin1(other)), std::nullopt) << other;
  }
}

/*
 * Checks the model that turns a layout of lights into pins on a disc and handles dragging,
 * merging, opening a merged pin and moving by keys. A test fills the layout with put, then drives
 * the model with press, move and release, or with carry and putDown for keys. Results are read
 * from the rows, from the groups and from the drops that the fixture records from the model's
 * signal. A drag ends by release, by cancel, or because its light disappears.
 */
#include "wheel_pin_model.h"

#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QTest>

namespace {

WheelElement element(const QString& light, int slot = 0) {
  return {.id = {light, slot}, .name = light, .lit = true, .color = Qt::red};
}

// A wheel of 200 pixels around (150, 150) with invented lights.
class PinsTest : public testing::Test {
 protected:
  PinsTest() {
    pins.setDisc({50, 50, 200, 200});
    QObject::connect(&pins, &WheelPinModel::dropped, &pins,
                     [this](QPointF place, const PointIds& target) {
                       drops.append({place, target});
                     });
  }

  // The layout grows with each call and is handed over whole, so earlier elements stay unless a
  // test clears the layout first.
  void put(const WheelElement& element, QPointF position, bool isActive = false) {
    layout.points.append(element);
    layout.positions.insert(element.id, position);
    if (isActive) layout.activeIds.insert(element.id);
    pins.setLayout(layout, "desk");
  }

  // Goes through the rows by identifier, as their order isn't fixed here. Without a match it gives
  // a default PinLook, so a comparison fails instead of crashing.
  PinLook pin(const QString& identifier) const {
    for (int row = 0; row < pins.rowCount(); ++row) {
      const auto look = pins.index(row).data(Qt::UserRole).value<PinLook>();
      if (look.identifier == identifier) return look;
    }
    return {};
  }

  // Held above its tip, as people do.
  void drag(QPointF from, const QList<QPointF>& way) {
    // The same offset is added to the press and to every move, so the points of a test are places
    // of the tip and not of the pointer.
    const QPointF grip(0, -20);
    EXPECT_TRUE(pins.press(from + grip));
    for (const QPointF& point : way) pins.move(point + grip);
  }

  struct Drop {
    QPointF place;
    PointIds target;
  };
  WheelLayout layout;
  WheelPinModel pins;
  QList<Drop> drops;
};

TEST_F(PinsTest, APinMergesWithWhatIsUpToThirtyPixelsAway) {
  const struct {
    const char* what;
    QPointF to;
    bool merges;
  } cases[] = {{"beside it", {140, 150}, true},
               {"at thirty", {130, 150}, true},
               {"at thirty-one", {129, 150}, false}};
  for (const auto& c : cases) {
    layout = {}, drops.clear();
    put(element("desk"), {80, 150}, true);
    put(element("shelf"), {160, 150});
    drag({80, 150}, {{90, 150}, c.to});
    EXPECT_EQ(pin("color_picker.pin.other.shelf:0.anticipating").opacity, c.merges ? 0.5 : 1)
        << c.what;
    pins.release();
    ASSERT_EQ(drops.size(), 1) << c.what;
    // A merged pin is dropped at the place of its target, not where it was let go.
    EXPECT_EQ(drops[0].place, c.merges ? QPointF(160, 150) : c.to) << c.what;
    EXPECT_EQ(drops[0].target.contains({"shelf", 0}), c.merges) << c.what;
    EXPECT_EQ(pins.groups().size(), c.merges ? 1 : 2) << c.what;
  }
}

TEST_F(PinsTest, WhatLayUnderThePinMergesOnlyAfterAReturn) {
  put(element("desk"), {150, 150}, true);
  // The two are 10 pixels apart from the start, within reach already, so distance alone can't
  // decide.
  put(element("shelf"), {160, 150});
  const struct {
    const char* what;
    QList<QPointF> way;
    bool merges;
  } cases[] = {{"a little aside", {{146, 150}, {145, 150}}, false},
               {"nearer by two", {{154, 150}, {158, 150}}, true},
               {"away and back by six", {{142, 150}, {148, 150}}, true},
               {"left for good", {{120, 150}, {135, 150}}, true}};
  for (const auto& c : cases) {
    drag({150, 150}, c.way);
    EXPECT_EQ(pin("color_picker.pin.other.shelf:0.anticipating").diameter == 60, c.merges)
        << c.what;
    // Cancelling puts the pin back, so every way begins at the same place, and it must not count
    // as a drop.
    pins.cancel();
    EXPECT_EQ(pins.positionOf({"desk", 0}), QPointF(150, 150)) << c.what;
  }
  EXPECT_TRUE(drops.isEmpty());
}

TEST_F(PinsTest, OneOfSeveralCanBeTakenOutOfItsPin) {
  for (const int slot : {0, 2, 4}) {
    WheelElement member = element("desk", slot);
    // The common key is what makes the three slots one pin.
    member.pinKey = "active:desk:0";
    put(member, {100, 150}, true);
  }
  EXPECT_EQ(pin("color_picker.pin.active.0").count, 3);
  pins.activate(0);
  ASSERT_TRUE(pins.opened());
  // The opened members lie 50 pixels from the centre of the disc, (150, 150), and not around their
  // pin at (100, 150): slot 0 above it and slot 4 to its right.
  EXPECT_EQ(pin("color_picker.pin.split.desk:0").place, QPointF(150, 100));
  EXPECT_EQ(pin("color_picker.pin.split.desk:4").place, QPointF(200, 150));

  QSignalSpy started(&pins, &WheelPinModel::dragStarted);
  // Taking hold of an opened member drags that slot alone and closes the ring; the other two stay
  // in their pin.
  drag({200, 150}, {{190, 160}});
  EXPECT_FALSE(pins.opened());
  EXPECT_EQ(pins.draggedElements(), PointIds({{"desk", 4}}));
  EXPECT_EQ(started.size(), 1);
  pins.cancel();
  EXPECT_EQ(pin("color_picker.pin.active.0").count, 3) << "back in its pin";

  pins.activate(0);
  EXPECT_TRUE(pins.press({230, 230}));  // Beside all pins.
  pins.release();
  EXPECT_FALSE(pins.opened());
}

TEST_F(PinsTest, TheArrowKeysPassOtherPinsAndEnterJoinsThem) {
  put(element("desk"), {100, 150}, true);
  put(element("shelf"), {160, 150});
  const auto walk = [this](QPointF step) {
    pins.carry(0, step);
    pins.putDown();
  };
  // 100 + 56 = 156 is 4 pixels from the shelf. That would merge in a drag, but with keys it is
  // only reported as reached. 40 further, at 196, it is 36 away and out of reach.
  walk({56, 0});
  EXPECT_EQ(pins.reached(), "shelf");
  walk({40, 0});
  EXPECT_EQ(pins.reached(), "");
  walk({-40, 0});
  EXPECT_EQ(pins.positionOf({"shelf", 0}), QPointF(160, 150));
  for (const Drop& drop : drops) EXPECT_TRUE(drop.target.isEmpty());

  // Joining takes a separate activation here, or nobody could walk past a pin with the keys.
  pins.activate(0);
  EXPECT_EQ(drops.last().target, PointIds({{"shelf", 0}}));
  ASSERT_EQ(pins.groups().size(), 1);
  pins.activate(0);
  ASSERT_TRUE(pins.opened());
  // Both share the place (160, 150) after joining, so a step of 4 leads to 164.
  walk({4, 0});
  EXPECT_EQ(pins.positionOf({"desk", 0}), QPointF(164, 150))
      << "from its colour, not from the ring";
}

TEST_F(PinsTest, ADragEndsOnceWhateverHappensToItsLight) {
  put(element("desk"), {100, 150}, true);
  put(element("shelf"), {200, 150});
  QSignalSpy cancelled(&pins, &WheelPinModel::dragCancelled);

  drag({100, 150}, {{120, 150}});
  put(element("lamp"), {150, 60});
  // The new layout still has the desk at (100, 150), but the place under the pointer wins while
  // the drag lasts.
  EXPECT_EQ(pins.positionOf({"desk", 0}), QPointF(120, 150)) << "news doesn't move it";

  layout.points.removeFirst();
  layout.positions.remove({"desk", 0});
  pins.setLayout(layout, "shelf");
  EXPECT_FALSE(pins.carrying());
  // The pointer is still down when the light is gone, so its later events must neither drop nor
  // cancel anything.
  pins.move({130, 150});
  pins.release();
  // The signal comes through the event loop, so the count is only meaningful after waiting.
  EXPECT_TRUE(QTest::qWaitFor([&] { return !cancelled.isEmpty(); }));
  EXPECT_EQ(cancelled.size(), 1);

  // A listener may refuse the light to which the pin belongs.
  QObject::connect(&pins, &WheelPinModel::pinsSelected, &pins, [this] { pins.cancel(); });
  drag({150, 60}, {{150, 70}});
  EXPECT_FALSE(pins.carrying());
  EXPECT_EQ(cancelled.size(), 2);
  EXPECT_TRUE(drops.isEmpty());
}

TEST_F(PinsTest, PinsStayOnTheDiscAndKeepTheirRows) {
  put(element("shelf"), {200, 150});
  put(element("desk"), {100, 150}, true);
  QSignalSpy removed(&pins, &WheelPinModel::rowsRemoved);
  drag({100, 150}, {{150, -500}});
  // The direction from the centre is kept and the distance cut to the radius of 100: straight up
  // from (150, 150) is (150, 50).
  EXPECT_EQ(pin("color_picker.pin.active.0").place, QPointF(150, 50));
  pins.release();
  // A removed row would destroy the item that a view shows for the pin, in the middle of a
  // gesture.
  EXPECT_TRUE(removed.isEmpty());
}

}  // namespace

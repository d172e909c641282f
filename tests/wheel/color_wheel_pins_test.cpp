/*
 * Works the pins as a person with a pointer would: press on the head of a pin, move in small
 * steps, release, and see which lights joined, parted or changed colour. ColorWheelPins sits on
 * top of the wheel and the session's coordinator, so the lights are placed first, then the picker
 * is opened, and the pins are built last and given up before the picker closes. Pins are found by
 * identifier in the list model, and their distances in pixels decide what a drop means.
 */
#include "color_wheel_pins.h"

#include "picker_at_home.h"

namespace {

// A person with a pointer on the wheel of an open picker.
class ColorWheelPinsTest : public PickerAtHome {
 protected:
  void open(int light) {
    PickerAtHome::open(light);
    pins =
        std::make_unique<ColorWheelPins>(wheel, session->coordinator(), home.devices, home.status);
    // The disc has a radius of 200 pixels, so a display point of 0.5 lies 100 pixels from the
    // centre.
    pins->setDisc({10, 60, 400, 400});
    settle();
  }
  void SetUp() override {
    place(strip, {0, 0});
    place(bulb, {0.5, 0});
  }
  void TearDown() override { pins.reset(); }

  void place(int light, QPointF displayPoint) {
    // The strip has five colours and so needs five points, a bulb one.
    place(light, QList<QPointF>(light == strip ? 5 : 1, displayPoint));
  }
  void place(int light, const QList<QPointF>& displayPoints) {
    QList<PickedColor> colors;
    for (const QPointF& place : displayPoints) {
      colors << PickedColor::create(bridge.mapper.pickerDisplayPointToXy(place), place,
                                    bridge.mapper.pickerDisplayPointToDisplayColor(place),
                                    QStringLiteral("standard"));
    }
    lights[light]->setColors(colors);
    lights[light]->confirmLightMode(LightMode::Color);
    settle();
  }
  const PinLook* pinOf(const QString& identifier) const {
    for (int row = 0; row < pins->rowCount(); ++row) {
      const auto pin = pins->data(pins->index(row), Qt::UserRole).value<PinLook>();
      // The pointer leads to a single copy that the next call overwrites, so whoever needs two
      // pins must copy what they want from the first. It is null if no pin has that identifier.
      if (pin.identifier == identifier) return &(found = pin);
    }
    return nullptr;
  }
  // Takes the pin by its head, and moves it by so much.
  void carry(const QString& identifier, QPointF way) {
    const PinLook* pin = pinOf(identifier);
    ASSERT_TRUE(pin) << qPrintable(identifier);
    // A chosen pin stands above the place that it marks, its head three quarters of a diameter
    // higher; any other is taken at the place itself.
    const QPointF head = pin->place - QPointF(0, pin->chosen ? 0.75 * pin->diameter : 0);
    ASSERT_TRUE(pins->press(head));
    // Ten steps of 16 ms, the last exactly at the goal. The pin stays in the hand until drop, so a
    // test can look at it in mid-air.
    for (int step = 1; step <= 10; ++step) {
      pins->move(head + way * step / 10);
      home.clock.advance(std::chrono::milliseconds(16));
    }
  }
  void drop() {
    pins->release();
    settle();
  }
  QString other(int light, int slot = 0) const {
    return "color_picker.pin.other." + pickerElementKey({lights[light]->deviceId(), slot});
  }

  std::unique_ptr<ColorWheelPins> pins;
  mutable PinLook found;
};

const QString active = QStringLiteral("color_picker.pin.active.0");

TEST_F(ColorWheelPinsTest, LightsJoinWhenTheirPinsMeet) {
  open(bulb);
  // From 100 pixels to 31 from the strip's pins, which lie in the centre. The carry by 70 further
  // down ends at 30, and that is near enough.
  carry(active, {-69, 0});
  drop();
  EXPECT_EQ(picker().selectedDevices().size(), 1) << "31 pixels are too far";
  carry(active, {-1, 0});
  carry(active, {0, 0});
  drop();
  place(bulb, {0.5, 0});
  carry(active, {-70, 0});
  drop();
  EXPECT_EQ(picker().selectedDevices(), (DeviceList{lights[bulb], lights[strip]}));

  // Far beyond the rim, so the shared pin ends at its right edge, and both lights with it.
  carry(active, {500, 0});
  drop();
  expectGlow(bulb, {0x6526876A});
  expectGlow(strip, {0x6526876A, 0x6526876A, 0x6526876A, 0x6526876A, 0x6526876A});
}

// Lights that show the same scene have their pins in the same places. Whoever drops a pin on
// another of the same strip doesn't mean what lies hidden below.
TEST_F(ColorWheelPinsTest, NoLightJoinsFromBelowAnotherPinOfTheSameStrip) {
  const struct {
    const char* what;
    PointMode mode;
    double bulbAt, droppedAt;  // In pixels from the strip's first pin.
    bool stripMerges, bulbJoins;
  } cases[] = {
      {"exactly below", PointMode::Bracket, 0, -2, true, false},
      {"exactly below, where the strip's own don't merge", PointMode::Scatter, 0, -2, false, false},
      {"nearer than the strip's own", PointMode::Bracket, 8, 6, true, false},
      {"nearer, where they don't merge", PointMode::Scatter, 8, 6, false, false},
      {"in sight beside it", PointMode::Scatter, 24, 22, false, true},
      {"in sight, but not meant", PointMode::Scatter, 24, 2, false, false}};
  for (const auto& c : cases) {
    // The strip's other pins lie 100 pixels or more from the first, so just that one and the
    // bulb's are within reach of the drop. With the bulb at 8 and the drop at 6, the bulb is 2
    // pixels away and the strip's pin 6, yet the strip's own counts.
    place(strip, {{0, 0}, {0, -0.6}, {-0.5, 0}, {0.6, 0}, {0, 0.6}});
    place(bulb, {c.bulbAt / 200, 0});
    open(strip);
    wheel->setPointMode(c.mode);
    settle();
    const QString before = glowOf(bulb);
    // Copied before pinOf is called again, as that call replaces the pin it points to.
    const QPointF from = pinOf("color_picker.pin.active.4")->place;
    carry("color_picker.pin.active.4", pinOf(active)->place + QPointF(c.droppedAt, 0) - from);
    // Shown while the pin is still held, so it has to be checked before the drop.
    EXPECT_EQ(pinOf(active + ".anticipating") != nullptr, c.stripMerges) << c.what;
    drop();
    EXPECT_EQ(picker().selectedDevices().size(), c.bulbJoins ? 2 : 1) << c.what;
    EXPECT_EQ(wheel->palette()->grouping().anchorOf(4) == 0, c.stripMerges) << c.what;
    // Holds even where the bulb joins: the pin that is dropped takes over the colour it meets.
    EXPECT_EQ(glowOf(bulb), before) << c.what;
    // The pins work on the wheel and session that close ends, so they go first.
    pins.reset();
    close();
  }
}

TEST_F(ColorWheelPinsTest, AStripKeepsItsColorsWhenABulbJoinsAndParts) {
  place(strip, {{0, 0}, {0, 0.6}, {-0.5, 0}, {0.2, 0.7}, {-0.5, -0.6}});
  open(bulb);
  const QByteArray before = lamp(strip).glow().colors;
  // Ends 20 pixels from the strip's first colour and far from its others. The bulb takes that
  // colour, and all five of the strip stay.
  carry(active, {-80, 0});
  drop();
  ASSERT_EQ(picker().selectedDevices(), (DeviceList{lights[bulb], lights[strip]}));
  EXPECT_EQ(glowOf(bulb), glowOf(strip));
  EXPECT_EQ(lamp(strip).glow().colors.toHex(), before.toHex());

  // A press and release without a move opens the shared pin, and each colour in it gets a split
  // pin that can be carried away.
  pins->press(pinOf(active)->place - QPointF(0, 36));
  pins->release();
  carry("color_picker.pin.split." + pickerElementKey({lights[bulb]->deviceId(), 0}), {90, 90});
  drop();
  EXPECT_NE(glowOf(bulb), glowOf(strip));
  EXPECT_EQ(lamp(strip).glow().colors.toHex(), before.toHex());
}

TEST_F(ColorWheelPinsTest, ALightThatIsOffIsNotWokenByAPinBesideItsOwn) {
  lamp(strip).operate({light_command::Power, QByteArray(1, 0)});
  open(bulb);
  // The same way as in the test above, where the strip joined; what differs is that it is off.
  carry(active, {-80, 0});
  drop();
  EXPECT_EQ(picker().selectedDevices(), DeviceList{lights[bulb]});
  EXPECT_FALSE(lamp(strip).glow().on);
}

// Whoever colours the one may know nothing of the other, which is in another room.
TEST_F(ColorWheelPinsTest, ALightThatIsOffSharesNoPin) {
  constexpr int floorLamp = 4;
  place(floorLamp, {0.5, 0});
  lamp(floorLamp).operate({light_command::Power, QByteArray(1, 0)});
  open(strip);
  // The identifier names the bulb alone. If the dark lamp in the same place shared the pin, its
  // key would be part of it and this one wouldn't be found.
  carry(other(bulb), {0, 90});
  drop();
  EXPECT_EQ(picker().selectedDevices(), DeviceList{lights[bulb]});
  EXPECT_FALSE(lamp(floorLamp).glow().on);
}

TEST_F(ColorWheelPinsTest, ALightThatIsPutOutLeavesThePinThatItShared) {
  constexpr int floorLamp = 4;
  // Once the active light and once the one that follows it. When the active one goes out, the
  // other has to take its place, so the active pin carried below belongs to whichever is still
  // lit.
  for (const int putOut : {int(bulb), floorLamp}) {
    const int other = putOut == bulb ? floorLamp : int(bulb);
    place(bulb, {0.5, 0});
    place(floorLamp, {0.5, 0});
    open(strip);
    picker().selectDevices({lights[bulb], lights[floorLamp]}, lights[bulb]);
    settle();
    lamp(putOut).operate({light_command::Power, QByteArray(1, 0)});
    settle();
    EXPECT_EQ(picker().selectedDevices(), DeviceList{lights[other]});
    carry(active, {0, 90});
    drop();
    EXPECT_FALSE(lamp(putOut).glow().on);
    // Lit again, as the next round needs both.
    lamp(putOut).operate({light_command::Power, QByteArray(1, 1)});
    pins.reset();
    close();
  }
}

TEST_F(ColorWheelPinsTest, AnotherLightIsTakenByItsPin) {
  open(bulb);
  // All the strip's colours lie in the centre, so slots 0, 2 and 4 share one pin, whose identifier
  // joins their keys. Taking hold of it makes the strip active before it is dropped.
  carry(other(strip, 0) + "+" + pickerElementKey({lights[strip]->deviceId(), 2}) + "+" +
            pickerElementKey({lights[strip]->deviceId(), 4}),
        {0, 500});
  EXPECT_EQ(picker().activeDevice(), lights[strip]);
  drop();
  expectGlow(strip, {0x27DF2575, 0x27DF2575, 0x27DF2575, 0x27DF2575, 0x27DF2575});
}

TEST_F(ColorWheelPinsTest, AColourIsTakenOutOfAMergedPin) {
  open(strip);
  const auto tap = [&] {
    pins->press(pinOf(active)->place - QPointF(0, 36));
    pins->release();
  };
  tap();
  ASSERT_TRUE(pins->opened());
  pins->cancel();
  EXPECT_FALSE(pins->opened());
  tap();
  const QString third =
      "color_picker.pin.split." + pickerElementKey({lights[strip]->deviceId(), 2});
  // Only the third colour leaves; the first and the fifth stay merged where they were, and the
  // opened pin closes with the drop.
  carry(third, {500, 0});
  drop();
  EXPECT_FALSE(pins->opened());
  EXPECT_EQ(wheel->palette()->grouping(), PointMergeGrouping({{0, {0, 4}}, {2, {2}}}));
  EXPECT_EQ(wheel->palette()->pin(0)->point.displayPoint, QPointF(0, 0));
  expectPinsTellTheTruth();
}

TEST_F(ColorWheelPinsTest, APinGoesBackWhenItsLightIsLost) {
  open(bulb);
  const QPointF home = pinOf(active)->place;
  carry(active, {50, 50});
  lamp(bulb).unplug();
  settle();
  EXPECT_FALSE(pins->carrying());
  EXPECT_EQ(picker().gestureOwner(), nullptr);
  // The pointer lets go after the loss has already ended the gesture, and this late release must
  // change nothing.
  pins->release();
  lamp(bulb).plugIn();
  this->home.clock.advance(std::chrono::minutes(1));
  EXPECT_EQ(pinOf(active)->place, home);
  EXPECT_EQ(lamp(bulb).glow().mode, SimulatedLamp::Mode::White) << "as after any power cut";
}

TEST_F(ColorWheelPinsTest, TheKeyboardMovesAPinToo) {
  open(bulb);
  int row = 0;
  while (pins->data(pins->index(row), Qt::UserRole).value<PinLook>().identifier != active) ++row;
  // The keyboard names a row and needs no press. The pin stays lifted between steps, which add up
  // until putDown: from 100 pixels to 120, and then out to the rim.
  pins->carry(row, {20, 0});
  pins->carry(row, {500, 0});
  pins->putDown();
  settle();
  expectGlow(bulb, {0x6526876A});
}

}  // namespace

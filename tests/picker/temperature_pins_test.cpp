/*
 * Checks the page on which the whites of lights are chosen, from the conversion between kelvin and
 * position up to what simulated lamps receive. The fixture opens a picker session for one light
 * and sets the controller and the pin model on top of it; a test then presses, moves and releases
 * pins in pixels, lets the home settle, and reads the pins, the selection and the lights. Much of
 * it is about when a pin joins the lights it is dropped on.
 */
#include "picker_at_home.h"
#include "temperature_pin_model.h"

using namespace std::chrono_literals;

namespace {

// Position 0 is the warmest white and 1 the coldest, with even steps in 1,000,000 / kelvin. For
// 2700 between 1000 and 6500 that is (1000 - 370.4) / (1000 - 153.8), about 0.744. Whites outside
// the range are held at its ends, and a range of a single white, which would divide by zero, gives
// the middle.
TEST(PickerPosition, IsEvenInMired) {
  const struct {
    const char* what;
    int kelvin, minimum, maximum;
    double position;
  } cases[] = {{"of a light without a range", 2700, 1000, 6500, 0.7442},
               {"the warmest", 1000, 1000, 6500, 0},
               {"warmer than it can be", 1500, 2000, 6500, 0},
               {"colder than it can be", 10000, 1000, 6500, 1},
               {"a light with one white", 3000, 3000, 3000, 0.5}};
  for (const auto& c : cases) {
    EXPECT_NEAR(kelvinToPickerPosition(c.kelvin, c.minimum, c.maximum), c.position, 1e-4) << c.what;
  }
  // Halfway between 1000 and 153.8 mired lies 576.9, which is 1733 kelvin and far from the mean of
  // the two temperatures.
  EXPECT_EQ(kelvinFromPickerPosition(0.5, 1000, 6500), 1733);
  EXPECT_EQ(kelvinFromPickerPosition(0.5, 3000, 3000), 3000);
}

class TemperaturePinsTest : public PickerAtHome {
 protected:
  ~TemperaturePinsTest() override { pins.reset(); }

  void openWhites(int light) {
    open(light);
    white = makeController<TemperaturePickerController>(session->coordinator(), session->writes(),
                                                        registry, home.status, home.services);
    container.put(white);
    pins = std::make_unique<TemperaturePinModel>(white, home.devices, home.status, bridge);
    // The disc has its centre at (250, 250) and reaches from 50 to 450 both ways. The positions
    // written out in the tests depend on this.
    pins->setDisc({50, 50, 400, 400});
    settle();
  }

  PinLook pin(const QString& identifier) const {
    for (int row = 0; row < pins->rowCount(); ++row) {
      const auto look = pins->index(row).data(Qt::UserRole).value<PinLook>();
      if (look.identifier == identifier) return look;
    }
    // A name that is not found gives a default look, so a test that needs the pin has to check
    // something in it.
    return {};
  }
  PinLook activePin() const { return pin(QStringLiteral("color_picker.pin.active")); }

  void pickUp(const PinLook& look) {
    // A chosen pin is gripped 20 pixels above its place, any other at the place itself.
    grip = look.place - QPointF(0, look.chosen ? 20 : 0);
    from = look.place;
    ASSERT_TRUE(pins->press(grip));
  }
  // Keeps the distance between hand and pin, so that to is where the pin goes. With a chosen pin
  // at (250, 250) and a target of (250, 450), the hand moves from (250, 230) to (250, 430).
  void carry(QPointF to) { pins->move(to + grip - from); }
  void carryAndDrop(const PinLook& look, QPointF to) {
    pickUp(look);
    carry(from + QPointF(0, 10));  // A hand that moves by a single pixel only taps.
    carry(to);
    pins->release();
    settle();
  }
  QStringList selected() {
    QStringList names;
    for (const auto& light : picker().selectedDevices()) names.append(light->name());
    return names;
  }

  std::shared_ptr<TemperaturePickerController> white;
  std::unique_ptr<TemperaturePinModel> pins;
  QPointF from, grip;
};

TEST_F(TemperaturePinsTest, ThePinReachesTheWarmestAndTheColdestWhite) {
  const struct {
    int light;
    const char *coldest, *warmest;
  } cases[] = {{whiteLamp, "1964", "0a8c"}, {bulb, "1964", "07d0"}};
  for (const auto& c : cases) {
    openWhites(c.light);
    const auto lastWhite = [&] {
      const LightFrame& last = heard[lamp(c.light).address()].last();
      EXPECT_EQ(last.command, 0x0004);
      return last.payload.toHex();
    };
    // Far outside the disc on purpose: the pin must stop at the edge, at 450, and the light must
    // get the last white it can show.
    carryAndDrop(activePin(), {250, 900});
    EXPECT_EQ(lastWhite(), c.coldest);
    EXPECT_EQ(activePin().place, QPointF(250, 450));
    carryAndDrop(activePin(), {250, -900});
    EXPECT_EQ(lastWhite(), c.warmest);
    // Taken down from the top: the pin model uses the controller, and the controller uses the
    // session that close ends.
    pins.reset();
    white.reset();
    close();
  }
}

TEST_F(TemperaturePinsTest, DotsInOnePlaceThrowOneShadow) {
  for (const auto& light : std::as_const(lights)) light->selectTemperatureMode(4000);
  settle();
  const QList red{home.services.pickedColorFromXy({0.6, 0.3})};
  for (const auto& light : std::as_const(lights)) light->setColors(red);  // Whites share a dot.
  settle();
  openWhites(bulb);
  int dots = 0, shadows = 0;
  for (int row = 0; row < pins->rowCount(); ++row) {
    const auto look = pins->index(row).data(Qt::UserRole).value<PinLook>();
    if (look.chosen) continue;
    ++dots;
    shadows += look.shadowed;
  }
  // Without at least two dots, a single shadow would say nothing about sharing.
  EXPECT_GT(dots, 1);
  EXPECT_EQ(shadows, 1);
}

TEST_F(TemperaturePinsTest, ALightTakesAWhiteThatHasNotToldWhichItKnows) {
  QStringList refused;
  // Declared after the list it fills, so that it goes first and ends the connection while the list
  // still exists.
  QObject listener;
  QObject::connect(&home.services, &LightServices::changeRefused, &listener,
                   [&](const QString& id) { refused << id; });
  constexpr int floorLamp = 4;
  const struct {
    const char* what;
    int light;
    int warmest;
  } cases[] = {{"tells them when it is asked", bulb, 2000},
               {"tells its white alone", floorLamp, 1000}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // It has shown only colours since it came.
    home.devices.removeDevice(lights[c.light]);
    settle();
    lamp(c.light).operate({0x0003, QByteArray::fromHex("500d5439")});
    // The light was removed and is met again as a new object, which replaces the old one in
    // lights. Otherwise it would still remember its range from before.
    lights[c.light] = home.know(lamp(c.light));
    home.clock.advance(20s);
    ASSERT_FALSE(lights[c.light]->temperatureMaximum());

    openWhites(c.light);
    white->beginDrag();
    white->drag({0.5, 0.9});
    // The controller takes positions as shares of the disc, with 0 at the top as the warmest end.
    white->drag({0.5, 0});
    white->endDrag();
    home.clock.advance(5s);
    // Asks the lamp itself what it shows; the line for colorTemperature below asks what the
    // application believes. Both must agree.
    EXPECT_EQ(lamp(c.light).glow().mode, SimulatedLamp::Mode::White);
    EXPECT_EQ(lamp(c.light).glow().kelvin, c.warmest);
    EXPECT_EQ(lights[c.light]->colorTemperature(), c.warmest);
    EXPECT_EQ(refused, QStringList());
    pins.reset();
    white.reset();
    close();
  }
}

TEST_F(TemperaturePinsTest, LightsAreJoinedByDroppingAndPartedInTheRing) {
  openWhites(whiteLamp);
  lights[bulb]->storeLightMode(LightMode::Temperature);
  lights[bulb]->storeColorTemperature(6000);
  settle();
  const QString id = "color_picker.pin.other." + lights[bulb]->deviceId();
  const QPointF other = pin(id).place;

  // Shows the limit from both sides: dropped 31 pixels away the pin stays alone, dropped 30 pixels
  // away it joins.
  carryAndDrop(activePin(), other + QPointF(31, 0));
  EXPECT_EQ(selected().size(), 1);
  lights[bulb]->storePower(false);
  carryAndDrop(activePin(), other + QPointF(30, 0));
  EXPECT_EQ(selected().size(), 1) << "it would be woken";
  lights[bulb]->storePower(true);
  // The pin already lies 30 pixels away, so it is first taken to 60 and then comes within reach
  // anew.
  carryAndDrop(activePin(), other + QPointF(60, 0));
  carryAndDrop(activePin(), other + QPointF(30, 0));
  EXPECT_EQ(selected().size(), 2);
  EXPECT_EQ(activePin().count, 2);
  EXPECT_EQ(activePin().place.x(), 250) << "it snaps to the middle";
  EXPECT_EQ(lights[bulb]->colorTemperature(), lights[whiteLamp]->colorTemperature());

  // A tap opens the ring; the second light leaves it.
  pickUp(activePin());
  pins->release();
  const PinLook member = pin("color_picker.pin.split." + lights[bulb]->deviceId());
  ASSERT_EQ(member.iconNumber, lights[bulb]->iconCode());
  // Dropped away from the others, the member leaves them and becomes the only selected light.
  carryAndDrop(member, {250, 150});
  EXPECT_EQ(selected(), QStringList{lights[bulb]->name()});
}

TEST_F(TemperaturePinsTest, ALightMayLieBesideTheOthersWithoutJoiningThem) {
  openWhites(whiteLamp);
  const QPointF shared = activePin().place;  // All lights begin with the same white.
  // A pin that starts on top of others does not join them while it stays near. After 19 pixels a
  // return to 0 still joins nothing, but after 20 it counts as having left, and the same return
  // joins.
  for (const int beside : {10, 19, 10, 3, 0, 20}) {
    carryAndDrop(activePin(), shared + QPointF(0, beside));
    EXPECT_EQ(selected().size(), 1) << beside;
    EXPECT_NEAR(activePin().place.y(), shared.y() + beside, 1);
  }
  carryAndDrop(activePin(), shared);
  EXPECT_GT(selected().size(), 1) << "it was brought back";
}

TEST_F(TemperaturePinsTest, ALightThatIsOffSharesNoPin) {
  const auto lightsWithBulb = [&] {
    for (int row = 0; row < pins->rowCount(); ++row) {
      const auto look = pins->index(row).data(Qt::UserRole).value<PinLook>();
      if (look.lights.contains(lights[bulb]->name())) return look.count;
    }
    // No pin names the light. The 0 fails both checks below, so a missing pin is not taken for a
    // pin of its own.
    return 0;
  };
  openWhites(whiteLamp);
  EXPECT_GT(lightsWithBulb(), 1);
  lights[bulb]->storePower(false);
  settle();
  EXPECT_EQ(lightsWithBulb(), 1) << "whoever takes the pin would wake it";
}

TEST_F(TemperaturePinsTest, ALightThatIsWarmerThanTheOtherCanBeKeepsItsWhite) {
  openWhites(bulb);
  carryAndDrop(activePin(), {250, -900});
  pins.reset();
  white.reset();
  close();
  openWhites(whiteLamp);
  carryAndDrop(activePin(), {250, -900});
  // Joined lights share one white, so joining here would take the bulb away from its 2000 kelvin.
  EXPECT_EQ(selected().size(), 1);
  EXPECT_EQ(lights[bulb]->colorTemperature(), 2000);
}

TEST_F(TemperaturePinsTest, AnArrowKeyOnAnotherLightsPinGoesOnFromItsWhite) {
  lights[bulb]->storeLightMode(LightMode::Temperature);
  lights[bulb]->storeColorTemperature(3000);
  openWhites(whiteLamp);
  const QString key = lights[bulb]->deviceId();
  int row = 0;
  while (pins->index(row).data(Qt::UserRole).value<PinLook>().key != key) ++row;
  // This is the model's own carry, which takes a row and a distance. One pixel down may change the
  // white only a little; a start from the selected light's white would end far from 3000.
  ASSERT_TRUE(pins->carry(row, {0, 1}));
  pins->putDown();
  settle();
  EXPECT_NEAR(*lights[bulb]->colorTemperature(), 3000, 60);
}

TEST_F(TemperaturePinsTest, TheArrowKeysPassOtherLightsAndEnterJoinsThem) {
  openWhites(whiteLamp);
  lights[bulb]->storeLightMode(LightMode::Temperature);
  lights[bulb]->storeColorTemperature(6000);
  settle();
  int row = 0;
  while (pins->index(row).data(Qt::UserRole).value<PinLook>().key != activePin().key) ++row;
  const QPointF other = pin("color_picker.pin.other." + lights[bulb]->deviceId()).place;
  // The distance puts the pin exactly on the other one, where a drop by hand would join them. With
  // the keys it only reports the light it has reached, and activate does the joining.
  pins->carry(row, other - activePin().place);
  pins->putDown();
  settle();
  EXPECT_EQ(selected(), QStringList{lights[whiteLamp]->name()});
  EXPECT_EQ(pins->reached(), lights[bulb]->name());
  pins->activate(row);
  settle();
  EXPECT_EQ(selected().size(), 2);
}

TEST_F(TemperaturePinsTest, ACancelledDragOfAnotherLightPutsTheSelectionBack) {
  openWhites(whiteLamp);
  lights[bulb]->storeLightMode(LightMode::Temperature);
  lights[bulb]->storeColorTemperature(6000);
  settle();
  const QStringList before = selected();
  pickUp(pin("color_picker.pin.other." + lights[bulb]->deviceId()));
  carry({250, 200});
  // Carrying another light's pin selects that light at once, before the drop, which is why cancel
  // has a selection to restore.
  EXPECT_EQ(selected(), QStringList{lights[bulb]->name()});
  EXPECT_EQ(activePin().place, QPointF(250, 200));
  pins->cancel();
  EXPECT_EQ(selected(), before);
  EXPECT_FALSE(pins->carrying());

  // A light that is lost takes its drag with it.
  pickUp(activePin());
  carry({250, 200});
  home.devices.removeDevice(lights[whiteLamp]);
  EXPECT_FALSE(pins->carrying());
  // The hand goes on moving and lets go after the light is gone; neither call may bring the drag
  // back or fail.
  carry({250, 250});
  pins->release();
}

}  // namespace

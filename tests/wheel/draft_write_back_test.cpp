/*
 * Drives the colour and the white writer against simulated lights, and judges them by the frames
 * that reach a lamp, by how it glows and by what its light object stores. Time stands still except
 * where a test advances the clock, so a slow answer is staged by setting a lamp's writeTime before
 * the write. A value goes through the shared session and the write queues to the lamp; the flag
 * behind it tells whether the hand has let go. Both writers get the same session and registry, so
 * they meet in the same lights.
 */
#include <gtest/gtest.h>

#include "color_write_back_coordinator.h"
#include "command_requests.h"
#include "lights_at_home.h"
#include "reactive_ble_facade.h"
#include "temperature_write_back.h"

using namespace std::chrono_literals;

namespace {

// Fills all slots with one colour. Since y stays at 0.3, x alone tells the colours of a test
// apart.
QList<PickedColor> colors(double x, int count = 5) {
  return QList<PickedColor>(count, PickedColor::create({x, 0.3}, {x, 0}, Qt::red));
}

// A page that colours the lights of a simulated home.
class WriteBackTest : public testing::Test {
 protected:
  // The listeners are connected before the reconnects start, and the 20 seconds let the
  // connections settle. The strip is then put into colour mode, so that the tests begin from a
  // known state.
  WriteBackTest() {
    for (const auto& lamp : home.plugin->lights()) {
      lights << home.know(*lamp);
      QObject::connect(lamp.get(), &SimulatedLight::bytesTravelled, &listener,
                       [this, light = lamp.get()](bool toTheLight, const QByteArray& bytes) {
                         // Bytes that don't open as a frame are passed over, and so is what a lamp
                         // sends back.
                         const auto frame = LightFrame::open(bytes);
                         if (toTheLight && frame) heard[light] << *frame;
                       });
    }
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(20s);
    lights[strip]->confirmLightMode(LightMode::Color);
    // Frames from connecting would otherwise be counted among those that a test causes.
    heard.clear();
  }
  // Runs before any member is destroyed, so writes that end within these 30 seconds still find the
  // lights and queues they work on.
  ~WriteBackTest() override { home.clock.advance(30s); }

  SimulatedLight& lamp(int index) { return home.plugin->light(index); }
  // Moves the pin every 50 ms, and lets go at the end.
  void drag(const DeviceList& pinned, Clock::Milliseconds time) {
    // The moves begin at x = 0.1 and grow by 0.005 each: 100 ms give 0.1 and 0.105, and a whole
    // second ends at 0.195. None of them reaches the 0.5 of the drop, so the last colour can't be
    // mistaken for a move. With a time of 0 the loop is skipped and the drop is all that is
    // written. The clock doesn't advance after the drop, so a test can step in before it is
    // answered.
    for (auto moved = 0ms; moved < time; moved += 50ms) {
      ColorWriteBackCoordinator::LightColors picked;
      for (const auto& light : pinned) picked << std::pair(light, colors(0.1 + moved / 1ms * 1e-4));
      wheel.writeDevices(picked, false);
      home.clock.advance(50ms);
    }
    ColorWriteBackCoordinator::LightColors dropped;
    for (const auto& light : pinned) dropped << std::pair(light, colors(0.5));
    wheel.writeDevices(dropped, true);
  }
  QStringList commandsTo(int index) {
    QStringList codes;
    for (const LightFrame& frame : heard[&lamp(index)]) {
      // Four hexadecimal digits, so command 3 reads "0003".
      codes << QString::number(frame.command, 16).rightJustified(4, u'0');
    }
    return codes;
  }
  bool shows(int index, double x) {
    // Compares the first colour alone, which works for a lamp with one colour as well as for one
    // with five.
    return lamp(index).glow().colors.startsWith(encodeBleXyColor({x, 0.3}));
  }

  // One number finds both the simulated lamp and its light object, because the list of lights is
  // filled in the order of the plugin's lamps.
  enum { strip, bulb, whiteLamp };
  LightsAtHome home;
  DeviceList lights;
  QHash<const SimulatedLight*, QList<LightFrame>> heard;
  // From here on the members are built from those above them, so their order of declaration
  // matters: the writer needs the queues, the session needs registry and writer, and both
  // write-backs need the session.
  LightRegistry registry{home.devices, home.status};
  ReactiveBleFacade queues{std::make_unique<ReactiveBlePlatform>(), home.clock};
  DeviceColorWriter writer{queues};
  std::shared_ptr<ColorWriteSession> session =
      std::make_shared<ColorWriteSession>(registry, writer);
  ColorWriteBackCoordinator wheel{session, registry, home.status, home.services};
  TemperatureWriteBack white{session, registry, home.status, home.services};
  // Declared last and therefore destroyed first, which cuts the connections made in its name
  // before the list of heard frames goes.
  QObject listener;
};

// The drag offers 21 colours, 20 moves and the drop, while a write takes 200 ms. No more than
// seven such writes can finish in the 1450 ms until the check, so values in between have to be
// skipped, yet the drop must not be.
TEST_F(WriteBackTest, ASlowLightHearsTheNewestColorAndAlwaysTheLast) {
  lamp(strip).faults.writeTime = 200ms;
  drag({lights[strip]}, 1s);
  EXPECT_FALSE(wheel.isIdle());
  // Taken while a write is still under way, so that it has something to wait for.
  const QFuture<void> idle = wheel.whenIdle();
  // Long enough for a write that has just begun and for the last one after it: twice 200 ms, and a
  // little more.
  home.clock.advance(450ms);
  EXPECT_TRUE(shows(strip, 0.5));
  EXPECT_TRUE(idle.isFinished() && wheel.isIdle());
  EXPECT_LE(commandsTo(strip).count("0003"), 7);
  EXPECT_EQ(lights[strip]->pickedColors(), colors(0.5));
}

// Compares the whole list of commands, so both their order and the absence of further ones count.
// Sent the other way round, the light would come on in its old colour.
TEST_F(WriteBackTest, ALightThatWasOffIsColoredFirstAndThenSwitchedOn) {
  spawn(lights[strip]->setPower(false), "[Test]");
  home.clock.advance(1s);
  heard.clear();
  drag({lights[strip]}, 0ms);
  home.clock.advance(1s);
  EXPECT_EQ(commandsTo(strip), QStringList({"0003", "0009"}));
  EXPECT_TRUE(lamp(strip).glow().on);
  EXPECT_TRUE(lights[strip]->power());
}

// Runs the same second of dragging through both writers. No value is marked as the last, so the
// light has to come on because of a move and can't wait for the drop.
TEST_F(WriteBackTest, ADarkLightIsSwitchedOnOnceHoweverLongOneDrags) {
  const std::pair<const char*, std::function<void(int step)>> picks[] = {
      {"a colour",
       [&](int step) {
         wheel.writeDevices({{lights[strip], colors(0.1 + step * 0.01)}}, false);
       }},
      {"a white", [&](int step) { white.writeTemperature(lights[strip], 3000 + step, false); }}};
  lamp(strip).faults.writeTime = 60ms;  // The next value always comes before the answer.
  for (const auto& [what, pick] : picks) {
    SCOPED_TRACE(what);
    // The round before has left the light on, so it is switched off again. The frames of that are
    // cleared afterwards, since they would disturb the count of "0009".
    spawn(lights[strip]->setPower(false), "[Test]");
    home.clock.advance(1s);
    heard.clear();
    for (int step = 0; step < 20; ++step) {
      pick(step);
      home.clock.advance(50ms);
    }
    EXPECT_TRUE(lights[strip]->power()) << "its card, while the hand still moves";
    EXPECT_EQ(commandsTo(strip).count("0009"), 1);
  }
}

// The change is under way for 150 ms, and the candle is chosen after 50 ms of them, when the light
// is still dark. Switching on has to follow all the same, but the older colour or white must not
// take the light out of its effect.
TEST_F(WriteBackTest, ACandleStaysThatIsPickedBeforeTheColorHasSwitchedItsLightOn) {
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"a colour", [&] { drag({lights[strip]}, 0ms); }},
      {"a white", [&] { white.writeTemperature(lights[strip], 3000, true); }}};
  for (const auto& [what, change] : changes) {
    SCOPED_TRACE(what);
    // The second round would otherwise inherit the 150 ms of the first, also for switching off.
    lamp(strip).faults.writeTime = 0ms;
    spawn(lights[strip]->setPower(false), "[Test]");
    home.clock.advance(1s);
    lamp(strip).faults.writeTime = 150ms;
    change();
    home.clock.advance(50ms);
    lights[strip]->setEffect({.effectType = EffectType::Candle});
    home.clock.advance(2s);
    EXPECT_TRUE(lamp(strip).glow().on && lights[strip]->power());
    EXPECT_EQ(lamp(strip).glow().mode, SimulatedLamp::Mode::Effect);
    EXPECT_EQ(lights[strip]->lightMode(), LightMode::Effect);
  }
}

// The bulb's write outlasts the whole test. The strip is offered six moves, from 0 to 250 ms, and
// the drop, so at least six colours must reach it although both lights are written in the same
// calls.
TEST_F(WriteBackTest, ASilentLightHoldsUpNoOther) {
  lamp(bulb).faults.writeTime = 1h;
  drag({lights[bulb], lights[strip]}, 300ms);
  home.clock.advance(50ms);
  EXPECT_GE(commandsTo(strip).count("0003"), 6) << "every move, at full speed";
  EXPECT_TRUE(shows(strip, 0.5));
  EXPECT_EQ(lights[strip]->pickedColors(), colors(0.5));
}

// Two moves and the drop are written within 100 ms, as long as one write takes, so the drop still
// has to arrive when the event happens. No time passes between the two. Afterwards the lamp, its
// light object and the coordinator must agree that 0.5 was the end.
TEST_F(WriteBackTest, TheLastColorArrivesWhateverHappensMeanwhile) {
  const struct {
    const char* what;
    std::function<void()> happens;
  } cases[] = {
      {"nothing", [] {}},
      {"the light reports an older colour",
       [&] { lights[strip]->storePickedColors(colors(0.15)); }},
      {"the light reports a new version",
       [&] {
         DeviceInfo info = *lights[strip]->deviceInfo();
         // The new version also changes the lowest temperature, so two reports about the light
         // come in during one write.
         ++info.softwareVersion;
         lights[strip]->storeDeviceInfo(info);
         lights[strip]->storeTemperatureMinimum(2100 + info.softwareVersion);
       }},
      {"the light says that it is white",
       [&] { lights[strip]->confirmLightMode(LightMode::Temperature); }},
      {"another light is picked up", [&] { drag({lights[bulb]}, 0ms); }},
      {"the page closes", [&] { session->dispose(); }},
  };
  lamp(strip).faults.writeTime = 100ms;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    // The round before ended at 0.5. Without another colour in between, the check for 0.5 could
    // pass though nothing was written.
    wheel.writeDevices({{lights[strip], colors(0.2)}}, true);
    home.clock.advance(1s);
    ASSERT_TRUE(shows(strip, 0.2));
    drag({lights[strip]}, 100ms);
    c.happens();
    home.clock.advance(1s);
    EXPECT_TRUE(shows(strip, 0.5));
    EXPECT_EQ(lights[strip]->pickedColors(), colors(0.5));
    EXPECT_TRUE(wheel.isIdle());
  }
}

// A refusal is told after the second attempt has failed too, and a newer value takes the place of
// the older one. So a light that wakes in time costs no message, and two colours that both fail
// cost one.
TEST_F(WriteBackTest, APersonIsToldOnceOfWhatALightDidNotTake) {
  const auto dropColor = [&] { drag({lights[strip]}, 0ms); };
  const auto dropWhite = [&] { white.writeTemperature(lights[strip], 3000, true); };
  const auto wake = [&] { lamp(strip).faults.writeTime = 0s; };
  // The comma keeps the order: the lamp answers at once again before the new colour is dropped.
  const auto wakeAndDrop = [&] { wake(), dropColor(); };
  const struct {
    const char* what;
    std::function<void()> drop;
    // How long after the drop the next step happens. After 1 s the first attempt still waits;
    // after 11 s it has been given up and the second is under way.
    Clock::Milliseconds pause;
    std::function<void()> next;
    int told;
  } cases[] = {
      {"a colour", dropColor, 0s, [] {}, 1},
      {"a white", dropWhite, 0s, [] {}, 1},
      {"a colour that arrives at the second attempt", dropColor, 1s, wake, 0},
      {"another follows, and that arrives", dropColor, 1s, wakeAndDrop, 0},
      {"another follows the second attempt, and that arrives", dropColor, 11s, wakeAndDrop, 0},
      {"another follows, and neither arrives", dropColor, 1s, dropColor, 1},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    QStringList told;
    // Hides the fixture's listener on purpose of scope: it ends with its round, and with it the
    // connection that writes into this round's list.
    QObject listener;
    QObject::connect(&home.services, &LightServices::changeRefused, &listener,
                     [&](const QString& id) { told << id; });
    const auto before = lights[strip]->pickedColors();
    lamp(strip).faults.writeTime = 12s;  // A little longer than anybody waits.
    c.drop();
    home.clock.advance(c.pause);
    c.next();
    home.clock.advance(2min);
    // A list of so many times the same id, hence an empty one where nobody is to be told.
    EXPECT_EQ(told, QStringList(c.told, lights[strip]->deviceId()));
    if (c.told > 0) {
      // A refused change is taken back, so the light object shows again what it showed before the
      // drop.
      EXPECT_EQ(lights[strip]->pickedColors(), before);
    }
    EXPECT_TRUE(wheel.isIdle() && white.isIdle());
    // The next round needs a lamp that answers at once and has nothing left to do.
    wake();
    home.clock.advance(1min);
  }
}

// The first colour sets out at once and keeps the light busy for 100 ms, so 0.3 and 0.4 are still
// waiting when the reset drops them. One frame can't be called back, hence a count of one and not
// of none.
TEST_F(WriteBackTest, ACancelledDragLeavesNothingBehind) {
  lamp(strip).faults.writeTime = 100ms;
  const auto before = lights[strip]->pickedColors();
  for (const double x : {0.2, 0.3, 0.4}) wheel.writeDevices({{lights[strip], colors(x)}}, false);
  wheel.reset();
  home.clock.advance(1s);
  EXPECT_EQ(commandsTo(strip).count("0003"), 1) << "what was on its way";
  EXPECT_TRUE(wheel.isIdle());
}

TEST_F(WriteBackTest, ABulbThatReportsFiveColorsTakesOne) {
  // The bulb changes by itself here, as if used from elsewhere. Its report goes the other way and
  // is not among the frames heard, so the list still starts empty for the drag.
  lamp(bulb).operate({light_command::Color, encodeBleXyColor({0.2, 0.3})});
  home.clock.advance(1s);
  ASSERT_EQ(lights[bulb]->pickedColors()->size(), 5);
  drag({lights[bulb]}, 0ms);
  home.clock.advance(1s);
  const QList<LightFrame>& told = heard[&lamp(bulb)];
  // Guards the access below, and shows that the five equal colours of the drop became a single
  // frame.
  ASSERT_EQ(told.size(), 1);
  EXPECT_EQ(told[0].payload, encodeBleXyColor({0.5, 0.3}));
}

// Expects one release that names both lights, not one for each light.
TEST_F(WriteBackTest, LightsThatAreColoredTogetherLeaveTheirSceneTogether) {
  QList<QStringList> released;
  QObject::connect(&home.services, &LightServices::sceneRuntimeReleaseHook,
                   [&released](const QStringList& ids) { released << ids; });
  drag({lights[strip], lights[bulb]}, 0ms);
  home.clock.advance(1s);
  EXPECT_EQ(released, QList({QStringList({lights[strip]->deviceId(), lights[bulb]->deviceId()})}));

  // Keeps the first result as the expectation and empties the list for the second drag.
  const QList<QStringList> together = std::exchange(released, {});
  lights[bulb]->storeDeviceInfo(std::nullopt);
  // Two moves and a drop this time, and still the scene may be released just once.
  drag({lights[strip], lights[bulb]}, 100ms);
  home.clock.advance(1s);
  EXPECT_EQ(released, together) << "also when one of them can't take it";
}

// The colour is answered after 300 ms, but the scene is chosen after 100 ms. The late answer
// belongs to a choice that is out of date, so it must neither release the scene nor change the
// mode.
TEST_F(WriteBackTest, AColorThatArrivesLateEndsNoSceneThatWasChosenSince) {
  int released = 0;
  QObject::connect(&home.services, &LightServices::sceneRuntimeReleaseHook, &listener,
                   [&released] { ++released; });
  const auto scene = std::make_shared<SceneViewModel>(
      SceneModel{.id = 100, .colors = {{0.2, 0.3}, {0.4, 0.3}}, .sceneType = SceneType::Gradient});
  lamp(strip).faults.writeTime = 300ms;
  drag({lights[strip]}, 0ms);
  home.clock.advance(100ms);
  spawn(lights[strip]->applySceneWithResult(scene, false), "[Test]");
  home.clock.advance(2s);
  EXPECT_EQ(lights[strip]->lightMode(), LightMode::PreScene);
  EXPECT_EQ(released, 0);
}

// The hook's handler notes the light's id together with the commands heard so far. If a colour had
// gone out before, the entry would read as the id with "0003" behind it; the bare id proves that
// the hook came first. The single entry also proves that it came once.
TEST_F(WriteBackTest, WhoeverElseUsesALightHearsOfAChangeFirst) {
  QStringList before;
  QObject::connect(
      &home.services, &LightServices::deviceControlHook, &listener,
      [&](const HandChange& byHand) { before << byHand.deviceId + commandsTo(bulb).join(" "); });
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"colours", [&] { drag({lights[bulb]}, 0ms); }},
      {"a white", [&] { white.writeTemperature(lights[bulb], 3000, true); }}};
  for (const auto& [what, change] : changes) {
    before.clear();
    heard.clear();
    change();
    home.clock.advance(1s);
    EXPECT_EQ(before, QStringList(lights[bulb]->deviceId())) << what;
    EXPECT_FALSE(commandsTo(bulb).isEmpty()) << what;
  }
}

// Lights set together get one white that all of them can show: 2000 is asked for, the white lamp
// begins at 2700, so both get 2700. The bound depends on the lights in the call, which is why the
// bulb alone may go down to 2000.
TEST_F(WriteBackTest, WhiteStaysInTheRangeOfAllLights) {
  white.writeTemperatureGroup({lights[strip], lights[whiteLamp]}, 2000, true);
  home.clock.advance(1s);
  EXPECT_EQ(lamp(strip).glow().kelvin, 2700) << "the other can't do less";
  EXPECT_EQ(lamp(whiteLamp).glow().kelvin, 2700);
  EXPECT_EQ(lights[strip]->lightMode(), LightMode::Temperature);

  white.writeTemperature(lights[whiteLamp], 2699, true);
  home.clock.advance(1s);
  EXPECT_EQ(lamp(whiteLamp).glow().kelvin, 2700) << "refused";
  white.writeTemperature(lights[bulb], 2000, true);
  home.clock.advance(1s);
  EXPECT_EQ(lamp(bulb).glow().kelvin, 2000);
}

}  // namespace

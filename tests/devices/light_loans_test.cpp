/*
 * Checks that a light which was lent for a try gets back the look it had before, and that whatever
 * a person does to it meanwhile wins over that look. The borrowers share one LightLoans, so their
 * loans of the same light lie on top of each other. A simulated lamp takes the writes, and time
 * passes as the tests advance home.clock, which lets them act while a write is still under way.
 * lamp.glow() tells what the lamp really shows, while light tells what the program believes, and
 * several tests demand that both agree.
 */
#include "light_loans.h"

#include <gtest/gtest.h>

#include "light_frame.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

class LightLoansTest : public testing::Test {
 protected:
  // The ten seconds give the light time to connect. Each test then starts from a lamp that shows
  // 3000 K, the look that most loans have to bring back.
  LightLoansTest() {
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(10s);
    show(3000);
  }
  // As a person does by hand.
  void show(int kelvin) {
    home.whites.pick(light, kelvin);
    home.clock.advance(1s);
  }
  // At the lamp itself, or with another program.
  void operate(uint16_t command, const char* payload) {
    // The second before lets pending writes arrive, so that they cannot undo what is done at the
    // lamp. The second after lets the program hear of it.
    home.clock.advance(1s);
    lamp.operate({command, QByteArray::fromHex(payload)});
    home.clock.advance(1s);
  }
  // The future is not waited for: the argument is there so that giveBack has been called before
  // the clock moves on.
  int kelvinAfter(const QFuture<QStringList>&) {
    home.clock.advance(1s);
    return lamp.glow().kelvin;
  }

  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
  // Both borrowers keep a reference to the loans, so the loans have to be declared first.
  LightLoans loans{home.devices, home.status, home.services};
  BorrowedLights editor{loans}, picker{loans};
  const QList<PickedColor> blue =
      QList<PickedColor>(kLightColors, PickedColor::create({0.16, 0.08}, {0, 0}, Qt::blue));
  const QList<PickedColor> red =
      QList<PickedColor>(kLightColors, PickedColor::create({0.65, 0.31}, {0, 0}, Qt::red));
};

TEST_F(LightLoansTest, NestAsPagesDo) {
  ASSERT_TRUE(editor.borrow(*light));
  show(4000);
  ASSERT_TRUE(picker.borrow(*light));
  EXPECT_FALSE(editor.has(*light));
  show(5000);
  EXPECT_EQ(kelvinAfter(picker.giveBack()), 4000);
  EXPECT_TRUE(editor.has(*light));

  // The page below goes first.
  picker.borrow(*light);
  show(5000);
  EXPECT_EQ(kelvinAfter(editor.giveBack()), 5000) << "somebody still has it";
  // The 4000 K that the picker found belonged to the editor's try and went with it. What is due
  // now is the look from before both of them.
  EXPECT_EQ(kelvinAfter(picker.giveBack()), 3000);

  editor.borrow(*light);
  show(4000);
  // The look of the try becomes the light's own, so giving it back changes nothing.
  editor.keep();
  EXPECT_EQ(kelvinAfter(editor.giveBack()), 4000);
}

TEST_F(LightLoansTest, ALightIsBorrowedAgainOnItsWayBack) {
  editor.borrow(*light);
  show(4000);
  // Slow enough that the lamp still shows 4000 K when the picker borrows it. The picker has to
  // take over the 3000 K that are owed, not what it finds on the lamp.
  lamp.faults.writeTime = 500ms;
  editor.giveBack();
  picker.borrow(*light);
  lamp.faults = {};
  show(5000);
  EXPECT_EQ(kelvinAfter(picker.giveBack()), 3000);
}

// The radio takes its time, and nobody waits for it.
TEST_F(LightLoansTest, WhatAPersonChangesOnTheWayBackStays) {
  lamp.faults.writeTime = 100ms;
  const auto beOnTheWayBackFor = [this](Clock::Milliseconds time) {
    editor.borrow(*light);
    light->setColors(blue);
    home.clock.advance(1s);
    editor.giveBack();
    home.clock.advance(time);
  };
  // A write takes 100 ms and the steps are 50 ms, so in eight passes the person comes before,
  // during, between and after the writes of the way back.
  for (auto time = 0ms; time < 400ms; time += 50ms) {
    SCOPED_TRACE(time.count());
    beOnTheWayBackFor(time);
    light->setBrightness(0.25);
    home.clock.advance(1s);
    EXPECT_NEAR(lamp.glow().brightness, 0.25, 0.01);
    EXPECT_NEAR(light->brightness(), 0.25, 0.01);

    beOnTheWayBackFor(time);
    spawn(light->setPower(false), "[Test]");
    home.clock.advance(1s);
    EXPECT_FALSE(lamp.glow().on);
    EXPECT_FALSE(light->power());
    spawn(light->setPower(true), "[Test]");
    home.clock.advance(1s);
    // The blue must not return with the power, even if the switching off came before the lamp had
    // heard of its white.
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
    light->setBrightness(1);
    home.clock.advance(1s);
  }
}

// Whatever gets lost while a page puts it out, gives it back, and somebody lights it.
TEST_F(LightLoansTest, ALightIsDarkAfterATryOnlyIfItWasBefore) {
  lamp.faults.writeTime = 50ms;
  const auto tryAndPutOut = [this](Clock::Milliseconds time, int losesOneWriteIn, bool wasOn) {
    // No write is lost at this point, so each try starts from a known state, whatever the one
    // before has left.
    spawn(light->setPower(wasOn), "[Test]");
    home.clock.advance(1s);
    editor.borrow(*light);
    light->setColors(blue);
    home.clock.advance(1s);
    lamp.faults.losesOneWriteIn = losesOneWriteIn;
    spawn(light->setPower(false, {.skipControlHook = true}), "[Test]");
    home.clock.advance(time);
    editor.giveBack();
    home.clock.advance(time);
    // Stands for somebody who finds the light dark and lights it. If the program already takes it
    // for lit, nobody would press the switch.
    if (wasOn && !light->power()) spawn(light->setPower(true), "[Test]");
    home.clock.advance(1s);
    lamp.faults.losesOneWriteIn = 0;
    // Nothing gets lost from here on, so this is the time in which lost writes have to be made up
    // for.
    home.clock.advance(5s);
  };
  // Ten delays, seven rates of loss and both states make 140 tries, so the lost write falls on a
  // different step of the way each time.
  for (auto time = 0ms; time < 200ms; time += 20ms) {
    for (int losesOneWriteIn = 2; losesOneWriteIn < 9; ++losesOneWriteIn) {
      for (const bool wasOn : {false, true}) {
        tryAndPutOut(time, losesOneWriteIn, wasOn);
        EXPECT_EQ(lamp.glow().on, wasOn) << time.count() << " ms, 1 in " << losesOneWriteIn;
        EXPECT_EQ(light->power(), wasOn) << time.count() << " ms, 1 in " << losesOneWriteIn;
      }
    }
  }
}

TEST_F(LightLoansTest, WhatAPersonChangesMeanwhileStays) {
  BorrowedLights music(loans, LightLoans::ByHand::Counts);
  // For such a borrower a change by hand belongs to the person and not to the try. Brightness
  // alone leaves the loan standing, but is kept when the light goes back, while a new colour ends
  // the loan.
  music.borrow(*light);
  light->setBrightness(0.25);
  home.clock.advance(1s);
  EXPECT_TRUE(music.has(*light));
  EXPECT_EQ(kelvinAfter(music.giveBack()), 3000);
  EXPECT_NEAR(lamp.glow().brightness, 0.25, 0.01);

  music.borrow(*light);
  show(5000);
  EXPECT_FALSE(music.has(*light)) << "it is theirs again";
  EXPECT_EQ(kelvinAfter(music.giveBack()), 5000);
}

// Whoever has it: a page that nobody can reach past, or music.
TEST_F(LightLoansTest, WhatIsDoneAtTheLightItselfStays) {
  BorrowedLights music(loans, LightLoans::ByHand::Counts);
  // The picker lies on top in both passes, so what happens at the lamp has to get through two
  // loans, whatever kind the lower one is.
  for (BorrowedLights* borrower : {&editor, &music}) {
    show(3000);
    borrower->borrow(*light);
    picker.borrow(*light);
    light->setColors(blue);
    light->setBrightness(0.3);
    operate(light_command::Power, "00");
    picker.giveBack();
    borrower->giveBack();
    // Looks at the lamp whenever bytes travel. A short flash on the way back would be over by the
    // end of the minute, and the check of the final state would miss it.
    int lit = 0;
    QObject listener;
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener,
                     [&] { lit += lamp.glow().on; });
    home.clock.advance(1min);
    EXPECT_FALSE(lamp.glow().on);
    EXPECT_EQ(lit, 0) << "not even for a moment";

    // The look that was owed could not be shown in the dark, so it has to be there as soon as the
    // lamp is lit.
    operate(light_command::Power, "01");
    EXPECT_TRUE(lamp.glow().on);
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White) << "what was tried on it is over";
    EXPECT_EQ(lamp.glow().kelvin, 3000);
    EXPECT_EQ(lamp.glow().brightness, 1);

    borrower->borrow(*light);
    picker.borrow(*light);
    light->setColors(blue);
    // Hexadecimal 1388 is 5000, the kelvin expected below. It replaces both the blue and the 3000
    // K from before the loans.
    operate(light_command::Temperature, "1388");
    picker.giveBack();
    EXPECT_EQ(kelvinAfter(borrower->giveBack()), 5000);
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  }
}

// What lies below the music is on its way to it by then.
TEST_F(LightLoansTest, ALightThatIsSwitchedOffInTheMusicAndLitAtOnceShines) {
  BorrowedLights music(loans, LightLoans::ByHand::Counts);
  // The brightness is the one expected at the end: 0.6 from before the music when the light is
  // just switched on, but the scene's own 0.3 when one is shown.
  const struct {
    const char* what;
    std::function<void()> light;
    double brightness;
  } cases[] = {
      {"switched on", [&] { spawn(light->setPower(true), "[Test]"); }, 0.6},
      {"shown a scene",
       [&] {
         SceneModel scene{.id = 7, .brightness = 0.3, .sceneType = SceneType::Gradient};
         for (const PickedColor& color : blue) scene.colors << color.point;
         const auto shown = std::make_shared<SceneViewModel>(scene);
         spawn(light->applySceneWithResult(shown, false), "[Test]");
       },
       0.3},
  };
  for (const auto& c : cases) {
    show(3000);
    light->setBrightness(0.6);
    home.clock.advance(1s);
    music.borrow(*light);
    light->cover();
    lamp.faults.writeTime = 50ms;
    spawn(light->setPower(false), "[Test]");
    // Shorter than the 50 ms of a write, so the light is lit again while the order to go dark is
    // still on its way.
    home.clock.advance(10ms);
    c.light();
    home.clock.advance(3s);
    EXPECT_TRUE(lamp.glow().on) << c.what;
    EXPECT_NEAR(lamp.glow().brightness, c.brightness, 0.01) << c.what;
    music.giveBack();
    home.clock.advance(3s);
  }
}

TEST_F(LightLoansTest, ALightThatWakesSomebodyInATryGoesOn) {
  for (const bool isTriedAfterwards : {false, true}) {
    light->setColors(red);
    home.clock.advance(1s);
    editor.borrow(*light);
    light->setColors(blue);
    // The timer is set for one minute from now, so it goes off early in the five minutes that
    // follow.
    const auto now = uint32_t(home.clock.now().toSecsSinceEpoch());
    lamp.operate({light_command::Timer, ::bytesOf(now + 60) + QByteArray::fromHex("010a01000102")});
    home.clock.advance(5min);
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::Wake);
    EXPECT_NEAR(light->brightness(), lamp.glow().brightness, 0.02);
    // A colour tried after the waking has begun ends it on the lamp. White at 2700 K is due then,
    // and not the red from before the loan, which the waking had already replaced.
    if (isTriedAfterwards) light->setColors(blue);
    home.clock.advance(1s);
    editor.giveBack();
    home.clock.advance(1min);
    if (isTriedAfterwards) {
      EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
      EXPECT_EQ(lamp.glow().kelvin, 2700);
    } else {
      EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::Wake);
      EXPECT_NEAR(lamp.glow().brightness, 0.5, 0.02);
    }
  }
}

// Some lights tell each colour that they are told, and they are slow.
TEST_F(LightLoansTest, ALightThatRepeatsWhatIsTriedGetsBackWhatItShowed) {
  QObject listener;
  QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener,
                   [this](bool toTheLight, const QByteArray& bytes) {
                     const auto told = LightFrame::open(bytes);
                     // Only colours on their way to the light are repeated. Without the check of
                     // the direction, a repeated colour would count as a new one and be repeated
                     // again.
                     if (!toTheLight || !told || told->command != light_command::Color) return;
                     home.clock.schedule(250ms, [this, bytes] { lamp.say(bytes); });
                   });
  editor.borrow(*light);
  // The colours are set at 0, 110 and 220 ms, but an answer takes 250 ms. The red thus comes back
  // when blue has long been chosen again, and must not pass for a change made at the lamp.
  for (const QList<PickedColor>& color : {blue, red, blue}) {
    light->setColors(color);
    home.clock.advance(110ms);
  }
  home.clock.advance(3s);
  EXPECT_EQ(light->pickedColors(), blue);
  editor.giveBack();
  home.clock.advance(3s);
  EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(lamp.glow().kelvin, 3000);
}

// The computer has slept, or lost its Bluetooth, while something was tried.
TEST_F(LightLoansTest, WhatHappensToALightThatIsAwayStays) {
  using Mode = SimulatedLamp::Mode;
  // whileAway acts on the lamp while the computer cannot reach it, and isRight judges the lamp
  // once it is back and the loan is over.
  struct Case {
    const char* what;
    std::function<void()> whileAway;
    std::function<bool()> isRight;
  };
  const auto shows = [this](int kelvin, double brightness) {
    const SimulatedLamp::Glow& glow = lamp.glow();
    return glow.on && glow.mode == Mode::White && glow.kelvin == kelvin &&
           std::abs(glow.brightness - brightness) < 0.01;
  };
  const auto at = [this](uint16_t command, const char* payload) {
    lamp.operate({command, QByteArray::fromHex(payload)});
  };
  // The light had 3000 K at 0.6, and the try made it blue at 0.3. Only what was touched replaces
  // the old look: after dimming, hexadecimal 40 gives 64 of 254, about 0.25, still at 3000 K.
  // Whoever made it white saw it at 0.3, so that brightness stays with their 5000 K.
  const Case cases[] = {
      {"nobody touches it", [] {}, [&] { return shows(3000, 0.6); }},
      {"the power fails",
       [&] {
         lamp.unplug();
         lamp.plugIn();
       },
       [&] { return shows(3000, 0.6); }},
      {"somebody switches it off", [&] { at(light_command::Power, "00"); },
       [&] { return !lamp.glow().on; }},
      {"dims it", [&] { at(light_command::Brightness, "40"); },
       [&] { return shows(3000, 64 / 254.0); }},
      {"makes it white", [&] { at(light_command::Temperature, "1388"); },
       [&] { return shows(5000, 0.3); }},
      {"is woken by it",
       [&] {
         const auto inAMinute = uint32_t(home.clock.now().toSecsSinceEpoch() + 60);
         lamp.operate(
             {light_command::Timer, ::bytesOf(inAMinute) + QByteArray::fromHex("011e01000102")});
       },
       [&] { return lamp.glow().mode == Mode::Wake; }},
  };
  for (const bool isGivenBackMeanwhile : {true, false}) {
    for (const Case& c : cases) {
      SCOPED_TRACE(
          QString("%1, %2").arg(c.what, isGivenBackMeanwhile ? "owed" : "lent").toStdString());
      show(3000);
      light->setBrightness(0.6);
      home.clock.advance(1s);
      editor.borrow(*light);
      light->setColors(blue);
      light->setBrightness(0.3);
      home.clock.advance(1s);

      home.plugin->setAvailability(BleAvailability::PoweredOff);
      home.clock.advance(1s);
      // Given back now, the look is owed until the lamp can be reached. Otherwise the loan
      // outlasts the gap and ends after the light has come back.
      if (isGivenBackMeanwhile) editor.giveBack();
      c.whileAway();
      // Longer than the minute for which the waking is set, so it begins while the computer is
      // away.
      home.clock.advance(5min);
      home.plugin->setAvailability(BleAvailability::PoweredOn);
      home.clock.advance(1min);
      ASSERT_TRUE(home.status.isDeviceReady(*light));
      editor.giveBack();
      home.clock.advance(1min);
      EXPECT_TRUE(c.isRight()) << lamp.glow().kelvin << " K, " << lamp.glow().brightness;
      EXPECT_EQ(light->power(), lamp.glow().on);

      // A lamp that was switched off stays dark, so its look can only be judged once it is lit
      // again.
      if (lamp.glow().on) continue;
      operate(light_command::Power, "01");
      EXPECT_TRUE(shows(3000, 0.6)) << "nothing of the try is left";
    }
  }
}

TEST_F(LightLoansTest, ALightThatWasRemovedOwesNothing) {
  editor.borrow(*light);
  home.devices.removeDevice(light);
  EXPECT_TRUE(editor.giveBack().isValid());
  home.clock.advance(1s);
  // There is no lamp left to restore, and whoever waits for it must not wait forever.
  EXPECT_TRUE(toFuture(loans.restored({light->deviceId()})).isFinished());
}

TEST_F(LightLoansTest, ALightThatDoesNotTakeItGetsItsLookALittleLater) {
  editor.borrow(*light);
  light->setColors(blue);
  home.clock.advance(1s);
  // One in one: every write is lost. After the fault is gone nothing calls giveBack again, so the
  // loans have to try once more by themselves.
  lamp.faults.losesOneWriteIn = 1;
  editor.giveBack();
  home.clock.advance(5s);
  lamp.faults = {};
  home.clock.advance(3s);
  EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(lamp.glow().kelvin, 3000);

  editor.borrow(*light);
  lamp.faults.losesOneWriteIn = 1;
  light->setColors(blue);
  editor.giveBack();
  home.clock.advance(1s);
  lamp.faults = {};
  // Chosen while the old look is still owed. The minute that follows leaves room for a late
  // attempt, which would turn the lamp white again.
  light->setColors(red);
  home.clock.advance(1min);
  EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::Color) << "somebody has chosen it meanwhile";
}

}  // namespace

#include "light_loans.h"

#include <gtest/gtest.h>

#include "light_frame.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

class LightLoansTest : public testing::Test {
 protected:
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
    home.clock.advance(1s);
    lamp.operate({command, QByteArray::fromHex(payload)});
    home.clock.advance(1s);
  }
  int kelvinAfter(const QFuture<QStringList>&) {
    home.clock.advance(1s);
    return lamp.glow().kelvin;
  }

  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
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
  EXPECT_EQ(kelvinAfter(picker.giveBack()), 3000);

  editor.borrow(*light);
  show(4000);
  editor.keep();
  EXPECT_EQ(kelvinAfter(editor.giveBack()), 4000);
}

TEST_F(LightLoansTest, ALightIsBorrowedAgainOnItsWayBack) {
  editor.borrow(*light);
  show(4000);
  lamp.faults.writeTime = 500ms;
  editor.giveBack();
  picker.borrow(*light);
  lamp.faults = {};
  show(5000);
  EXPECT_EQ(kelvinAfter(picker.giveBack()), 3000);
}

TEST_F(LightLoansTest, WhatAPersonChangesMeanwhileStays) {
  BorrowedLights music(loans, LightLoans::ByHand::Counts);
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
  for (BorrowedLights* borrower : {&editor, &music}) {
    show(3000);
    borrower->borrow(*light);
    picker.borrow(*light);
    light->setColors(blue);
    light->setBrightness(0.3);
    operate(light_command::Power, "00");
    picker.giveBack();
    borrower->giveBack();
    int lit = 0;
    QObject listener;
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener,
                     [&] { lit += lamp.glow().on; });
    home.clock.advance(1min);
    EXPECT_FALSE(lamp.glow().on);
    EXPECT_EQ(lit, 0) << "not even for a moment";

    operate(light_command::Power, "01");
    EXPECT_TRUE(lamp.glow().on);
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White) << "what was tried on it is over";
    EXPECT_EQ(lamp.glow().kelvin, 3000);
    EXPECT_EQ(lamp.glow().brightness, 1);

    borrower->borrow(*light);
    picker.borrow(*light);
    light->setColors(blue);
    operate(light_command::Temperature, "1388");
    picker.giveBack();
    EXPECT_EQ(kelvinAfter(borrower->giveBack()), 5000);
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  }
}

// Some lights tell each colour that they are told, and they are slow.
TEST_F(LightLoansTest, ALightThatRepeatsWhatIsTriedGetsBackWhatItShowed) {
  QObject listener;
  QObject::connect(&lamp, &SimulatedLight::bytesTravelled, &listener,
                   [this](bool toTheLight, const QByteArray& bytes) {
                     const auto told = LightFrame::open(bytes);
                     if (!toTheLight || !told || told->command != light_command::Color) return;
                     home.clock.schedule(250ms, [this, bytes] { lamp.say(bytes); });
                   });
  editor.borrow(*light);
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

}  // namespace

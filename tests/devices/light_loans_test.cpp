#include "light_loans.h"

#include <gtest/gtest.h>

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
  int kelvinAfter(const QFuture<QStringList>&) {
    home.clock.advance(1s);
    return lamp.glow().kelvin;
  }

  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
  LightLoans loans{home.devices, home.status, home.services};
  BorrowedLights editor{loans}, picker{loans};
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

}  // namespace

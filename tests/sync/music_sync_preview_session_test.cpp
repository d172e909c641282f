/*
 * Drives preview sessions against one simulated light and compares what the light shows before,
 * during and after them. The fixture first brings the light to a known white of 3000, then records
 * the color payloads that reach it. A test opens a session, requests colors and restores, and
 * advances the clock in between, because the writes take simulated time. The loans object belongs
 * to the fixture and outlives the sessions, so a look borrowed by one session can still be known
 * to the next.
 */
#include "music_sync_preview_session.h"

#include <gtest/gtest.h>

#include "color_maths.h"
#include "command_requests.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

const QColor kBlue(0, 122, 255), kPink(255, 45, 85);

QByteArray glowOf(const QColor& color) {
  return encodeBleXyColor(rgbToXy(RgbColor::of(color))).repeated(5);
}

class MusicSyncPreviewSessionTest : public testing::Test {
 protected:
  MusicSyncPreviewSessionTest() {
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(10s);
    home.whites.pick(light, 3000);
    home.clock.advance(1s);
    // Connected only after the setup's white has had its second, so colorsHeard holds nothing from
    // before the test. Outgoing bytes, and incoming ones that do not open as a frame, are skipped.
    QObject::connect(&lamp, &SimulatedLight::bytesTravelled, [this](bool in, auto bytes) {
      const auto frame = in ? LightFrame::open(bytes) : std::nullopt;
      if (frame && frame->command == light_command::Color) colorsHeard << frame->payload;
    });
  }

  std::shared_ptr<MusicSyncPreviewSession> open() {
    return std::make_shared<MusicSyncPreviewSession>(home.devices, home.status, loans);
  }
  void request(MusicSyncPreviewSession& session, const QColor& color) {
    session.requestPreviewColor(color, light->deviceId());
  }
  void expectWhite(const char* what) {
    EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White) << what;
    EXPECT_EQ(lamp.glow().kelvin, 3000) << what;
  }

  // The order of these members matters: the initialisers of lamp, light and loans all use home, so
  // it has to be built first and destroyed last.
  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
  LightLoans loans{home.devices, home.status, home.services};
  QByteArrayList colorsHeard;
};

TEST_F(MusicSyncPreviewSessionTest, LightsGlowAndThenShowWhatTheyDidBefore) {
  const auto scene = std::make_shared<SceneViewModel>(
      SceneModel{.id = 100,
                 .colors = {{0.2, 0.3}, {0.3, 0.3}, {0.4, 0.3}, {0.5, 0.3}, {0.6, 0.3}},
                 .brightness = 0.6,
                 .speed = 9,
                 .sceneType = SceneType::Gradient});
  // The cases run in turn on the same light, so each one starts from the look that the case before
  // it restored.
  const struct {
    const char* what;
    std::function<void()> before;
  } cases[] = {
      {"white", [] {}},
      {"a scene that moves", [&] { toFuture(light->applySceneWithResult(scene, true)); }},
      {"nothing, for it was off", [&] { spawn(light->setPower(false), "[Test]"); }},
  };
  for (const auto& c : cases) {
    c.before();
    home.clock.advance(1s);
    // A copy, since the glow changes as soon as the preview begins.
    const SimulatedLamp::Glow before = lamp.glow();
    const auto shownScene = light->currentScene();
    const auto session = open();
    request(*session, kPink);
    home.clock.advance(1s);
    EXPECT_TRUE(lamp.glow().on) << c.what;
    EXPECT_EQ(lamp.glow().colors, glowOf(kPink)) << c.what;
    const auto restored = session->restoreAllOnce();
    // Asked for after the restore has begun, this blue must not reach the light, or the
    // comparisons below would find it there.
    request(*session, kBlue);
    home.clock.advance(1s);
    EXPECT_TRUE(restored.result().allRestored()) << c.what;
    EXPECT_EQ(lamp.glow().on, before.on) << c.what;
    EXPECT_EQ(lamp.glow().mode, before.mode) << c.what;
    EXPECT_EQ(lamp.glow().kelvin, before.kelvin) << c.what;
    EXPECT_EQ(lamp.glow().scenePlays, before.scenePlays) << c.what;
    if (before.scenePlays) {
      EXPECT_EQ(lamp.glow().colors, before.colors) << c.what;
    }
    EXPECT_EQ(light->currentScene(), shownScene) << c.what;
  }
}

TEST_F(MusicSyncPreviewSessionTest, OnlyTheNewestColorReachesALight) {
  lamp.faults.writeTime = 200ms;
  const auto session = open();
  // All five requests come in the same instant while one write takes 200ms. The first pink goes
  // out, the ones behind it replace each other, and only the last blue follows.
  for (const QColor& color : {kPink, kBlue, kPink, kBlue, kBlue}) request(*session, color);
  home.clock.advance(2s);
  // The light already has this blue, so the repeat must add no third payload.
  request(*session, kBlue);
  home.clock.advance(2s);
  EXPECT_EQ(colorsHeard, (QByteArrayList{glowOf(kPink), glowOf(kBlue)}));
}

TEST_F(MusicSyncPreviewSessionTest, WhatAPersonChangesMeanwhileStays) {
  const auto session = open();
  request(*session, kPink);
  home.clock.advance(1s);
  // A white picked during the preview takes the light away from the session. Neither the later
  // blue nor the restore, which would bring back 3000, may touch it.
  home.whites.pick(light, 5000);
  home.clock.advance(1s);
  request(*session, kBlue);
  session->restoreAllOnce();
  home.clock.advance(1s);
  EXPECT_EQ(lamp.glow().mode, SimulatedLamp::Mode::White);
  EXPECT_EQ(lamp.glow().kelvin, 5000);
}

TEST_F(MusicSyncPreviewSessionTest, SomeLightsAreLeftAlone) {
  const struct {
    const char* what;
    std::function<void()> happens;
  } cases[] = {
      {"it shows an effect",
       [&] { light->setEffect({.effectType = EffectType::Glow, .brightness = 127}); }},
      {"it wakes somebody", [&] { light->confirmLightMode(LightMode::Wakeup); }},
      {"it follows music by itself",
       [&] {
         // The case before left the light in Wakeup mode. Without a fresh white, that mode could
         // still be what holds the preview off.
         home.whites.pick(light, 3000);
         light->storeHardwareRhythmActive(true);
       }},
  };
  for (const auto& c : cases) {
    c.happens();
    home.clock.advance(1s);
    const auto session = open();
    request(*session, kPink);
    home.clock.advance(1s);
    EXPECT_TRUE(colorsHeard.isEmpty()) << c.what;
  }
}

TEST_F(MusicSyncPreviewSessionTest, ALightThatWasGoneGetsItsLookBackWhenItReturns) {
  auto session = open();
  request(*session, kPink);
  home.clock.advance(1s);
  lamp.unplug();
  home.clock.advance(1s);
  // The light is unplugged by now, so the restore reports its id as failed. The old look must
  // still be kept for it and arrive once it is ready again.
  const auto restored = session->restoreAllOnce();
  home.clock.advance(1s);
  EXPECT_EQ(restored.result().failedDeviceIds, QStringList{light->deviceId()});
  lamp.plugIn();
  home.clock.advance(60s);
  ASSERT_TRUE(home.status.isDeviceReady(*light));
  expectWhite("not the pink that it was left with");
}

TEST_F(MusicSyncPreviewSessionTest, ASheetOpenedAtOnceAgainKnowsTheOldLook) {
  lamp.faults.writeTime = 500ms;
  auto session = open();
  request(*session, kPink);
  home.clock.advance(1s);
  session->restoreAllOnce();
  // No time passes between the restore and the new session, and a write takes 500ms, so the light
  // still shows pink. The second session must not take that pink for the look to give back.
  session = open();
  request(*session, kBlue);
  home.clock.advance(5s);
  EXPECT_EQ(lamp.glow().colors, glowOf(kBlue));

  session->restoreAllOnce();
  // This future is pending as long as the light is still being given back, so a caller can wait
  // for it before taking the light over.
  const auto allBack = toFuture(loans.restored({light->deviceId()}));
  EXPECT_FALSE(allBack.isFinished()) << "who wants to start waits";
  home.clock.advance(5s);
  EXPECT_TRUE(allBack.isFinished());
  expectWhite("after two sheets");
}

}  // namespace

#include "light_state_snapshot.h"

#include <gtest/gtest.h>

#include "command_requests.h"
#include "light_session.h"
#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

QList<PickedColor> colorsOf(XyPoint xy) {
  return QList<PickedColor>(5, PickedColor::create(xy, {0.1, 0.2}, Qt::red));
}

class LightStateSnapshotTest : public testing::Test {
 protected:
  LightStateSnapshotTest() {
    home.reconnects.onFirstFrameDisplayed();
    home.clock.advance(10s);
  }

  bool restore(const LightStateSnapshot& snapshot, SendGuard guard = {}) {
    const auto done =
        toFuture(restoreLightSnapshot(snapshot, home.devices, home.status, std::move(guard)));
    home.clock.advance(2s);
    return done.result();
  }

  LightsAtHome home;
  SimulatedLight& lamp = home.plugin->light(0);
  const std::shared_ptr<BleDevice> light = home.know(lamp);
};

TEST_F(LightStateSnapshotTest, PutsBackWhateverTheLightShowed) {
  const auto scene = std::make_shared<SceneViewModel>(
      SceneModel{.id = 100,
                 .name = "Sunset",
                 .colors = {{0.2, 0.3}, {0.3, 0.3}, {0.4, 0.3}, {0.5, 0.3}, {0.6, 0.3}},
                 .brightness = 0.6,
                 .speed = 4,
                 .sceneType = SceneType::Gradient});
  const struct {
    const char* what;
    std::function<void()> show;
  } cases[] = {
      {"colours",
       [&] {
         light->setColors(colorsOf({0.25, 0.5}));
         light->confirmLightMode(LightMode::Color);
       }},
      {"white, dimmed",
       [&] {
         home.whites.pick(light, 3000);
         light->setBrightness(0.25);
       }},
      {"an effect", [&] { light->setEffect({.effectType = EffectType::Glow, .brightness = 127}); }},
      {"a scene that moves",
       [&] {
         spawn(
             [](auto light, auto scene) -> QCoro::Task<void> {
               co_await light->applySceneWithResult(scene, true);
             }(light, scene),
             "[Test]");
       }},
      {"the same, switched off", [&] { spawn(light->setPower(false), "[Test]"); }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    c.show();
    home.clock.advance(1s);
    const SimulatedLamp::Glow before = lamp.glow();
    const auto snapshot = LightStateSnapshot::take(*light, home.status);
    ASSERT_TRUE(snapshot);

    light->setColors(colorsOf({0.6, 0.3}));
    light->confirmLightMode(LightMode::Color);
    light->setBrightness(1);
    home.clock.advance(1s);
    ASSERT_EQ(lamp.glow().colors, encodeBleXyColor({0.6, 0.3}).repeated(5));
    int told = 0;
    QObject listener;
    const auto count = [&] { ++told; };
    QObject::connect(&home.services, &LightServices::deviceControlHook, &listener, count);
    QObject::connect(&home.services, &LightServices::sceneRuntimeReleaseHook, &listener, count);
    EXPECT_TRUE(restore(*snapshot));

    const SimulatedLamp::Glow now = lamp.glow();
    EXPECT_EQ(now.mode, before.mode);
    EXPECT_EQ(now.on, before.on);
    EXPECT_NEAR(now.brightness, before.brightness, 0.005);
    EXPECT_EQ(now.scenePlays, before.scenePlays);
    switch (before.mode) {
      case SimulatedLamp::Mode::White:
        EXPECT_EQ(now.kelvin, before.kelvin);
        break;
      case SimulatedLamp::Mode::Effect:
        EXPECT_EQ(now.effect, before.effect);
        break;
      default:
        EXPECT_EQ(now.colors, before.colors);
    }
    EXPECT_EQ(light->lightMode(), snapshot->look.mode);
    EXPECT_EQ(light->currentScene(), snapshot->look.scene);
    EXPECT_EQ(light->power(), snapshot->look.power);
    EXPECT_EQ(told, 0) << "it is no person's change";
  }
}

TEST_F(LightStateSnapshotTest, LeavesALightAloneThatHasSomethingBetterToDo) {
  home.whites.pick(light, 3000);
  home.clock.advance(1s);
  const auto snapshot = LightStateSnapshot::take(*light, home.status);
  ASSERT_TRUE(snapshot);
  home.whites.pick(light, 5000);
  home.clock.advance(1s);

  bool isWanted = true;
  const auto untilTheFirstStep = [&] { return std::exchange(isWanted, false); };
  EXPECT_TRUE(restore(*snapshot, untilTheFirstStep));
  EXPECT_EQ(lamp.glow().kelvin, 5000) << "somebody took it over";
  light->storeHardwareRhythmActive(true);
  EXPECT_TRUE(restore(*snapshot));
  EXPECT_EQ(lamp.glow().kelvin, 5000) << "it follows music";
  light->storeHardwareRhythmActive(false);
  lamp.unplug();
  home.clock.advance(1s);
  EXPECT_FALSE(restore(*snapshot)) << "gone";
  EXPECT_FALSE(LightStateSnapshot::take(*light, home.status));

  lamp.plugIn();
  home.clock.advance(10s);
  light->confirmLightMode(LightMode::Wakeup);
  EXPECT_TRUE(LightStateSnapshot::take(*light, home.status)) << "its last white, after a sunrise";
}

}  // namespace

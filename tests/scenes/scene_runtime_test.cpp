#include "scene_runtime_store.h"

#include <gtest/gtest.h>

#include "built_in_scenes.h"
#include "command_requests.h"
#include "light_frame.h"
#include "light_session.h"
#include "preset_scenes.h"
#include "scene_global_controller.h"
#include "scene_rules.h"
#include "scenes_at_home.h"

using namespace std::chrono_literals;

namespace {

const QString adriftFrame =
    "AE 00 0E 17 7A EE 4F AA 47 66 33 D7 34 53 29 FC 2C 9F 22 20 27 9A 1A C0 A5 09 ";

SceneModel libraryScene(ScenesAtHome& home, const QString& name) {
  QList<LibraryScene> scenes = presetLibraryScenes(
      [&](const QColor& color) { return home.colors.mapper.colorToColorPoint(color); });
  for (const SceneGroup& group : builtInSceneGroups(home.services.pickedColorFromXy)) {
    scenes << group.scenes;
  }
  for (const LibraryScene& scene : scenes) {
    if (scene.name == name) return sceneFromLibrary(scene);
  }
  throw std::invalid_argument("No such scene: " + name.toStdString());
}

int keep(ScenesAtHome& home, SceneModel scene, const std::optional<QStringList>& lights = {}) {
  scene.activeDeviceIds = lights;
  return home.scenes.createCustomScene(scene).id;
}

SceneCardStatus statusOf(ScenesAtHome& home, int sceneId) {
  return home.runtime.cardStatus(*home.scenes.findById(sceneId), false);
}

// What can be seen of a light.
QString lookOf(const SimulatedLight& lamp) {
  const SimulatedLamp::Glow& glow = lamp.glow();
  if (!glow.on) return "off";
  const QString shown = glow.mode == SimulatedLamp::Mode::White    ? QString::number(glow.kelvin)
                        : glow.mode == SimulatedLamp::Mode::Effect ? glow.effect.toHex()
                                                                   : glow.colors.toHex();
  return QString("%1 %2 %3 %4")
      .arg(int(glow.mode))
      .arg(shown)
      .arg(glow.mode == SimulatedLamp::Mode::Scene && glow.scenePlays)
      .arg(glow.brightness, 0, 'f', 2);
}

TEST(ScenePreview, ShowsEachLightWhatItUnderstands) {
  ScenesAtHome home({colorBulb(1), colorBulb(2), whiteLamp(), wallSwitch()});
  const struct {
    const char* scene;
    QString bulbs, whiteLamp;
  } cases[] = {
      {"Adrift", adriftFrame + "00 08", "AE 00 04 02 0A 8C CF"},
      {"Night Light", "AE 00 0D 02 19 06 BE", "AE 00 04 02 0A 8C CF"},
      {"Nighttime", {}, "AE 00 04 02 0A 8C CF"},
  };
  for (const auto& c : cases) {
    home.whites.pick(home.device(2), 4000);
    home.clock.advance(1s);
    home.told(2);
    home.previews.applyPreview(libraryScene(home, c.scene));
    home.clock.advance(1s);
    for (const int bulb : {0, 1}) {
      const QStringList told = home.told(bulb);
      EXPECT_EQ(told.size(), 1) << c.scene;
      if (!c.bulbs.isEmpty()) {
        EXPECT_EQ(told.value(0), c.bulbs) << c.scene;
      }
    }
    EXPECT_EQ(home.told(2).value(0), c.whiteLamp) << c.scene;
    EXPECT_EQ(home.told(3), QStringList()) << "a switch has nothing to show";
  }
}

TEST(ScenePreview, LeavesNoTrace) {
  ScenesAtHome home({colorBulb(1)});
  const auto bulb = home.device(0);
  const int scene = keep(home, libraryScene(home, "Rio"));
  const std::pair<const char*, std::function<void()>> states[] = {
      {"white", [&] { home.whites.pick(bulb, 4000); }},
      {"coloured",
       [&] {
         bulb->setColors(QList<PickedColor>(5, home.services.pickedColorFromXy({0.2, 0.2})));
         bulb->confirmLightMode(LightMode::Color);
       }},
      {"candle", [&] { bulb->setEffect({.effectType = EffectType::Candle, .playing = true}); }},
      {"a scene that moves",
       [&] {
         home.run(home.runtime.toggleScenePlayback(scene));
         home.run(home.runtime.toggleScenePlayback(scene));
       }},
      {"off", [&] { home.run(bulb->setPower(false)); }}};
  for (const auto& [what, begin] : states) {
    begin();
    home.clock.advance(2s);
    const QString before = lookOf(home.lamp(0));
    for (const char* tried : {"Adrift", "Night Light", "Nighttime"}) {
      home.previews.applyPreview(libraryScene(home, tried));
      home.clock.advance(30ms);  // Through the pages in one swipe.
    }
    home.clock.advance(1s);
    EXPECT_NE(lookOf(home.lamp(0)), before) << what;
    home.told(0);
    home.previews.restoreDeviceStates();
    home.clock.advance(20ms);
    home.previews.applyPreview(libraryScene(home, "Shine"));  // Opened again at once.
    home.clock.advance(1s);
    home.previews.restoreDeviceStates();
    home.clock.advance(2s);
    EXPECT_EQ(lookOf(home.lamp(0)), before) << what;
    EXPECT_EQ(bulb->power(), home.lamp(0).glow().on) << what;
  }
  EXPECT_EQ(home.scenes.scenes().size(), 1) << "what was tried is not kept";
}

TEST(ScenePreview, EndsWithOneWriteForAWhiteLight) {
  ScenesAtHome home({colorBulb(1)});
  home.whites.pick(home.device(0), 4000);
  home.clock.advance(1s);
  home.previews.applyPreview(libraryScene(home, "Adrift"));
  home.clock.advance(60ms);
  home.told(0);
  home.previews.restoreDeviceStates();
  home.clock.advance(1s);
  const QStringList told = home.told(0);
  EXPECT_EQ(told.value(0), "AE 00 04 02 0F A0 4A");
  EXPECT_TRUE(told.filter(QRegularExpression("^AE 00 (03|0E)")).isEmpty()) << "no colours after it";
}

TEST(SceneRuntime, ATapShowsPlaysAndStops) {
  ScenesAtHome home({colorBulb(1), colorBulb(2), wallSwitch()});
  const int adrift = keep(home, libraryScene(home, "Adrift"));
  const int other = keep(home, libraryScene(home, "Rio"));
  for (const int light : {0, 1}) home.run(home.device(light)->setPower(false));
  EXPECT_TRUE(statusOf(home, adrift).playable);

  using State = SceneCardPlayState;
  const struct {
    QString ending;
    State state;
  } taps[] = {{"00 08", State::Static}, {"01 0F", State::DynamicPalette}, {"00 08", State::Static}};
  for (const auto& tap : taps) {
    for (const int light : {0, 1}) home.told(light);
    const auto outcome = home.run(home.runtime.toggleScenePlayback(adrift));
    EXPECT_EQ(outcome.result(), SceneApplyOutcome::Applied);
    for (const int light : {0, 1}) {
      EXPECT_EQ(home.told(light), QStringList(adriftFrame + tap.ending));
      EXPECT_TRUE(home.device(light)->power()) << "the screen knows that it shines";
      EXPECT_EQ(home.device(light)->currentScene()->isPlaying(),
                tap.state == State::DynamicPalette);
    }
    EXPECT_EQ(statusOf(home, adrift).playState, tap.state);
    EXPECT_EQ(home.runtime.currentSceneId(), adrift);
  }
  EXPECT_EQ(home.told(2), QStringList()) << "a switch plays no scene";

  const QFuture<SceneApplyOutcome> tapped = toFuture(home.runtime.toggleScenePlayback(other));
  EXPECT_EQ(statusOf(home, other).playState, State::Static) << "the card does not wait for lights";
  EXPECT_EQ(statusOf(home, adrift).playState, State::Inactive);
  home.clock.advance(1s);
  const QList<QColor> shown = home.device(0)->displayColors();
  home.scenes.deleteScene(other);
  home.clock.advance(1s);
  EXPECT_EQ(home.device(0)->currentScene(), nullptr);
  EXPECT_EQ(home.device(0)->displayColors(), shown) << "the light shines on";
  EXPECT_EQ(home.runtime.currentSceneId(), std::nullopt);
}

TEST(SceneRuntime, GivesAWhiteLampWhite) {
  ScenesAtHome home({whiteLamp()});
  const struct {
    const char* scene;
    std::optional<int> program;
    QString told;
  } cases[] = {{"colours", {}, "AE 00 04 02 0A 8C CF"},
               {"a program made of colours", 5, "AE 00 04 02 0A 8C CF"},
               {"a white program", 3, "AE 00 0D 02 98 03"}};
  for (const auto& c : cases) {
    SceneModel scene = libraryScene(home, "Adrift");
    scene.brightness = 0.6;
    scene.presetId = c.program;
    if (c.program) scene.colors.resize(1);
    const int id = keep(home, scene);
    home.whites.pick(home.device(0), 6000);
    home.clock.advance(1s);
    home.told(0);
    EXPECT_TRUE(statusOf(home, id).playable) << c.scene;
    home.run(home.runtime.toggleScenePlayback(id));
    EXPECT_TRUE(home.told(0).value(0).startsWith(c.told)) << c.scene;
    EXPECT_NEAR(home.lamp(0).glow().brightness, 0.6, 0.01) << c.scene;
    EXPECT_EQ(home.runtime.currentSceneId(), id) << c.scene;
  }
}

TEST(SceneRuntime, ASceneMovesWhenItsColorsDiffer) {
  ScenesAtHome home({colorBulb(1)});
  SceneModel scene = libraryScene(home, "Adrift");
  scene = *home.scenes.findById(keep(home, scene));
  EXPECT_TRUE(statusOf(home, scene.id).dynamicPlayable || statusOf(home, scene.id).playable);
  home.run(home.runtime.toggleScenePlayback(scene.id));
  EXPECT_TRUE(statusOf(home, scene.id).dynamicPlayable);
  scene.colors.fill(scene.colors.first());
  home.scenes.updateScene(scene);
  EXPECT_FALSE(statusOf(home, scene.id).dynamicPlayable) << "it has been edited";
}

TEST(SceneRuntime, ASlowLightHoldsUpNobody) {
  QList<LightModel> roster;
  for (int i = 1; i <= 10; ++i) roster << colorBulb(i);
  ScenesAtHome home(roster);
  home.lamp(3).faults.writeTime = 10s;
  const int scenes[] = {keep(home, libraryScene(home, "Adrift")),
                        keep(home, libraryScene(home, "Rio"))};
  for (const int scene : scenes) {
    const auto tapped = toFuture(home.runtime.toggleScenePlayback(scene));
    home.clock.advance(100ms);
    for (int i = 0; i < 10; ++i) {
      if (i == 3) continue;
      EXPECT_EQ(home.told(i).size(), 1) << "light " << i << ", scene " << scene;
    }
    EXPECT_EQ(statusOf(home, scene).playState, SceneCardPlayState::Static);
  }
  const auto tapped = toFuture(home.runtime.toggleScenePlayback(scenes[1]));
  home.clock.advance(100ms);
  EXPECT_TRUE(home.lamp(0).glow().scenePlays) << "the third tap did not wait, either";
  home.clock.advance(1min);
  EXPECT_EQ(home.runtime.currentSceneId(), scenes[1]);
}

TEST(SceneRuntime, AsksTheLightsThatASceneWasMadeFor) {
  ScenesAtHome home({colorBulb(1), colorBulb(2)});
  const int own = keep(home, libraryScene(home, "Adrift"), QStringList(home.lamp(0).address()));
  const int oneColor = keep(home, libraryScene(home, "Bright"));
  home.run(home.runtime.toggleScenePlayback(own));
  EXPECT_EQ(home.told(0).size(), 1);
  EXPECT_EQ(home.told(1).size(), 0);
  EXPECT_TRUE(statusOf(home, own).dynamicPlayable);
  home.run(home.runtime.toggleScenePlayback(oneColor));
  EXPECT_FALSE(statusOf(home, oneColor).dynamicPlayable) << "nothing in it can move";

  home.lamp(0).unplug();
  home.clock.advance(1min);
  EXPECT_FALSE(statusOf(home, own).playable);
  EXPECT_TRUE(statusOf(home, oneColor).playable);
  EXPECT_EQ(home.run(home.runtime.toggleScenePlayback(own)).result(), SceneApplyOutcome::Refused);
}

TEST(SceneRuntime, FollowsItsLights) {
  ScenesAtHome home({colorBulb(1), colorBulb(2), colorBulb(3)});
  const int adrift = keep(home, libraryScene(home, "Adrift"));
  const auto play = [&] {
    while (statusOf(home, adrift).playState != SceneCardPlayState::DynamicPalette) {
      home.run(home.runtime.toggleScenePlayback(adrift));
    }
  };
  play();
  home.lamp(0).unplug();
  home.clock.advance(1min);
  EXPECT_EQ(home.runtime.currentState().sessions.at(0).members().size(), 2)
      << "the others go on without it";
  home.whites.pick(home.device(1), 3000);
  home.clock.advance(1s);
  EXPECT_EQ(home.runtime.currentSceneId(), std::nullopt) << "changed by hand";
  EXPECT_FALSE(home.lamp(2).glow().scenePlays) << "the third comes to rest";

  home.lamp(0).plugIn();
  home.clock.advance(1min);
  play();
  EXPECT_TRUE(home.lamp(0).glow().scenePlays);
  home.devices.removeDevice(home.device(2));
  home.clock.advance(1s);
  EXPECT_EQ(home.runtime.currentSceneId(), std::nullopt) << "all lights are others now";
}

TEST(SceneRuntime, AMovingSceneWithoutLightsThatMoveCanBeAppliedAgain) {
  for (const bool hadBulb : {true, false}) {
    ScenesAtHome home(hadBulb ? QList{whiteLamp(), colorBulb(1)} : QList{whiteLamp()});
    SceneModel scene = libraryScene(home, "Adrift");
    scene.autoPlay = true;
    const int adrift = keep(home, scene);
    home.run(home.runtime.toggleScenePlayback(adrift));
    ASSERT_EQ(statusOf(home, adrift).playState, SceneCardPlayState::DynamicPalette);
    if (hadBulb) home.lamp(1).unplug();
    home.clock.advance(1min);
    home.lamp(0).operate({light_command::Brightness, QByteArray(1, 20)});
    home.clock.advance(1s);
    const auto tapped = home.run(home.runtime.toggleScenePlayback(adrift));
    EXPECT_EQ(tapped.result(), SceneApplyOutcome::Applied);
    EXPECT_NEAR(home.lamp(0).glow().brightness, scene.brightness, 0.01);
  }
}

TEST(SceneRuntime, EndsWhenAllLightsAreDimmedTogether) {
  ScenesAtHome home({colorBulb(1), colorBulb(2)});
  home.run(home.runtime.toggleScenePlayback(keep(home, libraryScene(home, "Adrift"))));
  ASSERT_TRUE(home.runtime.currentSceneId());
  const auto allLights = makeController<SceneGlobalController>(home.devices, home.status);
  allLights->setAllBrightness(0.3);
  home.clock.advance(1s);
  EXPECT_EQ(home.runtime.currentSceneId(), std::nullopt);
  EXPECT_NEAR(home.lamp(1).glow().brightness, 0.3, 0.01);
}

TEST(SceneRuntime, WhatIsAlreadyShownIsNotSentAgain) {
  ScenesAtHome home({colorBulb(1)});
  const int adrift = keep(home, libraryScene(home, "Adrift"));
  const auto framesOf = [&](const std::function<void()>& change) {
    change();
    home.clock.advance(1s);
    home.told(0);
    home.run(home.runtime.makeSceneCurrentOnAllLights(adrift));
    return home.told(0).size();
  };
  EXPECT_EQ(framesOf([] {}), 1);
  EXPECT_EQ(framesOf([] {}), 0);
  EXPECT_EQ(framesOf([&] { home.run(home.device(0)->setPower(false)); }), 1) << "it was off";
  EXPECT_EQ(framesOf([&] {
              const BlePacket music = phoneMicrophoneRhythmRequest({{255, 96, whiteD65}});
              home.run(home.device(0)->session().send(music));
            }),
            1)
      << "music has played over it";
  EXPECT_EQ(framesOf([&] {
              SceneModel changed = *home.scenes.findById(adrift);
              changed.colors.move(0, 4);
              home.scenes.updateScene(changed);
            }),
            1)
      << "the scene is another";
  EXPECT_EQ(framesOf([&] {
              home.lamp(0).unplug();
              home.clock.advance(10s);
              home.lamp(0).plugIn();
              home.clock.advance(1min);
            }),
            1)
      << "who knows what it shows after a power cut";
}

}  // namespace

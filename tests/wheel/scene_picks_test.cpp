/*
 * Runs one table of cases through sceneColorsWith, which works the colours picked for single
 * lights into the five colours of a scene. Each case spells its colours as letters, from which a
 * scene and a list of picks are built, and the result is compared with the expected letters. The
 * four lights are made once and shared by all cases.
 */
#include "scene_picks.h"

#include <gtest/gtest.h>

// Each letter is a colour. The lamps have one each, the first and the second of a scene's; strips
// show all five.
TEST(ScenePicks, ASceneTakesOverWhatWasPickedForItsLights) {
  // These are indices into lights, so they have to keep the order in which the loop below creates
  // the lights.
  enum { lamp, secondLamp, strip, secondStrip };
  using Lights = QList<int>;
  SteppedClock clock;
  LightServices services{clock};
  DeviceList lights;
  for (const int colors : {1, 1, 5, 5}) {
    const auto id = QStringLiteral("C4:00:00:00:00:0%1").arg(lights.size());
    lights << BleDevice::create(1, id, "Light", services);
    lights.last()->storeDeviceInfo(DeviceInfo{.colorPoints = colors});
  }
  const auto colorsOf = [](const QString& letters) {
    QList<SceneColorPoint> colors;
    for (const QChar letter : letters) {
      // Only cieX tells letters apart: 'R' becomes 82 / 256 = 0.320 and 'a' becomes 97 / 256 =
      // 0.379.
      colors << SceneColorPoint{.cieX = letter.unicode() / 256.0, .cieY = 0.3};
    }
    return colors;
  };
  const struct {
    const char* what;
    Lights inScene;
    QList<std::pair<int, QString>> picks;
    const char* before;
    const char* after;
  } cases[] = {
      {"a lamp that is alone", {lamp}, {{lamp, "R"}}, "aaaaa", "RRRRR"},
      {"another has the same colour", {lamp, secondLamp}, {{lamp, "R"}}, "aaaaa", "Raaaa"},
      {"a strip shows them all", {lamp, strip}, {{lamp, "R"}}, "aaaaa", "Raaaa"},
      {"two lamps", {lamp, secondLamp}, {{lamp, "R"}, {secondLamp, "B"}}, "abcde", "RBcde"},
      {"both ends of two strips",
       {strip, secondStrip},
       {{strip, "Rbcde"}, {secondStrip, "abcdB"}},
       "abcde",
       "RbcdB"},
      {"the same end",
       {strip, secondStrip},
       {{strip, "Rbcde"}, {secondStrip, "Bbcde"}},
       "abcde",
       "Bbcde"},
      {"a strip that was coloured after a lamp leaves it its colour",
       {lamp, strip},
       {{lamp, "R"}, {strip, "XbcdY"}},
       "abcde",
       "RbcdY"},
      {"a lamp whose pin was joined with that of a strip",
       {lamp, strip},
       {{strip, "XbYdZ"}, {lamp, "Y"}},
       "abcde",
       "XbYdZ"},
      {"one that was only looked at",
       {lamp, strip},
       {{strip, "Rbcde"}, {lamp, "a"}},
       "abcde",
       "Rbcde"},
  };
  for (const auto& c : cases) {
    // The list of lights starts empty rather than unset, because the next line dereferences it.
    SceneModel scene{.colors = colorsOf(c.before), .activeDeviceIds = QStringList()};
    for (const int light : c.inScene) *scene.activeDeviceIds << lights[light]->deviceId();
    QList<ScenePick> picks;
    for (const auto& [light, colors] : c.picks) {
      // A single colour belongs to the light's place in the scene: secondLamp in {lamp,
      // secondLamp} has index 1 and so replaces the 'b' of "abcde". Picks of five colours start at
      // 0.
      const qsizetype place = colors.size() == 1 ? c.inScene.indexOf(light) : 0;
      // The scene's own colour goes along so that a pick without a change can be told from a real
      // one. In the last case the lamp's 'a' equals colors[0], and the strip's 'R' stays.
      picks << ScenePick{lights[light], colorsOf(colors), scene.colors[place]};
    }
    EXPECT_EQ(sceneColorsWith(picks, scene, lights), colorsOf(c.after)) << c.what;
  }
}

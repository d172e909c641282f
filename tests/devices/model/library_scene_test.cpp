#include "library_scene.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QSet>

#include "color_bridge.h"
#include "preset_scenes.h"
#include "translation_store.h"

namespace {

TEST(LibraryScene, ColorsStandInForAPictureFromWarmToBlue) {
  const auto color = [](double x, double y) { return PickedColor::create({x, y}, {}, Qt::white); };
  const PickedColor red = color(0.68, 0.31), green = color(0.17, 0.7), blue = color(0.15, 0.06);
  EXPECT_EQ(displayOrderedColors({blue, green, red}), QList<PickedColor>({red, green, blue}));
}

TEST(LibraryScene, HasTheTemperatureOfItsNameUnlessAnotherWasStated) {
  const struct {
    const char* what;
    LibraryScene scene;
    int kelvin;
  } cases[] = {
      {"by its name", {.name = "Adrift"}, 2681},
      {"the space belongs to the name", {.name = "City of love "}, 2198},
      {"another name", {.name = "City of love"}, 4000},
      {"a plant by its longer name", {.name = "Flowering Boost"}, 4206},
      {"stated", {.name = "Adrift", .statedTemperature = 3000}, 3000},
      {"too cold", {.name = "Adrift", .statedTemperature = 7000}, 6500},
      {"too warm", {.name = "Adrift", .statedTemperature = 500}, 1000},
      {"4000 K from the server", {.name = "Adrift", .sceneId = "12"}, 4000},
  };
  for (const auto& c : cases) EXPECT_EQ(c.scene.colorTemperature(), c.kelvin) << c.what;
}

TEST(LibraryScene, UnderstandsMired) {
  const struct {
    double mired;
    int kelvin;
  } cases[] = {{455, 2198},  {499.9, 2000}, {153.846, 6500}, {100, 6500},
               {1200, 1000}, {0, 4000},     {1e-320, 6500},  {NAN, 4000}};
  for (const auto& c : cases) EXPECT_EQ(miredToKelvin(c.mired), c.kelvin) << c.mired;
}

TEST(PresetScenes, AreOfferedWithTheirPicturesAndPlacesOnTheWheel) {
  initTranslations();
  translationStore().setLocale({"en", {}});
  ColorBridge colors;
  const QList<LibraryScene> scenes = presetLibraryScenes(
      [&](const QColor& color) { return colors.mapper.colorToColorPoint(color); });
  ASSERT_EQ(scenes.size(), 9);
  EXPECT_EQ(scenes[5].name, "Night Light");
  EXPECT_EQ(scenes[5].brightness, 0.1);
  EXPECT_EQ(scenes[5].presetId, 6);
  EXPECT_EQ(scenes[5].colors.first().color(), QColor(180, 65, 21));

  QSet<QString> pictures;
  for (const LibraryScene& scene : scenes) {
    EXPECT_EQ(scene.colorTemperature(), 4000);
    EXPECT_TRUE(QFile::exists(":/qt/qml/Vantrel/scene_ui/kit/images/" + scene.localImageName));
    pictures.insert(scene.localImageName);
    const PickedColor& color = scene.colors.first();
    const XyPoint under = colors.mapper.pickerDisplayPointToXy(color.displayPoint());
    EXPECT_NEAR(under.x, color.xy().x, 0.03) << qPrintable(scene.name);
    EXPECT_NEAR(under.y, color.xy().y, 0.03) << qPrintable(scene.name);
  }
  EXPECT_EQ(pictures.size(), 9);
}

TEST(PresetScenes, LendTheirPictures) {
  const struct {
    const char* what;
    SceneModel scene;
    const char* picture;
  } cases[] = {
      {"its own", {.id = 2, .presetId = 9}, "scenes/prescene_9.svg"},
      {"an unknown preset: by its id", {.id = 4, .presetId = 12}, "scenes/prescene_4.svg"},
      {"a scene of the user", {.id = 250}, "scenes/prescene_1.svg"},
      {"no number at all", {.id = 0, .presetId = 0}, "scenes/prescene_1.svg"},
  };
  for (const auto& c : cases) EXPECT_EQ(presetSceneImageAsset(c.scene), c.picture) << c.what;
}

}  // namespace

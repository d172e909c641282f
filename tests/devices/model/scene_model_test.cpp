#include "scene_model.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

TEST(XyPoint, ForgivesRoundingButNoOtherColor) {
  const XyPoint point{0.3, 0.4};
  EXPECT_EQ(point, (XyPoint{0.3 + 1e-10, 0.4}));
  EXPECT_FALSE(point == (XyPoint{0.3 + 1e-8, 0.4}));
}

TEST(SceneModel, KeepsItsTemperatureInTheRangeOfScenes) {
  EXPECT_EQ(SceneModel{.colorTemperature = 9000}.colorTemperature, 6500);
  EXPECT_EQ(SceneModel{.colorTemperature = 0}.colorTemperature, 1000);
  EXPECT_EQ(SceneModel{}.colorTemperature, 4000);
  SceneModel scene;
  scene.colorTemperature = 500;
  EXPECT_EQ(scene.colorTemperature, 1000);
}

TEST(SceneModel, GivesItsColorsInTheOrderOfTheSlots) {
  const struct {
    const char* what;
    std::optional<QList<int>> slotOrder;
    QList<QRgb> colors;
  } cases[] = {
      {"none: as stored", std::nullopt, {0xff000001, 0xff000002, 0xff000003}},
      {"counted from 1", QList<int>{3, 1, 2}, {0xff000003, 0xff000001, 0xff000002}},
      {"counted from 0", QList<int>{2, 0, 1}, {0xff000003, 0xff000001, 0xff000002}},
      {"a colour twice", QList<int>{1, 1, 2}, {0xff000001, 0xff000002, 0xff000003}},
      {"one too few", QList<int>{2, 1}, {0xff000001, 0xff000002, 0xff000003}},
      {"out of range", QList<int>{2, 3, 4}, {0xff000001, 0xff000002, 0xff000003}},
  };
  for (const auto& c : cases) {
    const SceneModel scene{
        .colors = {{.rgbValue = 0xff000001}, {.rgbValue = 0xff000002}, {.rgbValue = 0xff000003}},
        .slotOrder = c.slotOrder};
    QList<QRgb> colors;
    for (const QColor& color : scene.orderedColors()) colors << color.rgba();
    EXPECT_EQ(colors, c.colors) << c.what;
  }
}

TEST(SceneModel, MovesAtThePaceOfTheLights) {
  const struct {
    const char* what;
    int speed, colors;
    std::chrono::seconds cycle;
  } cases[] = {
      {"slowest", 1, 2, 540s},
      {"quickest", 12, 5, 5s},
      {"no such speed", 0, 3, 15s},
      {"no colour yet", 6, 0, 33s},
  };
  for (const auto& c : cases)
    EXPECT_EQ(sceneColorCycleDuration(c.speed, c.colors), c.cycle) << c.what;
}

}  // namespace

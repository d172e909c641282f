/*
 * Checks which five colours the wheel takes for a light: its own picked ones, or those of its
 * current scene. The tests store device info, colours, mode and scene straight in a light object,
 * without a connection, and read the palette anew after each change. Where there are fewer than
 * five colours, the last one fills the remaining places.
 */
#include "palette_source.h"

#include <gtest/gtest.h>

namespace {

class PaletteSourceTest : public testing::Test {
 protected:
  PaletteSourceTest() { light->storeDeviceInfo(DeviceInfo{.colorPoints = 1}); }

  static SceneColorPoint color(QRgb rgb) { return {0.3, 0.3, rgb, 0, 0}; }
  void bindScene(QList<int> slotOrder = {}) {
    SceneModel scene{.id = 100,
                     .colors = {color(0xff00ff00), color(0xff0000ff), color(0xffff0000)}};
    // The light is second in the scene, so its share begins with the second colour.
    scene.activeDeviceIds = QStringList{QStringLiteral("other"), light->deviceId()};
    // Left unset without an order, so that the scene's own sequence holds.
    if (!slotOrder.isEmpty()) scene.slotOrder = slotOrder;
    light->storeCurrentScene(std::make_shared<SceneViewModel>(scene));
  }
  QList<QRgb> shown() const {
    QList<QRgb> colors;
    for (const PaletteColorPoint& point : paletteSource(*light)) colors.append(point.color->rgb());
    return colors;
  }

  SteppedClock clock;
  LightServices services{clock};
  std::shared_ptr<BleDevice> light =
      BleDevice::create(1, QStringLiteral("C4:00:00:00:00:01"), QStringLiteral("Lamp"), services);
};

TEST_F(PaletteSourceTest, SingleColoredLightsShareAScene) {
  bindScene();
  const QRgb green = 0xff00ff00, blue = 0xff0000ff, red = 0xffff0000;
  // Starting at the second of green, blue and red gives blue, red and, round the end, green, which
  // then fills up to five.
  EXPECT_EQ(shown(), (QList<QRgb>{blue, red, green, green, green}))
      << "second light, second colour";
  light->storeDeviceInfo(DeviceInfo{.colorPoints = 5});
  EXPECT_EQ(shown(), (QList<QRgb>{green, blue, red, red, red})) << "this one shows them all";
  bindScene({2, 3, 1});
  // The numbers count from one: 2, 3, 1 picks blue, red and green.
  EXPECT_EQ(shown(), (QList<QRgb>{blue, red, green, green, green}));
}

TEST_F(PaletteSourceTest, ALightsOwnColorsCountMore) {
  bindScene();
  // Two colours for five places, the second of them black. The first must come through unchanged,
  // the black one is replaced, and the fifth place repeats the replacement.
  light->storePickedColors(QList<PickedColor>{{color(0xff123456)}, {color(0xff000000)}});
  const auto palette = paletteSource(*light);
  EXPECT_EQ(palette[0].color->rgb(), 0xff123456);
  EXPECT_TRUE(isUsableColor(palette[1].color)) << "no light shines black";
  EXPECT_EQ(palette[4], palette[1]);
  light->storeLightMode(LightMode::PreScene);
  // The picked colours are still stored; the change of mode alone brings the scene back.
  EXPECT_EQ(shown().first(), 0xff0000ff) << "but now the scene shines";
}

TEST_F(PaletteSourceTest, CountsTheColorsOfALight) {
  const struct {
    const char* what;
    // What the light reports, the class it gets on the wheel, and how many points it has. A light
    // with white only is of class 0 but still has one point, three fall back to one, and seven are
    // cut to five.
    int told, onTheWheel, points;
  } cases[] = {{"only white", 0, 0, 1},
               {"one", 1, 1, 1},
               {"three count as one", 3, 1, 1},
               {"five", 5, 5, 5},
               {"more", 7, 5, 5}};
  for (const auto& c : cases) {
    light->storeDeviceInfo(DeviceInfo{.colorPoints = c.told});
    EXPECT_EQ(colorSlotClassOfDevice(*light), c.onTheWheel) << c.what;
    EXPECT_EQ(colorSlotCount(*light), c.points) << c.what;
  }
  light->storeDeviceInfo(std::nullopt);
  EXPECT_EQ(colorSlotCount(*light), 5) << "it has not told yet";
}

}  // namespace

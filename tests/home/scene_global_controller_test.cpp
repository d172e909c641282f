/*
 * Checks the one header that stands for several lights: its label, mean brightness and colors, and
 * the switch, slider and music stop that act on them. A test stores or simulates lights, fetches
 * the controller from the container and changes either side. Changes in the lights reach the
 * header through the event loop, so processEvents runs before it is read. Tests that count bytes
 * advance the simulated clock first.
 */
#include "home_fixture.h"

namespace {

class SceneGlobalControllerTest : public HomeTest {
 protected:
  // As the home page does.
  SceneGlobalController& all() {
    container.lazy<SceneGlobalController>(
        [this] { return makeController<SceneGlobalController>(devices, status); });
    return *container.find<SceneGlobalController>();
  }
  // All that was written to the simulated light from now on.
  QList<QByteArray> writesDuring(const std::function<void()>& action) {
    QList<QByteArray> writes;
    const auto watch = QObject::connect(&plugin->light(0), &SimulatedLight::bytesTravelled,
                                        [&](bool toTheLight, QByteArray bytes) {
                                          if (toTheLight) writes << bytes.toHex(' ').toUpper();
                                        });
    action();
    clock.advance(std::chrono::seconds(1));
    // The lambda holds writes by reference, so the connection is cut before the list is returned.
    QObject::disconnect(watch);
    return writes;
  }
};

TEST_F(SceneGlobalControllerTest, SumsUpTheLights) {
  storeLights(2);
  SceneGlobalController& all = this->all();
  EXPECT_EQ(all.connectionLabel(), "All lights connected");
  EXPECT_EQ(all.gradientColors().size(), 4) << "of ten";
  all.setDevicesOnOff(false);
  QCoreApplication::processEvents();
  EXPECT_FALSE(all.anyLightOn());
  EXPECT_DOUBLE_EQ(all.globalBrightness(), 0.01);
  EXPECT_TRUE(all.gradientColors().isEmpty());

  int refreshes = 0;
  // Connected after the switch-off was processed, so that only the brightness changes below are
  // counted.
  QObject::connect(&all, &SceneGlobalController::globalBrightnessChanged, [&] { ++refreshes; });
  for (const double brightness : {0.1, 0.2, 0.6}) light(0)->setBrightness(brightness);
  light(1)->setBrightness(0.2);
  QCoreApplication::processEvents();
  EXPECT_EQ(refreshes, 1) << "many changes, one new header";
  EXPECT_TRUE(all.anyLightOn());
  // (0.6 + 0.2) / 2; the earlier 0.1 and 0.2 of the first light leave no trace.
  EXPECT_DOUBLE_EQ(all.globalBrightness(), 0.4);

  light(0)->setBrightness(0.0004);
  light(1)->setBrightness(0);
  QCoreApplication::processEvents();
  // The plain mean would be 0.0002; the header shows 0.001 instead.
  EXPECT_DOUBLE_EQ(all.globalBrightness(), 0.001);

  light(1)->setBrightness(0.8);
  light(1)->capabilities().storeDeviceType(4);  // A wall switch.
  light(0)->setBrightness(0.4);
  QCoreApplication::processEvents();
  // Counting the switch would give (0.4 + 0.8) / 2 = 0.6.
  EXPECT_DOUBLE_EQ(all.globalBrightness(), 0.4);

  addSimulatedLight(false);
  EXPECT_EQ(all.connectionLabel(), "2 lights connected");
  EXPECT_EQ(all.lightCount(), 3);
  devices.removeDevice(light(0));
  // After the first removal light(0) is the former second light, so the two equal lines remove two
  // lights.
  devices.removeDevice(light(0));
  EXPECT_EQ(all.connectionLabel(), "") << "the one left is out of reach";
  EXPECT_FALSE(all.anyControllable());
}

TEST_F(SceneGlobalControllerTest, ItsSliderWakesALightThatIsOff) {
  const auto lamp = addSimulatedLight();
  ASSERT_TRUE(status.isDeviceReady(*lamp));
  spawn(lamp->setPower(false), "[Test]");
  clock.advance(std::chrono::seconds(1));
  ASSERT_FALSE(plugin->light(0).glow().on);

  const QList<QByteArray> writes = writesDuring([&] { all().setAllBrightness(0.5); });
  ASSERT_GE(writes.size(), 2);
  EXPECT_EQ(writes[0], "AE 00 02 02 13 88 4D");
  EXPECT_EQ(writes[1], "AE 00 09 01 01 89");
  EXPECT_TRUE(plugin->light(0).glow().on);

  EXPECT_EQ(writesDuring([&] { all().setAllBrightness(0.6); }).size(), 1) << "it is on already";
  // Off again, so that the single write below shows that 0.001 leaves out the second write, which
  // the dark light got at 0.5.
  spawn(lamp->setPower(false), "[Test]");
  clock.advance(std::chrono::seconds(1));
  EXPECT_EQ(writesDuring([&] { all().setAllBrightness(0.001); }).size(), 1)
      << "nobody asks for light at the lowest end";
}

TEST_F(SceneGlobalControllerTest, SwitchesAllThatCanBeReached) {
  SceneGlobalController& all = this->all();
  all.setDevicesOnOff(true);
  EXPECT_FALSE(all.anyLightOn()) << "there is none";
  storeLights(2);
  const auto away = addSimulatedLight(false);
  all.setDevicesOnOff(true);
  EXPECT_TRUE(light(0)->power() && light(1)->power());
  EXPECT_FALSE(away->power());
  all.setDevicesOnOff(false);
  EXPECT_FALSE(light(0)->power() || light(1)->power());
}

TEST_F(SceneGlobalControllerTest, TakesLightsBackFromTheMusic) {
  const auto lamp = addSimulatedLight();
  SceneGlobalController& all = this->all();
  lamp->applyMicSettings({DeviceMicMode::Music});
  QCoreApplication::processEvents();
  EXPECT_TRUE(all.anyInMusicMode());
  // Fourteen characters are five bytes with their spaces. If nothing was written, value(0) gives
  // an empty array and the comparison fails without reading past the end.
  EXPECT_EQ(writesDuring([&] { all.stopMusicMode(); }).value(0).left(14), "AE 00 28 01 00");
  QCoreApplication::processEvents();
  EXPECT_FALSE(all.anyInMusicMode()) << "the light says so itself";
}

TEST_F(SceneGlobalControllerTest, AClosedOneNoLongerListens) {
  storeLights(1);
  const std::shared_ptr<SceneGlobalController> all = [&] {
    this->all();
    return container.find<SceneGlobalController>();
  }();
  // The shared pointer above keeps the controller alive past its removal, so its count can still
  // be read: 1, although the only light is gone.
  container.remove<SceneGlobalController>();
  light(0)->setBrightness(0.5);
  devices.removeDevice(light(0));
  QCoreApplication::processEvents();
  EXPECT_EQ(all->lightCount(), 1);
}

}  // namespace

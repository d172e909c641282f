#include "ble_device.h"

#include <gtest/gtest.h>

namespace {

struct Lights {
  SteppedClock clock;
  LightServices services{clock};

  std::shared_ptr<BleDevice> light(const QString& id = "AA:BB:CC:DD:EE:F1") {
    return BleDevice::create(3, id, "Lamp", services);
  }
};

TEST(BleDevice, ASessionBeginsAndEndsAnEpochOnce) {
  Lights lights;
  const auto light = lights.light();
  int ended = 0;
  QObject::connect(light.get(), &BleDevice::wentOffline, [&] { ++ended; });
  light->setSessionState(BleDeviceState::Connecting);
  light->setSessionState(BleDeviceState::Authored);
  light->confirmLightMode(LightMode::Color);
  const int epoch = light->sessionEpoch();
  light->setSessionState(BleDeviceState::Authored);
  EXPECT_EQ(light->sessionEpoch(), epoch);
  EXPECT_TRUE(light->isLightModeConfirmed());
  light->transitionToOffline(true);
  EXPECT_EQ(light->sessionEpoch(), epoch + 1);
  EXPECT_FALSE(light->isLightModeConfirmed());
  EXPECT_TRUE(light->needsReconnect());
  EXPECT_EQ(ended, 1);
  light->transitionToOffline(false);
  EXPECT_FALSE(light->needsReconnect());
}

TEST(BleDevice, GlowsInWhatItsModeShows) {
  Lights lights;
  lights.services.kelvinToColor = [](int kelvin) { return QColor(kelvin / 100, 0, 0); };
  const auto light = lights.light();
  const PickedColor red = PickedColor::create({0.6, 0.3}, {}, Qt::red);
  light->storePickedColors(QList<PickedColor>{red});
  EXPECT_TRUE(light->displayColors().isEmpty()) << "a light that is not ready is dark";
  light->setSessionState(BleDeviceState::Authored);
  int changes = 0;
  QObject::connect(light.get(), &BleDevice::displayColorsChanged, [&] { ++changes; });
  EXPECT_EQ(light->displayColors(), QList<QColor>({Qt::red, Qt::red})) << "no mode known yet";
  light->storeLightMode(LightMode::Temperature);
  EXPECT_EQ(light->displayColors(), QList<QColor>(2, QColor(40, 0, 0))) << "4000 K until it tells";
  light->storeLightMode(LightMode::PreScene);
  EXPECT_EQ(light->displayColors(), QList<QColor>({Qt::red, Qt::red})) << "its scene was deleted";
  light->storeCurrentScene(std::make_shared<SceneViewModel>(
      SceneModel{.colors = {{.rgbValue = 0xff00ff00}, {.rgbValue = 0xff0000ff}}}));
  EXPECT_EQ(light->displayColors(), QList<QColor>({Qt::green, Qt::blue}));
  light->currentScene()->setScene(SceneModel{.colors = {{.rgbValue = 0xffffffff}}});
  EXPECT_EQ(light->displayColors(), QList<QColor>(2, Qt::white)) << "follows an edited scene";
  EXPECT_EQ(changes, 4);
  light->storeLightMode(LightMode::Wakeup);
  EXPECT_EQ(light->displayColors(), QList<QColor>(2, QColor(27, 0, 0))) << "a sunrise is warm";
}

TEST(BleDevice, KeepsAShortTrailForTheSupport) {
  Lights lights;
  const auto light = lights.light();
  for (int i = 0; i < 41; ++i) light->recordDiagnostic(QString("step\n %1").arg(i));
  const QStringList trail = light->diagnosticTrailText().split(" | ");
  EXPECT_EQ(trail.size(), 40);
  EXPECT_TRUE(trail.first().endsWith(" step 1")) << trail.first().toStdString();
  light->setLastConnectionFailureReason(" \n ");
  EXPECT_EQ(light->lastConnectionFailureReason(), "Unknown BLE connection failure");
}

TEST(BleDevice, AMockLightIsReadyAtOnce) {
  Lights lights;
  const auto light = lights.light("mock-lamp-01");
  EXPECT_TRUE(light->isAuthorized());
  EXPECT_TRUE(light->power());
  EXPECT_EQ(light->displayColors().first(), QColor("#FF4D32"));
  EXPECT_EQ(light->displayColors().size(), 5);
  EXPECT_TRUE(light->capabilities().supports2ByteBrightness());
  EXPECT_FALSE(lights.light("Mock-lamp-01")->isMock());
}

}  // namespace

#include <QAbstractItemModelTester>
#include <QSignalSpy>

#include "home_fixture.h"

namespace {

class PairedLightTest : public HomeTest {
 protected:
  QStringList names(const PairedLightList& lights) {
    QStringList names;
    for (int row = 0; row < lights.rowCount(); ++row) {
      names << lights.data(lights.index(row), PairedLightList::LightRole)
                   .value<PairedLight*>()
                   ->deviceId()
                   .right(2);
    }
    return names;
  }
};

TEST_F(PairedLightTest, SaysInOneLineHowTheLightIs) {
  const auto lamp = addSimulatedLight();
  const PairedLight card(lamp, status);
  const struct {
    const char* what;
    std::function<void()> happens;
    QString status;
    bool on;
  } steps[] = {
      {"off", [&] { lamp->storePower(false); }, "off", false},
      {"on", [&] { lamp->storePower(true); }, "", true},
      {"a scene moves", [&] { lamp->storeScenePlaying(true); }, "Dynamic effect", true},
      {"music takes over", [&] { lamp->applyMicSettings({DeviceMicMode::Music}); }, "Sync active",
       false},
      {"and stops", [&] { lamp->applyMicSettings({DeviceMicMode::Disabled}); }, "Dynamic effect",
       true},
      {"its link is lost", [&] { lamp->transitionToOffline(false); }, "Offline", false},
      {"it comes back", [&] { lamp->setSessionState(BleDeviceState::Connecting); }, "Connecting",
       false},
  };
  for (const auto& step : steps) {
    step.happens();
    EXPECT_EQ(card.status(), step.status) << step.what;
    EXPECT_EQ(card.on(), step.on) << step.what;
  }
}

TEST_F(PairedLightTest, LeavesALightAloneThatIsOutOfReach) {
  const auto lamp = addSimulatedLight(false);
  PairedLight card(lamp, status);
  card.togglePower();
  card.setBrightness(0.5);
  EXPECT_FALSE(lamp->power());
  EXPECT_EQ(lamp->brightness(), 1);
}

TEST_F(PairedLightTest, CardsStayWhileTheListAroundThemChanges) {
  storeLights(4);
  PairedLightList lights(devices, status, container);
  const QAbstractItemModelTester tester(&lights,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
  const QSignalSpy resets(&lights, &QAbstractItemModel::modelReset);
  const QPersistentModelIndex third = lights.index(2);

  DeviceList order = devices.devices();
  order.move(3, 0);
  devices.updateDeviceOrder(order);
  EXPECT_EQ(names(lights), QStringList({"04", "01", "02", "03"}));
  devices.removeDevice(order[1]);
  devices.addDevice(BleDevice::create(1, "mock-lamp-05", "New", services));
  EXPECT_EQ(names(lights), QStringList({"04", "02", "03", "05"}));
  EXPECT_EQ(third.row(), 2) << "a running drag would go on";
  EXPECT_TRUE(resets.isEmpty());
}

}  // namespace

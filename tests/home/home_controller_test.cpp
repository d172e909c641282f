#include "home_controller.h"

#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "app_context.h"
#include "simulated_ble_plugin.h"

namespace {

// Fails once.
class StubbornPermissions : public BlePermissionService {
 public:
  QCoro::Task<QStringList> checkPermissions() override {
    if (++asked == 1) throw std::runtime_error("not now");
    co_return QStringList();
  }
  QCoro::Task<BlePermissionStatus> permissionStatus(QString) override {
    co_return BlePermissionStatus::Granted;
  }
  QCoro::Task<BlePermissionStatus> requestPermission(QString) override {
    co_return BlePermissionStatus::Granted;
  }
  int asked = 0;
};

TEST(HomeController, WakesBluetoothAgainAfterAFailure) {
  const QTemporaryDir folder;
  auto ownClock = std::make_unique<SteppedClock>();
  SteppedClock& clock = *ownClock;
  AppContext context(
      Storage(folder.path(), folder.path()),
      [](Clock& clock, const Settings&) { return std::make_shared<SimulatedBlePlugin>(clock); }, {},
      std::move(ownClock));
  StubbornPermissions permissions;
  context.container.put(makeController<HomeController>(HomeController::Services{
      .clock = clock,
      .navigator = context.navigator,
      .visibility = context.routeVisibility,
      .notices = context.notices,
      .server = context.serverEnvironment,
      .permissions = permissions,
      .bluetooth = context.bluetoothGate,
      .adapters = &context.adapters,
      .scenes = makeController<HomeSceneController>(
          HomeSceneController::Services{.scenes = context.scenes,
                                        .runtime = context.sceneRuntime,
                                        .devices = context.devices,
                                        .status = context.deviceStatus,
                                        .navigator = context.navigator,
                                        .notices = context.notices}),
      .lights = makeController<EditableDeviceGridController>(context.devices, context.notices),
      .libraryScenes = [] { return QList<LibraryScene>(); }}));
  clock.advance(std::chrono::seconds(2));
  EXPECT_EQ(permissions.asked, 2);
}

}  // namespace

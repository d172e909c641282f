#include "add_light_controller.h"

#include <gtest/gtest.h>

#include "lights_at_home.h"

using namespace std::chrono_literals;

namespace {

// A system that wants to be asked.
struct StrictPermissions : BlePermissionService {
  bool isMissing = true;
  bool grants = false;

  QCoro::Task<QStringList> checkPermissions() override {
    co_return isMissing ? QStringList("bluetooth") : QStringList();
  }
  QCoro::Task<BlePermissionStatus> permissionStatus(QString) override {
    co_return BlePermissionStatus::Denied;
  }
  QCoro::Task<BlePermissionStatus> requestPermission(QString) override {
    // A grant empties the list of the next check; a refusal leaves "bluetooth" in it.
    isMissing = !grants;
    co_return grants ? BlePermissionStatus::Granted : BlePermissionStatus::Denied;
  }
};

TEST(AddLightController, AsksBeforeTheFirstSearch) {
  for (const bool grants : {true, false}) {
    LightsAtHome home;
    Notices notices;
    StrictPermissions permissions;
    permissions.grants = grants;
    // Declared after all that its controllers refer to, so it is destroyed first.
    Container container;
    container.lazy<ScanController>([&] {
      return makeController<ScanController>(home.services, home.devices, home.reconnects,
                                            permissions, home.refused);
    });
    container.lazy<AddLightController>([&] {
      return makeController<AddLightController>(container.find<ScanController>(), permissions,
                                                notices);
    });
    AddLightController& page = *container.find<AddLightController>();
    home.clock.advance(1s);
    EXPECT_TRUE(page.asksForPermission());
    EXPECT_FALSE(page.isScanning());
    page.requestPermission();
    home.clock.advance(1s);
    // The question goes away after a refusal too; the readiness then tells the two apart.
    EXPECT_FALSE(page.asksForPermission());
    EXPECT_EQ(page.isScanning(), grants);
    EXPECT_EQ(page.readiness(), grants ? BleReadiness::Available : BleReadiness::Unauthorized);
  }
}

}  // namespace

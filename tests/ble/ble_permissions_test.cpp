/*
 * Checks how missing Bluetooth permissions are summed up and asked for, with the Windows service,
 * which lacks none, and with a made-up system that lacks two.
 */
#include "ble_permissions.h"

#include <gtest/gtest.h>

#include <QCoroTask>

namespace {

// A system that asks the user, who refuses the second question.
class AskingSystem : public BlePermissionService {
 public:
  QCoro::Task<QStringList> checkPermissions() override { co_return QStringList{"find", "connect"}; }
  QCoro::Task<BlePermissionStatus> permissionStatus(QString permission) override {
    co_return permission == "find" ? BlePermissionStatus::Denied
                                   : BlePermissionStatus::PermanentlyDenied;
  }
  QCoro::Task<BlePermissionStatus> requestPermission(QString permission) override {
    asked.append(permission);
    // Thrown inside a coroutine, this reaches whoever awaits the task. It must not keep the second
    // permission from being asked for.
    if (permission == "find") throw std::runtime_error("The question could not be shown");
    co_return BlePermissionStatus::Granted;
  }
  QStringList asked;
};

TEST(BlePermissions, NothingIsMissingOnWindows) {
  WindowsPermissionService windows;
  EXPECT_EQ(QCoro::waitFor(windows.readinessSummary()), BlePermissionService::Summary{});
  EXPECT_TRUE(QCoro::waitFor(requestBlePermissionIfNeeded(windows)));
}

TEST(BlePermissions, EachMissingOneIsAskedForEvenAfterAFailure) {
  AskingSystem system;
  EXPECT_EQ(QCoro::waitFor(system.readinessSummary()),
            (BlePermissionService::Summary{false, true, true}));
  // False although the second question is granted, since the first one failed.
  EXPECT_FALSE(QCoro::waitFor(requestBlePermissionIfNeeded(system)));
  EXPECT_EQ(system.asked, QStringList({"find", "connect"}));
}

}  // namespace

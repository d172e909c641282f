#include "ble_permissions.h"

#include "log.h"
#include "tasks.h"

QCoro::Task<BlePermissionService::Summary> BlePermissionService::readinessSummary() {
  Summary summary;
  for (const QString& permission : co_await checkPermissions()) {
    summary.canScan = false;
    const BlePermissionStatus status = co_await permissionStatus(permission);
    summary.anyDenied |= status == BlePermissionStatus::Denied;
    summary.anyPermanentlyDenied |= status == BlePermissionStatus::PermanentlyDenied;
  }
  co_return summary;
}

WindowsPermissionService::WindowsPermissionService() {
  appLog(QStringLiteral("[WindowsPermissionService] Initialized"));
}

QCoro::Task<bool> requestBlePermissionIfNeeded(BlePermissionService& service) {
  bool allGranted = true;
  for (const QString& permission : co_await service.checkPermissions()) {
    bool granted = false;
    try {
      granted = co_await service.requestPermission(permission) == BlePermissionStatus::Granted;
    } catch (...) {
      appLog(QStringLiteral("[requestBlePermissionIfNeeded] Error requesting %1: %2")
                 .arg(permission, describe(std::current_exception())));
    }
    allGranted &= granted;
  }
  co_return allGranted;
}

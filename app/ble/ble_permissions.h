#pragma once

#include <QCoroTask>
#include <QStringList>

#include "ble_enums.h"

// What the system wants the user to allow before lights can be looked for.
class BlePermissionService {
 public:
  virtual ~BlePermissionService() = default;

  // What is missing. Empty: lights can be looked for.
  virtual QCoro::Task<QStringList> checkPermissions() = 0;
  virtual QCoro::Task<BlePermissionStatus> permissionStatus(QString permission) = 0;
  // Lets the system ask the user.
  virtual QCoro::Task<BlePermissionStatus> requestPermission(QString permission) = 0;

  struct Summary {
    bool canScan = true;
    bool anyDenied = false;
    bool anyPermanentlyDenied = false;

    bool operator==(const Summary&) const = default;
  };
  QCoro::Task<Summary> readinessSummary();
};

// Windows, and Linux as well, let every program use Bluetooth.
class WindowsPermissionService final : public BlePermissionService {
 public:
  WindowsPermissionService();
  QCoro::Task<QStringList> checkPermissions() override { co_return QStringList(); }
  QCoro::Task<BlePermissionStatus> permissionStatus(QString) override {
    co_return BlePermissionStatus::Granted;
  }
  QCoro::Task<BlePermissionStatus> requestPermission(QString) override {
    co_return BlePermissionStatus::Granted;
  }
};

// Asks for everything that is missing, and answers whether nothing is missing any more.
QCoro::Task<bool> requestBlePermissionIfNeeded(BlePermissionService& service);

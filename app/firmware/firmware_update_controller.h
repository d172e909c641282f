#pragma once

#include <QQmlEngine>

#include "device_manager.h"
#include "firmware_repository.h"
#include "unfinished_updates.h"

// Decides for every light whether there is newer firmware that it may install, and offers it on the
// light itself: BleDevice::updateModel().
class FirmwareUpdateController : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")

 public:
  enum class FirmwareCheckStatus { Idle, Checking, Success, Error };
  Q_ENUM(FirmwareCheckStatus)
  // Of the check that a person started. The last result stays until the next.
  OBSERVABLE(FirmwareUpdateController, FirmwareCheckStatus, status, storeStatus)
  OBSERVABLE(FirmwareUpdateController, QString, errorText, storeErrorText)
  OBSERVABLE(FirmwareUpdateController, bool, checking, storeChecking, false)

 public:
  FirmwareUpdateController(DeviceManager& devices, FirmwareRepository& repository,
                           UnfinishedUpdates& unfinished, LightServices& services);

  // Asks the server for all models. One check at a time: `force` during another runs after it.
  QCoro::Task<void> checkAllUpdates(bool force);

 private:
  QCoro::Task<void> checkDeviceFirmware(QString deviceId);
  QCoro::Task<void> onDeviceListChanged();
  QCoro::Task<bool> fetchOtaWithRetry(QString model, int attempts, bool force = false);
  QCoro::Task<QStringList> fetchAll(bool force);
  void reassignAllDeviceUpdates();
  std::optional<FirmwareUpdateTarget> assignDeviceUpdate(BleDevice& light);
  std::optional<FirmwareUpdateTarget> findUpdate(const BleDevice& light) const;
  std::optional<FirmwareUpdateTarget> findSuccessor(const FirmwareUpdateTarget& target) const;
  void withdrawFromAbsent();

  DeviceManager& devices_;
  FirmwareRepository& repository_;
  UnfinishedUpdates& unfinished_;
  Clock& clock_;
  bool isForcedCheckPending_ = false;
  int lastDeviceListVersion_ = -1;
};

// The newest of the firmwares that the light may install; none when it has that or a newer one.
std::optional<FirmwareUpdateTarget> newestFirmwareFor(const DeviceInfo& light,
                                                      const QList<FirmwareModel>& firmwares);

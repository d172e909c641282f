#pragma once

#include <QtQml/qqmlregistration.h>

#include "firmware_failures.h"
#include "firmware_updater.h"

// One update of one light, as the screens follow it: how far it is, why it failed, and what the
// person can do next.
class FirmwareFlowProvider : public QObject {
  Q_OBJECT
  QML_ANONYMOUS

 public:
  enum class FirmwareUpdateFlowStep {
    Available,
    Downloading,
    Transferring,
    Verifying,
    Rebooting,
    Reconnecting,
    Success,
    Failed
  };
  Q_ENUM(FirmwareUpdateFlowStep)
  OBSERVABLE(FirmwareFlowProvider, FirmwareUpdateFlowStep, step, storeStep)
  OBSERVABLE(FirmwareFlowProvider, double, progress, storeProgress, 0)  // 0..1
  OBSERVABLE(FirmwareFlowProvider, FirmwareUpdateFailureReason, failureReason, storeFailureReason)

 public:
  FirmwareFlowProvider(std::shared_ptr<FirmwareUpdateServices> services,
                       std::shared_ptr<BleDevice> device, FirmwareUpdateTarget target);
  ~FirmwareFlowProvider() override;

  const std::shared_ptr<BleDevice>& device() const { return device_; }
  const FirmwareUpdateTarget& target() const { return target_; }
  const FirmwareUpdater& engine() const { return *engine_; }

  bool isUpdating() const;
  // The light has taken everything; only the last look at it failed.
  bool canRetryFirmwareVerification() const { return engine_->canRetryFirmwareVerification(); }
  // Nothing would be lost with it.
  bool isIdle() const;

  void startUpgrade();
  void retry();
  // Ends the update for good, unless the light has been told of it: then it answers false.
  bool giveUpDownload();

 signals:
  void completed();  // Once.

 private:
  void onEngineChanged();
  QCoro::Task<void> follow(QCoro::Task<void> run);
  void classifyFailure(const Failure& failure);

  const std::shared_ptr<BleDevice> device_;
  const FirmwareUpdateTarget target_;
  const std::shared_ptr<FirmwareUpdater> engine_;
};

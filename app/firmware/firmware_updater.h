#pragma once

#include <memory>

#include "ble_permissions.h"
#include "firmware_packages.h"
#include "observable.h"
#include "reconnect_scheduler.h"
#include "unfinished_updates.h"
#include "windows_dfu_service.h"

namespace firmware_update_stage {
Q_NAMESPACE

enum class DFUState {
  None,
  Downloading,
  Connecting,
  Starting,
  Uploading,
  Disconnecting,
  Rebooting,
  Reconnecting,
  Verifying,
  Completed,
  Aborted,
  Failed
};
Q_ENUM_NS(DFUState)

}  // namespace firmware_update_stage
using namespace firmware_update_stage;

// What all updates share.
struct FirmwareUpdateServices {
  Clock& clock;
  BlePermissionService& permissions;
  ReconnectScheduler& reconnects;
  FirmwarePackages packages;
  UnfinishedUpdates& unfinished;
  std::shared_ptr<WindowsDfuService> dfu;
  // Firmware of another kind has made another light of it.
  std::function<void(const std::shared_ptr<BleDevice>&)> onSwitched;

  // The one light that takes firmware right now. Two at a time would share the radio.
  QString transferring = {};
};

// Brings new firmware to one light: downloads it, makes the light take it, waits until the light is
// back, and looks what it has become. Whatever goes wrong in the middle, the next run goes on from
// there.
class FirmwareUpdater : public QObject, public std::enable_shared_from_this<FirmwareUpdater> {
  Q_OBJECT
  OBSERVABLE(FirmwareUpdater, DFUState, stage, storeStage, DFUState::None)
  // The light has not been told anything yet.
  OBSERVABLE(FirmwareUpdater, bool, downloading, storeDownloading, false)
  OBSERVABLE(FirmwareUpdater, double, downloadProgress, storeDownloadProgress, 0)  // 0..1
  OBSERVABLE(FirmwareUpdater, double, uploadProgress, storeUploadProgress, 0)      // 0..1
  OBSERVABLE(FirmwareUpdater, int, rebootCountdown, storeRebootCountdown, 0)       // In seconds.
  // The run has failed, but a step of it still goes on, and the light is not free before it ends.
  OBSERVABLE(FirmwareUpdater, bool, stopPending, storeStopPending, false)

 public:
  explicit FirmwareUpdater(std::shared_ptr<FirmwareUpdateServices> services);

  // Both end with a stage; a failure is kept. They throw only when the light is taken already.
  QCoro::Task<void> runFirmwareUpdate(FirmwareUpdateTarget target,
                                      std::shared_ptr<BleDevice> device);
  // Looks once more what has become of a light that has taken everything.
  QCoro::Task<void> retryFirmwareVerification();

  bool isActive() const { return isActive_; }
  bool canRetryFirmwareVerification() const;
  const Failure& failure() const { return failure_; }

  // Nobody is interested any more: the run ends after its current step. A download ends at once,
  // and the light is free.
  void dispose();

 private:
  QCoro::Task<void> finish(QCoro::Task<void> steps);
  QCoro::Task<void> update();
  QCoro::Task<void> download();
  QCoro::Task<void> lookAgain();

  QCoro::Task<void> bringFirmware();
  void claimRadio();
  QCoro::Task<void> sendToBootLoader();
  QCoro::Task<void> transfer();
  QCoro::Task<void> waitForReboot();
  QCoro::Task<void> reconnectAfterDfu();
  QCoro::Task<void> verifyFirmware();

  // Fails when the step takes too long, and keeps the light until it has really ended.
  QCoro::Task<void> bounded(QCoro::Task<void> step, Clock::Milliseconds limit);
  QCoro::Task<void> awaitStop(QFuture<void> step);
  void begin(const FirmwareUpdateTarget& target, const std::shared_ptr<BleDevice>& device);
  void endSession();
  void requireInterest() const;
  void requireReach() const;

  const std::shared_ptr<FirmwareUpdateServices> services_;
  std::optional<FirmwareUpdateTarget> target_;
  std::shared_ptr<BleDevice> device_;
  DfuPackage package_;
  bool isActive_ = false;
  bool isDisposed_ = false;
  Deferred<void> disposal_;
  // The light has taken everything, and nobody knows yet what it has become.
  bool isTransferCompleted_ = false;
  Failure failure_;
};

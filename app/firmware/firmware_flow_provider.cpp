#include "firmware_flow_provider.h"

#include <QPointer>

#include "log.h"

using enum FirmwareFlowProvider::FirmwareUpdateFlowStep;

FirmwareFlowProvider::FirmwareFlowProvider(std::shared_ptr<FirmwareUpdateServices> services,
                                           std::shared_ptr<BleDevice> device,
                                           FirmwareUpdateTarget target)
    : device_(std::move(device)),
      target_(std::move(target)),
      engine_(std::make_shared<FirmwareUpdater>(std::move(services))) {
  for (const auto changed :
       {&FirmwareUpdater::stageChanged, &FirmwareUpdater::downloadProgressChanged,
        &FirmwareUpdater::uploadProgressChanged}) {
    connect(engine_.get(), changed, this, &FirmwareFlowProvider::onEngineChanged);
  }
}

FirmwareFlowProvider::~FirmwareFlowProvider() { engine_->dispose(); }

bool FirmwareFlowProvider::isUpdating() const {
  return step() != Available && step() != Success && step() != Failed;
}

bool FirmwareFlowProvider::isIdle() const {
  return !engine_->isActive() && !engine_->stopPending() && !canRetryFirmwareVerification();
}

void FirmwareFlowProvider::startUpgrade() {
  if (engine_->stopPending() || (step() != Available && step() != Failed)) {
    return appLog(QStringLiteral("[FirmwareFlowProvider] 已经在升级中，跳过重复触发"));
  }
  storeFailureReason(FirmwareUpdateFailureReason::None);
  storeProgress(0);
  storeStep(Transferring);
  spawn(follow(engine_->runFirmwareUpdate(target_, device_)), "[FirmwareFlowProvider]");
}

void FirmwareFlowProvider::retry() {
  if (engine_->stopPending() || step() != Failed) return;
  if (!canRetryFirmwareVerification()) return startUpgrade();
  storeFailureReason(FirmwareUpdateFailureReason::None);
  storeStep(Reconnecting);
  spawn(follow(engine_->retryFirmwareVerification()), "[FirmwareFlowProvider]");
}

bool FirmwareFlowProvider::giveUpDownload() {
  if (!engine_->downloading()) return false;
  engine_->dispose();
  return true;
}

// The engine keeps what goes wrong on the way; what it throws has kept it from beginning.
QCoro::Task<void> FirmwareFlowProvider::follow(QCoro::Task<void> run) {
  const QPointer self(this);
  const Failure failure = co_await failureOf(std::move(run));
  if (self && failure) classifyFailure(failure);
}

void FirmwareFlowProvider::classifyFailure(const Failure& failure) {
  storeFailureReason(reasonOf(failure));
  storeStep(Failed);
}

void FirmwareFlowProvider::onEngineChanged() {
  switch (engine_->stage()) {
    case DFUState::None:
    case DFUState::Disconnecting:
      return;
    case DFUState::Downloading:
      storeProgress(engine_->downloadProgress());
      return storeStep(Downloading);
    case DFUState::Connecting:
    case DFUState::Starting:
    case DFUState::Uploading:
      storeProgress(engine_->uploadProgress());
      return storeStep(Transferring);
    case DFUState::Rebooting:
      return storeStep(Rebooting);
    case DFUState::Reconnecting:
      return storeStep(Reconnecting);
    case DFUState::Verifying:
      return storeStep(Verifying);
    case DFUState::Aborted:
    case DFUState::Failed:
      return classifyFailure(engine_->failure());
    case DFUState::Completed:
      if (step() == Success) return;
      device_->storeUpdateModel(std::nullopt);
      storeProgress(1);
      storeStep(Success);
      emit completed();
  }
}

#include "moc_firmware_flow_provider.cpp"

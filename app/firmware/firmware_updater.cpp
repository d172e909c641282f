/*
 * Takes one light through a firmware update: update() downloads the package, brings it to the
 * light, waits out the reboot, reconnects and compares what the light reports with what was
 * wanted. Both public coroutines mark the run with begin() and pass their steps to finish(), which
 * turns the outcome into a final stage. Steps report trouble by throwing. endSession() lets go of
 * the light; it is called by finish(), by dispose() during a download, or by awaitStop() when a
 * timed-out step was still going. The services are shared between updates, and their transferring
 * field keeps the radio to one light at a time.
 */
#include "firmware_updater.h"

#include "firmware_failures.h"
#include "light_session.h"
#include "log.h"
#include "reconnect_attempt.h"

using namespace std::chrono_literals;

namespace {

// Limits one disconnect, or one whole reconnect with its attempts and the waits between them.
constexpr auto kStepLimit = 90s;
constexpr auto kTransferLimit = 900s;
constexpr auto kRebootTime = 40s;
constexpr int kReconnects = 3;

QString describeFirmware(const QString& model, FirmwareType type, int version) {
  return QStringLiteral("%1/%2/%3").arg(model, enumText(type)).arg(version);
}

// Tries up to three times, with 2 s before the second and the third. A light that is already
// authorized ends it at once. A link in any phase but Offline is closed first, so that
// reconnecting does not start on a half-open one.
QCoro::Task<void> comeBack(Clock& clock, std::shared_ptr<BleDevice> light) {
  for (int attempt = 1; attempt <= kReconnects; ++attempt) {
    if (attempt > 1) co_await clock.wait(2s);
    if (light->isAuthorized()) co_return;
    if (light->linkPhase() != BleLinkPhase::Offline) co_await light->session().disconnect();
    const bool isBack = co_await reconnect(light);
    if (isBack) co_return;
  }
  throw std::runtime_error("Device did not reconnect and authenticate after DFU");
}

}  // namespace

FirmwareUpdater::FirmwareUpdater(std::shared_ptr<FirmwareUpdateServices> services)
    : services_(std::move(services)) {}

QCoro::Task<void> FirmwareUpdater::runFirmwareUpdate(FirmwareUpdateTarget target,
                                                     std::shared_ptr<BleDevice> device) {
  // Keeps the updater alive until the coroutine ends, even if its owner lets go meanwhile.
  const auto self = shared_from_this();
  // A step left over from a timed-out run still has the light, so stopPending() bars a new run
  // just as isActive_ does.
  if (isDisposed_ || isActive_ || stopPending()) co_return;
  begin(target, device);
  isTransferCompleted_ = false;
  co_await finish(update());
}

QCoro::Task<void> FirmwareUpdater::retryFirmwareVerification() {
  const auto self = shared_from_this();
  if (isDisposed_ || !canRetryFirmwareVerification()) co_return;
  begin(*target_, device_);
  // Should this fail as well, then all of the update has to be done again.
  isTransferCompleted_ = false;
  co_await finish(lookAgain());
}

// True only after a run that got past its transfer, so target_ and device_ are set when the retry
// reads them. An aborted run does not qualify.
bool FirmwareUpdater::canRetryFirmwareVerification() const {
  return !isActive_ && !stopPending() && isTransferCompleted_ && stage() == DFUState::Failed;
}

void FirmwareUpdater::begin(const FirmwareUpdateTarget& target,
                            const std::shared_ptr<BleDevice>& device) {
  // Comes first: if the light is taken already, this throws before any state of the updater has
  // changed.
  device->beginFirmwareUpdate(target);
  target_ = target;
  device_ = device;
  isActive_ = true;
  failure_ = {};
  storeStage(DFUState::None);
  storeDownloadProgress(0);
  storeUploadProgress(0);
  storeRebootCountdown(0);
}

QCoro::Task<void> FirmwareUpdater::finish(QCoro::Task<void> steps) {
  const Failure failure = co_await failureOf(std::move(steps));
  if (!isActive_) co_return;  // The light may be in other hands by now.
  isActive_ = false;
  // While a step still goes on, the session is left to awaitStop(), which sees from isActive_
  // being false that the run is over.
  if (!stopPending()) endSession();
  if (isDisposed_) co_return;
  if (!failure) {
    storeStage(DFUState::Completed);
    co_return;
  }
  appLog(QStringLiteral("[FirmwareUpdater] update failed: ") + failure.text());
  failure_ = failure;
  // Aborted stands for a cancelled transfer only. A timeout, a lost light or a wrong version ends
  // as Failed.
  storeStage(failure.as<FirmwareUpdateAbortedException>() ? DFUState::Aborted : DFUState::Failed);
}

void FirmwareUpdater::endSession() {
  // The claim may belong to another light, for instance when claimRadio() refused this one, so
  // only its own is cleared.
  if (services_->transferring == device_->deviceId()) services_->transferring.clear();
  device_->endFirmwareUpdate();
  services_->unfinished.offer();
}

// After the download this only sets the flag, and the run stops at its next requireInterest().
// During the download isActive_ is cleared as well, so that finish() does nothing more when the
// fetch comes back.
void FirmwareUpdater::dispose() {
  isDisposed_ = true;
  disposal_.complete();
  if (!downloading()) return;
  isActive_ = false;
  storeDownloading(false);
  endSession();
}

void FirmwareUpdater::requireInterest() const {
  if (isDisposed_) throw GivenUpError("Nobody waits for the update");
}

// One that is half updated answers nobody, and still takes the rest.
void FirmwareUpdater::requireReach() const {
  if (device_->isAuthorized() || services_->unfinished.contains(device_->deviceId())) return;
  throw FirmwareDisconnectedException(QStringLiteral("The light is not connected"));
}

// ---- What an update consists of

QCoro::Task<void> FirmwareUpdater::update() {
  // Asked before the download, to spare it for a light out of reach. bringFirmware() asks again,
  // as the light may be lost in the meantime.
  requireReach();
  co_await download();
  requireInterest();
  const bool isAllowed = co_await requestBlePermissionIfNeeded(services_->permissions);
  if (!isAllowed) throw std::runtime_error("Bluetooth connect permission is required");
  co_await bringFirmware();
  // From here on a failure can be followed by retryFirmwareVerification(), without a new download.
  isTransferCompleted_ = true;
  if (target_->isProtocolSwitch()) {
    // It is another light now, and has to be added anew.
    services_->unfinished.forget(device_->deviceId());
    device_->setAutoReconnectEnabled(false);
    co_return;
  }
  co_await waitForReboot();
  co_await reconnectAfterDfu();
  co_await verifyFirmware();
}

// First of all: a light that has left the air for a package that nobody can read is lost.
QCoro::Task<void> FirmwareUpdater::download() {
  const auto onProgress = [this](double part) { storeDownloadProgress(part); };
  storeDownloading(true);
  storeStage(DFUState::Downloading);
  // Held as a future, so that its result can still be read after failureOf() has waited for it.
  const QFuture<DfuPackage> package =
      toFuture(services_->packages.fetch(target_->firmware, onProgress, disposal_.future()));
  const Failure failure = co_await failureOf(package);
  // Reset before a failure is passed on, because dispose() and the page both go by this flag.
  storeDownloading(false);
  if (failure) std::rethrow_exception(failure.error);
  package_ = package.result();
}

// Uses the package_ of the run before. A light that does not come back may still be waiting in its
// boot loader, so the transfer is tried once more before giving up.
QCoro::Task<void> FirmwareUpdater::lookAgain() {
  const Failure failure = co_await failureOf(reconnectAfterDfu());
  if (failure) {
    // Perhaps only the last step got lost, and it still waits for that.
    const Failure rest = co_await failureOf(transfer());
    // The first failure is the one to tell: the light did not come back.
    if (rest) std::rethrow_exception(failure.error);
    co_await waitForReboot();
    co_await reconnectAfterDfu();
  }
  co_await verifyFirmware();
}

// An authorized light is told to change over and then gets the package. Any other may be waiting
// for it already, so the transfer is tried at once. Only if that finds no DFU service is the light
// reconnected, told, and given the package in a second try. Other failures go straight to the
// caller.
QCoro::Task<void> FirmwareUpdater::bringFirmware() {
  requireInterest();
  requireReach();
  claimRadio();  // Before the light is told anything.
  if (!device_->isAuthorized()) {
    // An attempt to reconnect that is under way would take the link away again.
    const ReconnectPause pause = services_->reconnects.pause();
    co_await pause.quiet;
  }
  const bool isReady = device_->isAuthorized();
  if (isReady) co_await sendToBootLoader();
  const Failure failure = co_await failureOf(transfer());
  if (!failure) co_return;
  if (isReady || !failure.as<DfuServiceMissing>()) std::rethrow_exception(failure.error);
  // It does not wait for firmware, and was only out of reach.
  co_await reconnectAfterDfu();
  co_await sendToBootLoader();
  co_await transfer();
}

// An empty id means the radio is free. The same light may claim it again, as transfer() does after
// bringFirmware().
void FirmwareUpdater::claimRadio() {
  QString& transferring = services_->transferring;
  if (!transferring.isEmpty() && transferring != device_->deviceId()) {
    throw std::runtime_error("Another native DFU transfer is still active");
  }
  transferring = device_->deviceId();
}

QCoro::Task<void> FirmwareUpdater::sendToBootLoader() {
  requireInterest();
  // Stored before the command goes out, so that the record exists even if the program ends just
  // after the light has obeyed.
  services_->unfinished.keep(*device_, *target_);
  const Failure unheard = co_await failureOf(device_->setFirmwareType(target_->firmwareType));
  if (unheard) {
    services_->unfinished.forget(device_->deviceId());  // Without a package it shines again soon.
    throw FirmwareDisconnectedException(unheard.text());
  }
  co_await services_->clock.wait(500ms);
  storeStage(DFUState::Disconnecting);
  co_await bounded(device_->session().disconnect(), kStepLimit);
  co_await services_->clock.wait(2s);
}

QCoro::Task<void> FirmwareUpdater::transfer() {
  requireInterest();
  claimRadio();
  const QString id = device_->deviceId();
  // A session that outlives its time limit can still report, and must not overwrite the final
  // stage.
  const auto tell = [self = shared_from_this()](DFUState stage) {
    if (self->isActive_) self->storeStage(stage);
  };
  const DfuTransferListener listener{.onConnecting = [tell] { tell(DFUState::Connecting); },
                                     .onTransferStarting = [tell] { tell(DFUState::Starting); },
                                     .onProgress =
                                         [self = shared_from_this(), tell](int percent) {
                                           // 45 percent is stored as 0.45.
                                           self->storeUploadProgress(percent / 100.0);
                                           tell(DFUState::Uploading);
                                         }};
  const Failure failure = co_await failureOf(bounded(
      services_->dfu->startSecureDfuSession(id, package_, listener, target_->isProtocolSwitch()),
      kTransferLimit));
  if (!failure) {
    services_->transferring.clear();
    co_return;
  }
  // After a timeout the session still runs. This asks it to stop, so that awaitStop() sees its end
  // sooner.
  if (stopPending()) services_->dfu->abortSecureDfuSession(id);
  if (failure.as<DfuCancelled>()) throw FirmwareUpdateAbortedException();
  // DfuServiceMissing keeps its type because bringFirmware() decides by it; other failures of the
  // session are wrapped below.
  if (stopPending() || failure.as<DfuServiceMissing>()) std::rethrow_exception(failure.error);
  throw FirmwareUnknownFailureException(QStringLiteral("DFU -1/0: ") + failure.text());
}

// Shows 40, 39 and so on down to 1, a second each, then 0. Interest is checked before each second,
// so a disposed run does not sit out the whole wait.
QCoro::Task<void> FirmwareUpdater::waitForReboot() {
  storeStage(DFUState::Rebooting);
  for (auto left = kRebootTime; left > 0s; left -= 1s) {
    requireInterest();
    storeRebootCountdown(int(left.count()));
    co_await services_->clock.wait(1s);
  }
  storeRebootCountdown(0);
}

QCoro::Task<void> FirmwareUpdater::reconnectAfterDfu() {
  requireInterest();
  storeStage(DFUState::Reconnecting);
  const Failure failure =
      co_await failureOf(bounded(comeBack(services_->clock, device_), kStepLimit));
  if (failure) throw FirmwareDisconnectedException(failure.text());
}

QCoro::Task<void> FirmwareUpdater::verifyFirmware() {
  requireInterest();
  storeStage(DFUState::Verifying);
  DeviceInfo now = co_await device_->queryVersion(false);
  const FirmwareModel& wanted = target_->firmware;
  // For Boot the second answer replaces the first, and only that one is compared.
  if (wanted.type == FirmwareType::Boot) now = co_await device_->queryVersion(true);
  services_->unfinished.forget(device_->deviceId());  // Whatever it says, it shines again.
  // All three must match: if version 12 is wanted, an answer of 11 fails even when model and type
  // agree.
  if (now.softwareVersion == wanted.version && now.modelNumber == wanted.model &&
      now.firmwareType == wanted.type) {
    co_return;
  }
  throw FirmwareVerificationException(
      describeFirmware(target_->modelNumber, target_->firmwareType, target_->softwareVersion),
      describeFirmware(now.modelNumber, now.firmwareType, now.softwareVersion),
      describeFirmware(wanted.model, wanted.type, wanted.version));
}

// ---- Steps that may hang

QCoro::Task<void> FirmwareUpdater::bounded(QCoro::Task<void> step, Clock::Milliseconds limit) {
  const QFuture<void> running = toFuture(std::move(step));
  const Failure failure = co_await failureOf(withTimeout(services_->clock, limit, running));
  // Only the time limit leaves the step unfinished here. The flag must be set before the throw,
  // since finish() reads it to decide who ends the session.
  if (!running.isFinished()) {
    storeStopPending(true);
    spawn(awaitStop(running), "[FirmwareUpdater]");
  }
  if (failure) std::rethrow_exception(failure.error);
}

QCoro::Task<void> FirmwareUpdater::awaitStop(QFuture<void> step) {
  const auto self = shared_from_this();
  co_await failureOf(step);
  storeStopPending(false);
  // The run may have gone on, as when lookAgain() tries a transfer after a reconnect that took too
  // long. Then finish() ends the session.
  if (!isActive_) endSession();
}

#include "moc_firmware_updater.cpp"

/*
 * Searches for new lights and brings at most one per search into the device list. beginScan()
 * quietens the radio, checks readiness and listens. Results gather in the candidates until a tick
 * each second finds the time is up, and completeDiscovery() then ends the scan and commissions the
 * first suitable candidate. Other calls can come in at each co_await, so isStarting_ and
 * isCompleting_ keep two runs apart, and isClosed() is checked after waits. Changes of readiness
 * or visibility stop the scan, and recoverScanning() takes it up again.
 */
#include "scan_controller.h"

#include <QScopeGuard>
#include <algorithm>

#include "device_id.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

// In seconds. Who has found something needs no more patience than the first.
constexpr int kShortestDiscovery = 5;
constexpr int kLongestDiscovery = 30;

void log(const QString& text) { appLog(QStringLiteral("[ScanController] ") + text); }

// Meant for states other than Available. All but Unauthorized, a disabled location service
// included, become BluetoothDisabled, which recoverScanning() recognizes as a block.
CommissioningProblem problemOf(BleReadiness readiness) {
  return readiness == BleReadiness::Unauthorized ? CommissioningProblem::PermissionDenied
                                                 : CommissioningProblem::BluetoothDisabled;
}

// Disconnected, Cancelled and Unknown share the default.
CommissioningProblem problemOf(PairingFailureCause cause) {
  switch (cause) {
    case PairingFailureCause::Timeout:
      return CommissioningProblem::ConnectionTimeout;
    case PairingFailureCause::AuthRejected:
      return CommissioningProblem::AuthorizationFailed;
    case PairingFailureCause::PermissionDenied:
      return CommissioningProblem::PermissionDenied;
    default:
      return CommissioningProblem::Unknown;
  }
}

}  // namespace

ScanController::ScanController(LightServices& services, DeviceManager& devices,
                               ReconnectScheduler& reconnects, BlePermissionService& permissions,
                               QStringList& refused, IsHalfUpdated isHalfUpdated)
    : services_(services),
      devices_(devices),
      reconnects_(reconnects),
      refused_(refused),
      isHalfUpdated_(std::move(isHalfUpdated)),
      adapter_(services.adapters->create()),
      readiness_(adapter_, permissions, services.clock),
      candidates_(services, refused),
      discovery_(services.clock) {
  // scanPhase() is worked out from the scanning flag, the pairing phase and the candidates, so a
  // change in any of these three is passed on as a change of phase.
  for (const auto changed :
       {&ScanController::isScanningChanged, &ScanController::pairingPhaseChanged}) {
    connect(this, changed, this, &ScanController::scanPhaseChanged);
  }
  connect(&candidates_, &ScanCandidates::listChanged, this, &ScanController::scanPhaseChanged);
  connect(&readiness_, &ScanReadiness::stateChanged, this, &ScanController::onReadinessChanged);
}

// Held until onClose(). quietenRadio() dereferences it, so no scan may begin before this has run.
void ScanController::onInit() { reconnectPause_ = reconnects_.pause(); }

void ScanController::onClose() {
  // commission() finds the controller closed when the cancelled session returns, and stores
  // neither light nor failure.
  if (session_) session_->cancel();
  spawn(stopScan(), "[ScanController]");
  reconnectPause_.reset();
}

// ---- What it is doing

bool ScanController::isPairingActive() const {
  return pairingPhase() != PairingSessionPhase::Idle &&
         pairingPhase() != PairingSessionPhase::Success &&
         pairingPhase() != PairingSessionPhase::Failure;
}

ScanFlowPhase ScanController::scanPhase() const {
  // Pairing takes precedence over scanning. Idle and Failure fall through, so after a failure a
  // candidate that is still listed gives CandidateFound.
  switch (pairingPhase()) {
    case PairingSessionPhase::Preparing:
    case PairingSessionPhase::PhysicalConnecting:
    case PairingSessionPhase::Cleanup:
      return ScanFlowPhase::Connecting;
    case PairingSessionPhase::ProtocolSettingUp:
    case PairingSessionPhase::PairingCommand:
    case PairingSessionPhase::Authenticating:
      return ScanFlowPhase::Authorizing;
    case PairingSessionPhase::Initializing:
    case PairingSessionPhase::Persisting:
      return ScanFlowPhase::Initialized;
    case PairingSessionPhase::Success:
      return ScanFlowPhase::Ready;
    default:
      break;
  }
  if (!candidates().isEmpty()) return ScanFlowPhase::CandidateFound;
  return isScanning() ? ScanFlowPhase::Scanning : ScanFlowPhase::Idle;
}

// ---- Looking for lights

void ScanController::startScan(bool resetResults) {
  if (isClosed()) return;
  // Only noted while a light is being commissioned. completeDiscovery() makes up for it, and then
  // keeps the commissioned lights whatever resetResults was here.
  if (isCompleting_) {
    log(QStringLiteral("配对进行中，延后扫描请求"));
    isScanPostponed_ = true;
    return;
  }
  // Raised before the adapter does anything, as the wish to scan. If stopScan() lowers it while
  // beginScan() waits, beginScan() gives up. If startScan() raises it again in that time, the run
  // under way carries on.
  storeScanning(true);
  if (isStarting_) return log(QStringLiteral("Coalescing concurrent startScan request"));
  spawn(beginScan(resetResults), "[ScanController]");
}

QCoro::Task<void> ScanController::beginScan(bool resetResults) {
  const auto alive = keepAlive();
  log(QStringLiteral("startScan(resetResults: %1)").arg(QVariant(resetResults).toString()));
  // Comes before the clearing, so a scan that is already running keeps its candidates.
  if (adapter_->isScanning()) co_return log(QStringLiteral("底层已在扫描中"));
  // A Success left from the last light would otherwise hide the new scan in scanPhase().
  storePairingPhase(PairingSessionPhase::Idle);
  candidates_.clear();
  bool isReady = false;
  {
    isStarting_ = true;
    // Lowers the flag on an exception too. Left up, it would make startScan() turn away every
    // later request.
    const auto started = qScopeGuard([this] { isStarting_ = false; });
    co_await quietenRadio();
    isReady = co_await readiness_.check();
  }
  if (!isScanning() || isClosed()) co_return;  // Stopped meanwhile.
  if (!isReady) {
    log(QStringLiteral("Bluetooth adapter not ready"));
    // The issue also lets recoverScanning() start again once the adapter becomes available.
    storeScanIssue(problemOf(readiness()));
    co_return storeScanning(false);
  }

  storeScanIssue(CommissioningProblem::None);
  wasInterrupted_ = false;
  // The page's rescan passes false, so lights added by earlier searches stay listed.
  if (resetResults) storeCommissionedDevices({});
  log(QStringLiteral("Starting BLE discovery scan"));
  scan_ = adapter_->startScan().listen(
      {.value = [this](const AdapterScanResult& result) { onScanResult(result); },
       .error = [this](const std::exception_ptr& error) { onScanError(error); }});
  discoveryTicks_ = 0;
  discovery_.startRepeating(1s, [this] { onDiscoveryTick(); });
}

// Lights on their way back would disturb the scan. They are given up for now.
QCoro::Task<void> ScanController::quietenRadio() {
  for (const std::shared_ptr<BleDevice>& light : devices_.devices()) {
    // Lights that are connected already are left alone.
    if (light->linkPhase() != BleLinkPhase::Connecting) continue;
    log(QStringLiteral("Aborting in-flight reconnect for %1 before scan").arg(light->label()));
    spawn(light->session().disconnect(true), "[ScanController]");
  }
  const QFuture<void> quiet = reconnectPause_->quiet;
  // Waits at most 500 ms. Running out of time comes back as a value, and the scan starts all the
  // same.
  const Failure late = co_await failureOf(withTimeout(services_.clock, 500ms, quiet));
  if (late) log(QStringLiteral("Reconnect pause wait exceeded 500ms; starting scan immediately"));
}

QCoro::Task<void> ScanController::stopScan() {
  log(QStringLiteral("stopScan()"));
  // The steps up to the co_await run within the call, even when the task is spawned, so callers
  // see isScanning() false at once. Stopping the ticks first keeps a second completeDiscovery()
  // from starting.
  discovery_.stop();
  scan_.end();
  // Drops the lights still waiting for a name, so that none is listed after the scan has ended.
  candidates_.removeNameless();
  storeScanning(false);
  co_await adapter_->stopScan();
}

void ScanController::onScanResult(const AdapterScanResult& result) {
  // Lights that are in the device list already are not offered again.
  if (devices_.findById(result.id)) return;
  candidates_.hear(result);
}

void ScanController::onScanError(const std::exception_ptr& error) {
  log(QStringLiteral("Scan stream error: ") + describe(error));
  // Borrows the classification of pairing errors, of which only the missing permission matters
  // here.
  const bool isForbidden = classifyPairingFailure(error) == PairingFailureCause::PermissionDenied;
  if (isForbidden) readiness_.storeState(BleReadiness::Unauthorized);
  storeScanIssue(isForbidden ? CommissioningProblem::PermissionDenied
                             : CommissioningProblem::ScanFailed);
  spawn(stopScan(), "[ScanController] Failed scan cleanup error:");
}

// ---- Interruptions

void ScanController::onReadinessChanged() {
  emit readinessChanged();
  if (readiness() == BleReadiness::Available) return recoverScanning();
  storeScanIssue(problemOf(readiness()));
  // While beginScan() is still waiting for its own check, it deals with the answer itself and is
  // not stopped from here.
  if (isScanning() && !isStarting_) spawn(stopScan(), "[ScanController]");
}

void ScanController::setVisible(bool isVisible) {
  if (isVisible) {
    log(QStringLiteral("App resumed, auto recovering state"));
    recoverScanning();
  } else if (isScanning()) {
    // Set only if a scan was running, so coming back to the front does not begin one by itself.
    // beginScan() clears it once the adapter is ready.
    wasInterrupted_ = true;
    spawn(stopScan(), "[ScanController]");
  }
}

// Goes on with a scan that something else has ended, or kept from beginning.
void ScanController::recoverScanning() {
  const bool wasBlocked = scanIssue() == CommissioningProblem::BluetoothDisabled ||
                          scanIssue() == CommissioningProblem::PermissionDenied;
  // Does nothing during commissioning, nor after a scan that ended in the ordinary way.
  if (isCompleting_ || !(wasBlocked || wasInterrupted_)) return;
  // Once a light has been added the list is kept.
  startScan(commissionedDevices().isEmpty());
}

// ---- From the air into the list of lights

void ScanController::onDiscoveryTick() {
  ++discoveryTicks_;
  // Without a candidate the search ends at tick 30. One heard by tick 3 is acted on at tick 5,
  // which leaves time for a nearer one, and a first one heard after tick 12 is acted on at tick
  // 13.
  if (discoveryTicks_ < (candidates().isEmpty() ? kLongestDiscovery : kShortestDiscovery)) return;
  spawn(completeDiscovery(), "[ScanController]");
}

QCoro::Task<void> ScanController::completeDiscovery() {
  const auto alive = keepAlive();
  isCompleting_ = true;
  // An exception comes back as a value, so the flag is lowered in any case and postponed scans are
  // not held up for good.
  const Failure failure = co_await failureOf(commissionNearest());
  isCompleting_ = false;
  if (failure) {
    log(QStringLiteral("discovery/commissioning failed: ") + failure.text());
    storeScanIssue(CommissioningProblem::Unknown);
    storePairingPhase(PairingSessionPhase::Failure);  // Or nobody could leave the page.
  }
  // The request is used up even if the controller has been closed.
  if (std::exchange(isScanPostponed_, false) && !isClosed()) startScan(false);
}

QCoro::Task<void> ScanController::commissionNearest() {
  // A copy, because stopScan() changes the candidates and the iterator must outlive that wait. The
  // list is ranked already, so the first match is the nearest light that has not refused, if there
  // is one.
  const QList<ScanCandidate> found = candidates();
  const auto nearest = std::find_if(found.begin(), found.end(), [](const ScanCandidate& each) {
    // Where the system cannot tell, the light is tried. Only a clear false rules it out.
    return each.pairable.value_or(true);
  });
  // Before the scan ends, or it would look for a moment as if nothing came after it.
  if (nearest != found.end()) storePairingPhase(PairingSessionPhase::Preparing);
  co_await stopScan();
  if (isClosed()) co_return;
  appLog(QStringLiteral("[SMOKE_BLE_SCAN] event=discovery_completed ticks=%1 candidate_count=%2")
             .arg(discoveryTicks_)
             .arg(found.size()));
  if (nearest != found.end()) {
    co_await commission(nearest->device);
  } else if (!found.isEmpty()) {
    // They belong to somebody else until they are reset.
    storeScanIssue(CommissioningProblem::NeedsPowerCycle);
  } else if (commissionedDevices().isEmpty()) {
    // Not set when lights were added earlier in the visit. The page then says that no more were
    // found.
    storeScanIssue(CommissioningProblem::ScanTimeout);
  }
}

QCoro::Task<void> ScanController::commission(std::shared_ptr<BleDevice> light) {
  log(QStringLiteral("开始配网流程: ") + light->label());
  light->setAutoReconnectEnabled(false);
  const auto session = std::make_shared<PairingSession>(
      light, reconnects_, [this](PairingSessionPhase phase) { storePairingPhase(phase); });
  // Lets onClose() cancel the attempt, while the local pointer keeps the session alive until run()
  // has returned.
  session_ = session;
  const std::optional<PairingFailure> failure = co_await session->run();
  session_.reset();
  if (isClosed()) co_return;
  const QString id = light->deviceId().toLower();
  // Taken out first and appended again on refusal, so a light that refuses twice moves to the end:
  // "a, b" becomes "b, a" when "a" refuses. The id is in lower case because the ranking looks it
  // up that way.
  refused_.removeOne(id);
  // It lets nobody in before it has the rest of its firmware, which its card offers.
  const bool isHalfUpdated = failure && isHalfUpdated_(light->deviceId());
  if (failure && !isHalfUpdated) {
    // The next search asks the others first, or this one would keep them all out.
    refused_ << id;
    co_return reportFailure(*light, *failure);
  }
  storePairingPhase(PairingSessionPhase::Persisting);
  // A half-updated light gets here in spite of its failure and is stored like any other.
  const bool isStored = co_await store(light);
  if (!isStored) {
    storeScanIssue(CommissioningProblem::NotStored);
    co_return storePairingPhase(PairingSessionPhase::Failure);
  }

  log(QStringLiteral("配网成功入库: ") + light->label());
  candidates_.remove(light->deviceId());
  storeCommissionedDevices(commissionedDevices() << light);
  storePairingPhase(PairingSessionPhase::Success);
  // This light has not let anybody in, so it is not sent a command.
  if (isHalfUpdated) co_return;
  log(QStringLiteral("触发 IdentifyAction 闪烁确认: ") + light->name());
  // Not awaited, so a failure here does not take back the Success above.
  spawn(light->setPower(true), "[ScanController] IdentifyAction 执行忽略:");
}

// Turns an exception from addDevice() into false. The disconnection stands after the handler
// because C++ allows no co_await inside a catch block.
QCoro::Task<bool> ScanController::store(std::shared_ptr<BleDevice> light) {
  try {
    devices_.addDevice(light);
    co_return true;
  } catch (const std::exception& error) {
    log(QStringLiteral("%1 can't be stored: %2").arg(light->label(), error.what()));
  }
  // A light that stays connected to nobody would never be found again.
  co_await failureOf(light->session().disconnect());
  co_return false;
}

void ScanController::reportFailure(const BleDevice& light, const PairingFailure& failure) {
  log(QStringLiteral("配对失败: %1, 阶段: %2, 归类: %3, 原因: %4%5")
          .arg(light.label(), enumName(failure.stage), enumName(failure.cause), failure.reason,
               failure.cleanupError.isEmpty()
                   ? QString()
                   : QStringLiteral(", cleanupError: ") + failure.cleanupError));
  if (failure.cause == PairingFailureCause::PermissionDenied) {
    // Makes readiness() agree with the failure, so that the page's settings button leads to the
    // Bluetooth privacy settings.
    readiness_.storeState(BleReadiness::Unauthorized);
  }
  // The issue is stored before the phase, so whoever reacts to Failure can already read the
  // reason.
  storeScanIssue(problemOf(failure.cause));
  storePairingPhase(PairingSessionPhase::Failure);
}

// Takes a light out of the candidates, this visit's list and the device list. The visit's list is
// changed as a copy and stored whole, so the page sees a single change.
void ScanController::forgetDevice(const std::shared_ptr<BleDevice>& device) {
  candidates_.remove(device->deviceId());
  DeviceList rest = commissionedDevices();
  rest.removeIf(
      [&](const auto& each) { return sameDeviceId(each->deviceId(), device->deviceId()); });
  storeCommissionedDevices(rest);
  devices_.removeDevice(device);
}

#include "moc_scan_controller.cpp"

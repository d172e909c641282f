/*
 * Turns the state of a shared ScanController into the texts and flags that a QML page binds to.
 * Opening the page asks for a permission summary, and then either starts a scan or leaves the page
 * asking until requestPermission() is called. Apart from the permission flag and the list of added
 * lights, the getters work their answers out from the scan controller on demand, so the one
 * changed() signal stands for all of them and has to follow every change of state. The texts also
 * compare the number of lights added so far with the number at the last rescan().
 */
#include "add_light_controller.h"

#include "ble_permissions.h"
#include "log.h"
#include "system_settings.h"
#include "translate.h"

AddLightController::AddLightController(std::shared_ptr<ScanController> scan,
                                       BlePermissionService& permissions, Notices& notices)
    : scan_(std::move(scan)), permissions_(permissions), notices_(notices) {
  for (const auto signal : {&ScanController::scanPhaseChanged, &ScanController::scanIssueChanged,
                            &ScanController::readinessChanged}) {
    connect(scan_.get(), signal, this, &AddLightController::changed);
  }
  // The list is refilled before changed() goes out, because title() and nothingFound() count its
  // rows.
  connect(scan_.get(), &ScanController::commissionedDevicesChanged, this, [this] {
    addedLights_.show(scan_->commissionedDevices());
    emit changed();
  });
}

void AddLightController::onInit() { spawn(begin(), "[ScanPage]"); }

QCoro::Task<void> AddLightController::begin() {
  const auto alive = keepAlive();
  const BlePermissionService::Summary summary = co_await permissions_.readinessSummary();
  // The page can be closed while the summary is awaited, and then no scan may begin.
  if (isClosed()) co_return;
  appLog(QStringLiteral("_checkPermissionsAndStartScan() initial canScan=") +
         QVariant(summary.canScan).toString());
  // One denied permission is enough to hold the scan back.
  asksForPermission_ = summary.anyDenied;
  if (!asksForPermission_) scan_->startScan();
  emit changed();
}

void AddLightController::requestPermission() { spawn(askForPermission(), "[ScanPage]"); }

QCoro::Task<void> AddLightController::askForPermission() {
  const auto alive = keepAlive();
  co_await requestBlePermissionIfNeeded(permissions_);
  if (isClosed()) co_return;
  // After a refusal as well: the page then says what is missing.
  asksForPermission_ = false;
  scan_->startScan();
  emit changed();
}

// Also while a light that was found waits for the end of the scan.
bool AddLightController::isConnecting() const {
  // With a candidate listed and the pairing phase still Idle, a running scan already counts as
  // connecting.
  return scan_->isPairingActive() || (isBusy() && !scan_->candidates().isEmpty());
}

QString AddLightController::title() const {
  if (isConnecting()) {
    return translate(QStringLiteral("uc.bleLightCommissioning.withoutQr.connectingScreen.title"));
  }
  // Past the check above, busy means a scan without candidates. A page that rests with no light
  // added keeps this title too.
  if (isBusy() || addedLights_.rowCount() == 0) {
    return translate(QStringLiteral("uc.lightCommissioning.withoutQr.searching.title"));
  }
  return translate(QStringLiteral("uc.bleLightCommissioning.withoutQr.addMoreChoice.title"));
}

QString AddLightController::subtitle() const {
  return translate(isConnecting() ? QStringLiteral("uc.lightCommissioning.withoutQr.searching."
                                                   "somethingFoundSubtitle")
                                  : QStringLiteral("scan_pairing_hint"));
}

QString AddLightController::nothingFound() const {
  if (problem() == CommissioningProblem::ScanTimeout) {
    return translate(QStringLiteral(
        "uc.bleLightCommissioning.withoutQr.connectingScreen.nothingFoundBanner"));
  }
  // If two lights were there at rescan() and the search ends without a problem, two rows give the
  // text and three give an empty one. After a first search addedBefore_ is 0 and the text stays
  // empty.
  const bool hasEnded = problem() == CommissioningProblem::None && !isBusy();
  const bool isOneMore = addedLights_.rowCount() > addedBefore_;
  if (!hasEnded || isOneMore || addedBefore_ == 0) return {};
  return translate(QStringLiteral("scan_no_more_found"));
}

QString AddLightController::failure() const {
  switch (problem()) {
    case CommissioningProblem::ScanFailed:
      return translate(QStringLiteral("scanFailed"));
    case CommissioningProblem::ConnectionTimeout:
      return translate(QStringLiteral("scan_connection_timeout_banner"));
    case CommissioningProblem::AuthorizationFailed:
    case CommissioningProblem::Unknown:
      return translate(QStringLiteral(
          "uc.bleLightCommissioning.withoutQr.connectingScreen.genericFailureBanner"));
    case CommissioningProblem::NotStored:
      return translate(QStringLiteral("light_not_saved"));
    // ScanTimeout also ends here, since nothingFound() speaks for it.
    default:
      return {};
  }
}

void AddLightController::rescan() {
  // Counted before the scan starts. Passing false keeps the commissioned lights, so later rows add
  // to this number.
  addedBefore_ = addedLights_.rowCount();
  scan_->startScan(false);
}

void AddLightController::openBluetoothSettings() {
  const auto settings =
      readiness() == BleReadiness::Unauthorized              ? SystemSettingsPage::BluetoothPrivacy
      : readiness() == BleReadiness::LocationServiceDisabled ? SystemSettingsPage::Location
                                                             : SystemSettingsPage::Bluetooth;
  if (!openSystemSettings(settings)) {
    notices_.toast(translate(QStringLiteral("widget_guide_open_settings_failed")));
  }
}

#include "moc_add_light_controller.cpp"

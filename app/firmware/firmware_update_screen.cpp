/*
 * Turns the state of the update flow and its engine into the texts, progress and single button of
 * a page. It keeps no state of its own besides the wake lock: each getter works its answer out
 * anew, and the signals of the flow and the engine are joined into one changed(). The button goes
 * back to the flow through act(), whose outcome depends on the step.
 */
#include "firmware_update_screen.h"

#include "translate.h"

namespace {

QString text(const char* key) { return translate(QString::fromLatin1(key)); }

const char* failureKey(FirmwareUpdateFailureReason reason) {
  using enum FirmwareUpdateFailureReason;
  switch (reason) {
    case LowBattery:
      return "firmware_failure_battery";
    case DownloadFailed:
      return "firmware_failure_download";
    case IntegrityFailed:
      return "firmware_failure_integrity";
    case DeviceDisconnected:
      return "firmware_failure_connection";
    case Timeout:
      return "firmware_failure_timeout";
    case ValidationFailed:
      return "firmware_failure_verification";
    case Cancelled:
      return "firmware_update_upgrade_aborted";
    default:
      return "firmware_failure_unknown";
  }
}

// A switch to another protocol differs only in how it ends; the steps on the way have the same
// texts.
const char* stepKey(FirmwareFlowProvider::FirmwareUpdateFlowStep step, bool isSwitch) {
  using enum FirmwareFlowProvider::FirmwareUpdateFlowStep;
  switch (step) {
    case Available:
      return "firmware_step_available";
    case Downloading:
      return "firmware_step_downloading";
    case Transferring:
      return "firmware_step_transferring";
    case Verifying:
      return "firmware_step_verifying";
    case Rebooting:
      return "firmware_step_rebooting";
    case Reconnecting:
      return "firmware_step_reconnecting";
    case Success:
      return isSwitch ? "firmware_switch_transfer_complete" : "firmware_step_success";
    default:
      return isSwitch ? "firmware_switch_incomplete" : "firmware_step_failed";
  }
}

}  // namespace

FirmwareUpdateScreen::FirmwareUpdateScreen(std::shared_ptr<FirmwareFlowProvider> flow)
    : flow_(std::move(flow)) {
  // These signals share one type, so a plain loop can connect them all.
  for (const auto news :
       {&FirmwareFlowProvider::stepChanged, &FirmwareFlowProvider::progressChanged,
        &FirmwareFlowProvider::failureReasonChanged}) {
    connect(flow_.get(), news, this, &FirmwareUpdateScreen::changed);
  }
  for (const auto news :
       {&FirmwareUpdater::downloadingChanged, &FirmwareUpdater::rebootCountdownChanged,
        &FirmwareUpdater::stopPendingChanged}) {
    connect(&flow_->engine(), news, this, &FirmwareUpdateScreen::changed);
  }
  connect(this, &FirmwareUpdateScreen::changed, this, &FirmwareUpdateScreen::syncWakeLock);
}

// A computer that falls asleep would end the transfer.
void FirmwareUpdateScreen::syncWakeLock() {
  // Progress comes in many small signals. Nothing happens unless the need for the lock has
  // changed, so one lock lasts through the whole update.
  if (updating() == wakeLock_.has_value()) return;
  wakeLock_.reset();
  if (updating()) wakeLock_.emplace(title());
}

QString FirmwareUpdateScreen::title() const {
  return text(isSwitch() ? "firmware_switch_title" : "firmware_update");
}

QString FirmwareUpdateScreen::releaseNotes() const {
  const QString& notes = flow_->target().firmware.remarks;
  // Notes of nothing but spaces count as none; others are passed on untrimmed.
  return notes.trimmed().isEmpty() ? QString() : notes;
}

QString FirmwareUpdateScreen::status() const {
  const FirmwareModel& firmware = flow_->target().firmware;
  // Before a switch begins, the status names its target: model, protocol and version. Once it
  // runs, the text of the step takes over.
  if (isSwitch() && flow_->step() == Step::Available) {
    return translateWithParams(QStringLiteral("firmware_switch_target"),
                               {{QStringLiteral("model"), firmware.model},
                                {QStringLiteral("protocol"), firmware.type == FirmwareType::Matter
                                                                 ? QStringLiteral("Matter")
                                                                 : QStringLiteral("Zigbee")},
                                {QStringLiteral("version"), QString::number(firmware.version)}});
  }
  const QString step = text(stepKey(flow_->step(), isSwitch()));
  const int left = flow_->engine().rebootCountdown();
  // The seconds are added only while they run: with 12 left the step is followed by "(12s)", with
  // 0 it stands alone.
  const bool counts = flow_->step() == Step::Rebooting && left > 0;
  return counts ? QStringLiteral("%1 (%2s)").arg(step).arg(left) : step;
}

QString FirmwareUpdateScreen::newVersion() const {
  // Empty for a switch, as status() already names the version there, and empty once the update has
  // begun.
  if (isSwitch() || flow_->step() != Step::Available) return {};
  return QStringLiteral("%1: %2")
      .arg(text("firmware_version_new"))
      .arg(flow_->target().firmware.version);
}

QString FirmwareUpdateScreen::message() const {
  if (failed()) return text(failureKey(flow_->failureReason()));
  if (succeeded()) return text(isSwitch() ? "firmware_switch_pair_again" : "firmware_step_success");
  return text(isSwitch() ? "firmware_switch_hint" : "firmware_update_ble_hint");
}

double FirmwareUpdateScreen::progress() const {
  const bool isKnown = flow_->step() == Step::Downloading || flow_->step() == Step::Transferring;
  // Only these two steps have a measurable share. In the others -1 says that it is unknown, which
  // differs from 0, the very beginning.
  return isKnown ? flow_->progress() : -1;
}

QString FirmwareUpdateScreen::actionText() const {
  // Comes before the steps: while the engine still waits for a transfer to stop, the button says
  // so, whatever the step.
  if (flow_->engine().stopPending()) return text("firmware_waiting_transfer_stop");
  switch (flow_->step()) {
    case Step::Available:
      return text(isSwitch() ? "firmware_switch_title" : "firmware_update_now");
    case Step::Failed:
      // Where the flow can repeat the verification by itself, the label promises only that and not
      // a whole new update.
      return text(flow_->canRetryFirmwareVerification() ? "firmware_retry_verification"
                                                        : "firmware_retry");
    case Step::Success:
      return text("done");
    default:
      return text(stepKey(flow_->step(), isSwitch()));
  }
}

// Fixed names that are not translated, unlike actionText(). They follow the step alone, so a
// pending stop does not change them.
QString FirmwareUpdateScreen::actionName() const {
  switch (flow_->step()) {
    case Step::Available:
      return QStringLiteral("firmware_update_start_button");
    case Step::Failed:
      return QStringLiteral("firmware_update_retry_button");
    case Step::Success:
      return QStringLiteral("firmware_update_done_button");
    default:
      return QStringLiteral("firmware_updating_button");
  }
}

void FirmwareUpdateScreen::act() {
  if (!canAct()) return;
  if (succeeded()) return emit closeRequested();
  // Everything that is neither done nor failed starts the update, so canAct() has to refuse the
  // steps in between.
  failed() ? flow_->retry() : flow_->startUpgrade();
}

#include "moc_firmware_update_screen.cpp"

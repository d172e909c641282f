/*
 * Switches a light between Matter and Zigbee by finding firmware of the other kind and handing it
 * to the device settings, which start the update. The constructor preselects the protocol the
 * light does not have. switchProtocol() then starts a coroutine that looks for a target, first
 * among the options already at hand and then in the firmware repository, and tells the person if
 * there is none.
 */
#include "protocol_select_controller.h"

#include "log.h"
#include "translate.h"

namespace {

// A light that has not told its info counts as Matter, so the page then preselects Zigbee.
FirmwareType typeOf(const BleDevice& light) {
  const auto info = light.deviceInfo();
  return info ? info->firmwareType : FirmwareType::Matter;
}

}  // namespace

ProtocolSelectController::ProtocolSelectController(
    std::shared_ptr<DeviceSettingsController> settings, FirmwareRepository& firmwares,
    Notices& notices)
    : settings_(std::move(settings)),
      firmwares_(firmwares),
      notices_(notices),
      current_(typeOf(*settings_->device())) {
  // Reads current_, which is set by now. Current Zigbee gives select(true), thus Matter.
  select(!isMatterCurrent());
}

void ProtocolSelectController::select(bool matter) {
  storeSelected(matter ? FirmwareType::Matter : FirmwareType::Zigbee);
}

void ProtocolSelectController::switchProtocol() {
  // Ignores a second tap while busy, and a choice that would change nothing.
  if (!busy() && !isCurrentSelected()) spawn(executeForceSwitch(selected()), "[DeviceSettings]");
}

QCoro::Task<void> ProtocolSelectController::executeForceSwitch(FirmwareType wanted) {
  const auto alive = keepAlive();
  storeBusy(true);
  const char* problem = nullptr;
  try {
    const auto target = co_await findTarget(wanted);
    if (!target) problem = "noFirmwarePackageFound";
    // The page may have been closed during the search; then no update is started.
    if (target && !isClosed()) settings_->switchFirmware(*target);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("DeviceProtocolSelectPage._executeForceSwitch error: ") +
           QString::fromUtf8(error.what()));
    problem = "device_management_check_failed";
  }
  storeBusy(false);
  if (problem) {
    notices_.notify(translate(QStringLiteral("hint")), translate(QString::fromLatin1(problem)),
                    true);
  }
}

QCoro::Task<std::optional<FirmwareUpdateTarget>> ProtocolSelectController::findTarget(
    FirmwareType wanted) {
  const auto info = settings_->device()->deviceInfo();
  for (const ForceSwitchOption& option : settings_->forceSwitchOptions()) {
    const FirmwareUpdateTarget& target = option.target;
    // The firmware must fit the model the option was made for and, if known, the model of this
    // light: an option for model A is passed over on a light of model B.
    const bool isSameModel = target.firmware.model == target.modelNumber &&
                             (!info || target.firmware.model == info->modelNumber);
    if (isSameModel && target.firmware.type == wanted) co_return target;
  }
  if (!info) co_return std::nullopt;
  const auto list = co_await firmwares_.getOtaList(info->modelNumber, true);
  if (!list) co_return std::nullopt;
  // Points into list, which therefore has to live until the target is built from it.
  const FirmwareModel* const newest = newestOf(list->firmwares, [&](const FirmwareModel& firmware) {
    return firmware.model == info->modelNumber && firmware.type == wanted;
  });
  if (!newest) co_return std::nullopt;
  co_return FirmwareUpdateTarget::forLight(*newest, *info);
}

#include "moc_protocol_select_controller.cpp"

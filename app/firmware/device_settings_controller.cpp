/*
 * Shows what one light tells about itself and carries out changes to it: renaming, saving
 * settings, removal, factory reset and a switch to other firmware. Nearly all that the page shows
 * hangs on the single signal `changed`, which is fed by the light, its capabilities and its
 * presence. Work that waits for the light runs in spawned coroutines: save reports through
 * `saved`, while removal and reset go through runMaintenance, which holds `busy` and tells the
 * person of failures. The firmware choices are rebuilt whenever the device info changes.
 */
#include "device_settings_controller.h"

#include <QMetaMethod>

#include "command_requests.h"
#include "light_session.h"
#include "log.h"
#include "translate.h"

namespace {

QString text(const char* key) { return translate(QString::fromLatin1(key)); }

// Gives "--" both when the light has not told its info yet and when the value in it is empty.
template <typename Read>
QString told(const std::optional<DeviceInfo>& info, Read read) {
  const QString value = info ? read(*info) : QString();
  return value.isEmpty() ? QStringLiteral("--") : value;
}

QCoro::Task<void> askBootVersion(std::shared_ptr<BleDevice> light) {
  // The answer is not read here; bootVersion takes it from the light's boot info.
  co_await light->session().send(readRequest(CommandType::GetBootVer));
}

}  // namespace

DeviceSettingsController::DeviceSettingsController(Services services,
                                                   std::shared_ptr<BleDevice> device,
                                                   QString returnTo)
    : services_(services), device_(std::move(device)), returnTo_(std::move(returnTo)) {}

void DeviceSettingsController::onInit() {
  followAll(*device_);
  // The capabilities are an object of their own, so following the light does not cover them.
  followAll(device_->capabilities());
  connect(&services_.status.watchPresence(*device_), &DeviceStatus::linkStateChanged, this,
          &DeviceSettingsController::changed);
  connect(this, &DeviceSettingsController::busyChanged, this, &DeviceSettingsController::changed);
  // Model and firmware type decide which firmware is on offer, so new info means a new search.
  connect(device_.get(), &BleDevice::deviceInfoChanged, this,
          [this] { spawn(loadAllFirmwareUpdates(), "[DeviceSettings]"); });
  connect(&services_.devices, &DeviceManager::devicesChanged, this,
          &DeviceSettingsController::onDevicesChanged);
  initDevice();
}

// Whatever a light tells may stand on the page.
void DeviceSettingsController::followAll(const QObject& values) {
  const QMetaObject& type = *values.metaObject();
  // Starts at the first property that the class itself declares and so leaves out what it
  // inherits, such as QObject's objectName. The signals are known only at run time, hence the
  // connection by QMetaMethod; `changed` takes no arguments and so fits them all.
  for (int i = type.propertyOffset(); i < type.propertyCount(); ++i) {
    connect(&values, type.property(i).notifySignal(), this,
            QMetaMethod::fromSignal(&DeviceSettingsController::changed));
  }
}

void DeviceSettingsController::initDevice() {
  const auto& info = device_->deviceInfo();
  appLog(QStringLiteral("DeviceSettingsController.initDevice device.deviceInfo=%1 modelNumber=%2 "
                        "firmwareType=%3")
             .arg(info ? info->toString() : QString(), info ? info->modelNumber : QString(),
                  info ? enumText(info->firmwareType) : QString()));
  spawn(loadAllFirmwareUpdates(), "[DeviceSettings]");
  // Only a ready light is asked. For another, the version stays at what is known, or at "--".
  if (services_.status.isDeviceReady(*device_)) spawn(askBootVersion(device_), "[DeviceSettings]");
}

// ---- What the light is

QString DeviceSettingsController::modelNumber() const {
  return told(device_->deviceInfo(), [](const DeviceInfo& info) { return info.modelNumber; });
}

QString DeviceSettingsController::hardwareVersion() const {
  // A number never becomes an empty text, so a version of 0 shows as "0" and only missing info as
  // "--".
  return told(device_->deviceInfo(),
              [](const DeviceInfo& info) { return QString::number(info.hardwareVersion); });
}

QString DeviceSettingsController::bootVersion() const {
  // Boot info has the same type as device info; here its software version is that of the boot
  // loader.
  return told(device_->bootInfo(),
              [](const DeviceInfo& info) { return QString::number(info.softwareVersion); });
}

QString DeviceSettingsController::softwareVersion() const {
  return told(device_->deviceInfo(),
              [](const DeviceInfo& info) { return QString::number(info.softwareVersion); });
}

QString DeviceSettingsController::firmwareType() const {
  return told(device_->deviceInfo(),
              [](const DeviceInfo& info) { return enumName(info.firmwareType); });
}

bool DeviceSettingsController::speaksMatter() const {
  const auto& info = device_->deviceInfo();
  // False as well while the info is still missing.
  return info && info->firmwareType == FirmwareType::Matter;
}

// ---- Changes that the light has to take

bool DeviceSettingsController::rename(const QString& name) {
  // Exceptions end here and become false, so that the page can react without catching anything.
  try {
    services_.devices.renameDevice(device_, name);
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[NameEditControlSheet] updateDevice persistence skipped: ") +
           QString::fromUtf8(error.what()));
    return false;
  }
}

// Returns at once. Whoever waits for the result has to listen to `saved`.
void DeviceSettingsController::save(QCoro::Task<void> change) {
  spawn(tellWhenSaved(std::move(change)), "[DeviceSettings]");
}

QCoro::Task<void> DeviceSettingsController::tellWhenSaved(QCoro::Task<void> change) {
  const auto alive = keepAlive();
  const Failure failure = co_await failureOf(std::move(change));
  // After a failure there is no signal, so a page that closes on `saved` stays open.
  if (!failure) {
    emit saved();
    co_return;
  }
  // The light itself tells the person.
  appLog(QStringLiteral("[DeviceSettings] saveSettings failed: ") + failure.text());
}

void DeviceSettingsController::openPage(const QString& route) {
  services_.navigator.push(route, {.value = QVariant::fromValue(device_)});
}

// ---- Removing the light

QString DeviceSettingsController::noteOnRemoval() const {
  // Without an active program there is nothing to point out, and the text stays empty. Otherwise
  // it depends on whether the light is ready at this moment.
  if (!device_->hasActiveProgram()) return {};
  return text(services_.status.isDeviceReady(*device_) ? "device_management_remove_ends_programs"
                                                       : "device_management_remove_keeps_programs");
}

void DeviceSettingsController::remove() {
  // There is nothing to wait for here, but as a coroutine the removal fits runMaintenance, and an
  // exception from it ends up in the task like any other failure.
  const auto removeDevice = [this]() -> QCoro::Task<void> {
    services_.devices.removeDevice(device_);
    co_return;
  };
  spawn(runMaintenance(removeDevice, "device_management_remove_failed"), "[DeviceSettings]");
}

void DeviceSettingsController::factoryReset() { spawn(resetAndRemove(), "[DeviceSettings]"); }

QCoro::Task<void> DeviceSettingsController::resetAndRemove() {
  const auto alive = keepAlive();
  const std::function<QCoro::Task<void>()> reset = [this] { return resetLight(); };
  // Each failure is its own: by the second step the light has forgotten everything.
  const bool isReset = co_await runMaintenance(reset, "device_management_reset_failed");
  // Only a light that was reset is removed; after a failure it stays in the list and can be tried
  // again. The removal is a maintenance step of its own, with `busy` cleared in between.
  if (isReset) remove();
}

QCoro::Task<void> DeviceSettingsController::resetLight() {
  if (!services_.status.isDeviceReady(*device_)) {
    // Thrown inside the coroutine, so it reaches the caller through the task, and runMaintenance
    // turns it into a notice.
    throw std::runtime_error("Device is not available for factory reset");
  }
  const Failure failure = co_await failureOf(device_->resetDevice());
  // A light that has heard it restarts, and may do so before it answers.
  if (failure && device_->linkPhase() != BleLinkPhase::Offline) {
    // Only a failure with the link still up counts: an offline light passes as reset, and its
    // removal follows.
    std::rethrow_exception(failure.error);
  }
}

// Runs one step at a time on behalf of remove and resetAndRemove and returns whether it worked.
// The action is taken by value because its task may be a coroutine lambda, whose captures live in
// the function object. Kept in this frame, that object outlasts the wait.
QCoro::Task<bool> DeviceSettingsController::runMaintenance(
    std::function<QCoro::Task<void>()> action, const char* problem) {
  const auto alive = keepAlive();
  // Refused without a notice, since nothing was tried. To the caller it looks like a failure, so a
  // reset that never began removes nothing.
  if (!editable()) co_return false;
  storeBusy(true);
  const Failure failure = co_await failureOf(action());
  // Cleared before the result is looked at, so that no outcome leaves the page locked.
  storeBusy(false);
  if (!failure) co_return true;
  appLog(QStringLiteral("[DeviceSettings] Maintenance failed: ") + failure.text());
  services_.notices.notify(text("error"), text(problem));
  co_return false;
}

void DeviceSettingsController::onDevicesChanged() {
  // The signal comes for changes to other lights too. Only when this one can no longer be found
  // does the page close.
  if (services_.devices.findById(device_->deviceId())) return;
  appLog(QStringLiteral("[DeviceSettingsController] 设备已被删除，自动退回首页"));
  exitSettings();
}

void DeviceSettingsController::exitSettings() {
  // Goes back to the nearest of three pages: the one that was named on opening, the home page or
  // the first page. The last two serve when no page was named or it is no longer on the stack.
  services_.navigator.popUntil([this](const QString& name) {
    return (!returnTo_.isEmpty() && name == returnTo_) || name == QStringLiteral("/home") ||
           name == QStringLiteral("/");
  });
}

// ---- Another kind of light

std::optional<FirmwareUpdateTarget> DeviceSettingsController::findTargetFirmware(
    const DeviceInfo& light, const OtaFirmwareList& list, const QString& model) {
  // Boot loaders are left out here and so in both searches below.
  const auto isOfModel = [&](const FirmwareModel& firmware) {
    return firmware.model == model && firmware.type != FirmwareType::Boot;
  };
  const auto isOfSameType = [&](const FirmwareModel& firmware) {
    return isOfModel(firmware) && firmware.type == light.firmwareType;
  };
  const FirmwareModel* found = newestOf(list.firmwares, isOfSameType);
  // The light's own firmware type comes first. Only if the model has none of it does the newest of
  // another type do: a Matter light gets Matter firmware if there is some, otherwise whatever else
  // the model offers.
  if (!found) found = newestOf(list.firmwares, isOfModel);
  if (found) return FirmwareUpdateTarget::forLight(*found, light);
  appLog(QStringLiteral("DeviceSettingsController._findTargetFirmware: no candidate firmware for "
                        "model=") +
         model);
  return std::nullopt;
}

QCoro::Task<void> DeviceSettingsController::loadAllFirmwareUpdates() {
  const auto alive = keepAlive();
  if (!device_->deviceInfo()) co_return;
  const QString model = device_->deviceInfo()->modelNumber;
  const OtaFirmwareList* const known = services_.firmwares.cachedFirmwareList(model);
  // What is cached shows at once, without waiting for the fetch. If nothing is cached, the empty
  // list clears choices that belonged to earlier info.
  storeForceSwitchOptions(known ? *known : OtaFirmwareList());
  const auto fresh = co_await services_.firmwares.getOtaList(model, true);
  // Without an answer the choices from the cache stay, and a page closed meanwhile needs none.
  if (fresh && !isClosed()) storeForceSwitchOptions(*fresh);
}

void DeviceSettingsController::storeForceSwitchOptions(const OtaFirmwareList& list) {
  const DeviceInfo light = *device_->deviceInfo();
  QList<ForceSwitchOption> options;
  // A boot loader makes no other light.
  const FirmwareModel* const sameModel =
      newestOf(list.firmwares, [&light](const FirmwareModel& firmware) {
        return firmware.model == light.modelNumber && firmware.type != light.firmwareType &&
               firmware.type != FirmwareType::Boot;
      });
  // The first choice keeps the model and changes only the firmware type. Any type but Matter gets
  // the Zigbee label.
  if (sameModel) {
    options.append({text(sameModel->type == FirmwareType::Matter ? "forceSwitchToMatterFirmware"
                                                                 : "forceSwitchToZigbeeFirmware"),
                    FirmwareUpdateTarget::forLight(*sameModel, light)});
  }
  for (const FirmwareSwitchOption& option : list.switchOptions) {
    // Only the cache is asked for the other model. A miss drops this one choice, and the loop goes
    // on with the rest.
    const OtaFirmwareList* const other = services_.firmwares.cachedFirmwareList(option.targetModel);
    if (!other || other->firmwares.isEmpty()) {
      appLog(QStringLiteral("DeviceSettingsController._buildForceSwitchOptions: cache miss or "
                            "empty firmware list for target model ") +
             option.targetModel);
      continue;
    }
    if (const auto target = findTargetFirmware(light, *other, option.targetModel)) {
      options.append({option.buttonText, *target});
    }
  }
  // Stores the new choices in any case and compares them with the old ones that exchange gives
  // back. The same list arriving twice, first cached and then fresh, so causes no second signal.
  if (options == std::exchange(forceSwitchOptions_, options)) return;
  emit changed();
}

QStringList DeviceSettingsController::switchLabels() const {
  QStringList labels;
  // Keeps the order of the choices: the place of a label is the number that switchQuestion and
  // switchFirmware expect.
  for (const ForceSwitchOption& option : forceSwitchOptions_) labels << option.label;
  return labels;
}

QString DeviceSettingsController::switchQuestion(int option) const {
  // value() gives a default choice for a number outside the list instead of reading past its end.
  const FirmwareType type = forceSwitchOptions_.value(option).target.firmware.type;
  return text(type == FirmwareType::Matter ? "confirmSwitchToMatter" : "confirmSwitchToZigbee");
}

void DeviceSettingsController::switchFirmware(int option) {
  // The choices may have become fewer since the page showed them; a number past the end then does
  // nothing.
  if (option < forceSwitchOptions_.size()) switchFirmware(forceSwitchOptions_[option].target);
}

void DeviceSettingsController::switchFirmware(const FirmwareUpdateTarget& target) {
  spawn(services_.updates.openFirmwareUpdatePage(device_, target), "[DeviceSettings]");
}

#include "moc_device_settings_controller.cpp"

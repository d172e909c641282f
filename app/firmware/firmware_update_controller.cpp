/*
 * Matches the lists of the repository with the lights and stores the result on each light. New
 * lists, a changed device list, a version told by a light and a light going offline all end in
 * assignDeviceUpdate(), which alone decides what is on offer. Fetching and assigning are separate:
 * a failed fetch still leads to an assignment from the lists that are known. checkAllUpdates() is
 * the check that reports its status; the others run silently.
 */
#include "firmware_update_controller.h"

#include <QPointer>
#include <algorithm>

#include "log.h"
#include "turns.h"

using namespace std::chrono_literals;

namespace {

void log(const QString& text) { appLog(QStringLiteral("[FirmwareUpdateController] ") + text); }

QString yesOrNo(bool value) { return QVariant(value).toString(); }

// All four conditions must hold, and both ends of the range belong to it. With version 130 for 100
// to 120, a light at 120 is offered it, one at 121 is out of range, and one at 130 already has it.
// Each is worked out before the return, so the log shows which one failed.
bool isUpdateFor(const DeviceInfo& light, const FirmwareModel& firmware) {
  const bool isOfModel = firmware.model == light.modelNumber;
  const bool isOfType = firmware.type == light.firmwareType;
  const bool isNewer = firmware.version > light.softwareVersion;
  const bool isInRange =
      firmware.minFW <= light.softwareVersion && light.softwareVersion <= firmware.maxFW;
  log(QStringLiteral("  firmware: model=%1 type=%2 version=%3 minFW=%4 maxFW=%5 → ")
          .arg(firmware.model, enumText(firmware.type))
          .arg(firmware.version)
          .arg(firmware.minFW)
          .arg(firmware.maxFW) +
      QStringLiteral("modelMatch=%1 typeMatch=%2 versionMatch=%3 rangeMatch=%4")
          .arg(yesOrNo(isOfModel), yesOrNo(isOfType), yesOrNo(isNewer), yesOrNo(isInRange)));
  return isOfModel && isOfType && isNewer && isInRange;
}

}  // namespace

std::optional<FirmwareUpdateTarget> newestFirmwareFor(const DeviceInfo& light,
                                                      const QList<FirmwareModel>& firmwares) {
  log(QStringLiteral("_checkForFirmwareUpdate: device=%1 type=%2 version=%3 firmwareList.length=%4")
          .arg(light.modelNumber, enumText(light.firmwareType))
          .arg(light.softwareVersion)
          .arg(firmwares.size()));
  // Points into the given list, so the target is made from it while that list still exists.
  const FirmwareModel* const newest = newestOf(
      firmwares, [&light](const FirmwareModel& firmware) { return isUpdateFor(light, firmware); });
  if (!newest) {
    log(QStringLiteral("_checkForFirmwareUpdate: no compatible firmware found"));
    return std::nullopt;
  }
  log(QStringLiteral("_checkForFirmwareUpdate: ✅ found update v%1").arg(newest->version));
  return FirmwareUpdateTarget::forLight(*newest, light);
}

FirmwareUpdateController::FirmwareUpdateController(DeviceManager& devices,
                                                   FirmwareRepository& repository,
                                                   UnfinishedUpdates& unfinished,
                                                   LightServices& services)
    : devices_(devices), repository_(repository), unfinished_(unfinished), clock_(services.clock) {
  connect(&repository_, &FirmwareRepository::changed, this, [this] {
    log(QStringLiteral("Repository updated, reassigning device updates"));
    reassignAllDeviceUpdates();
  });
  log(QStringLiteral("Registering device list listener"));
  connect(&devices_, &DeviceManager::deviceListVersionChanged, this, [this] {
    QStringList ids;
    for (const auto& light : devices_.devices()) ids << light->deviceId();
    log(QStringLiteral("Device list changed callback: {%1}").arg(ids.join(QStringLiteral(", "))));
    spawn(onDeviceListChanged(), "[FirmwareUpdateController]");
  });
  connect(&devices_, &DeviceManager::reconnectDemandChanged, this,
          &FirmwareUpdateController::withdrawFromAbsent);
  connect(&services, &LightServices::versionTold, this, [this](const QString& deviceId) {
    spawn(checkDeviceFirmware(deviceId), "[FirmwareUpdateController]");
  });
  // The signals tell only of later changes; this covers lights that are in the list already.
  soon(this, [this] { reassignAllDeviceUpdates(); });
}

// ---- What a light is offered

void FirmwareUpdateController::reassignAllDeviceUpdates() {
  const DeviceList lights = devices_.devices();
  for (const auto& light : lights) assignDeviceUpdate(*light);
}

// The order of the cases is the rule: a running installation, then an unfinished one, then what
// the lists say. The first two return before the test for Offline, so a light that drops out in
// the middle keeps its offer.
std::optional<FirmwareUpdateTarget> FirmwareUpdateController::assignDeviceUpdate(BleDevice& light) {
  // What is being installed stays on offer until it is done.
  if (light.activeFirmwareUpdate()) return light.updateModel();
  if (const auto unfinished = unfinished_.find(light.deviceId())) {
    // Also after a break in the middle, unless the maker has replaced it.
    if (const auto successor = findSuccessor(*unfinished)) unfinished_.keep(light, *successor);
    return light.updateModel();
  }
  // Without model and version nothing can be compared, so the present offer is left alone.
  if (!light.deviceInfo()) return light.updateModel();
  const std::optional<FirmwareUpdateTarget> update =
      light.linkPhase() == BleLinkPhase::Offline ? std::nullopt : findUpdate(light);
  // This runs often with the same result; only a real change is stored and logged.
  if (update != light.updateModel()) {
    light.storeUpdateModel(update);
    appLog(QStringLiteral("[BleDevice] updateModel set for %1: %2")
               .arg(light.deviceId(), update ? update->toString() : QStringLiteral("null")));
  }
  return update;
}

// A new boot loader comes first: the firmware may need it.
std::optional<FirmwareUpdateTarget> FirmwareUpdateController::findUpdate(
    const BleDevice& light) const {
  // The caller must have made sure that deviceInfo() is there.
  const DeviceInfo info = *light.deviceInfo();
  const OtaFirmwareList* const list = repository_.cachedFirmwareList(info.modelNumber);
  if (!list || list->firmwares.isEmpty()) return std::nullopt;
  // The boot loader is compared by its own model, type and version, but within the list of the
  // light's model. With a boot loader at 3 and 4 on offer, that is chosen even if the light's main
  // firmware could also go from 120 to 130; the latter follows once the boot loader has no newer
  // one.
  const std::optional<DeviceInfo> boot = light.bootInfo();
  if (const auto update = boot ? newestFirmwareFor(*boot, list->firmwares) : std::nullopt) {
    return update;
  }
  return newestFirmwareFor(info, list->firmwares);
}

// The newest of the same kind, when the maker no longer has this one: some light may have refused
// it.
std::optional<FirmwareUpdateTarget> FirmwareUpdateController::findSuccessor(
    const FirmwareUpdateTarget& target) const {
  // Null stands for keeping the target as it is: no list known, the firmware still on offer, or
  // nothing fit to replace it.
  const FirmwareModel& wanted = target.firmware;
  const OtaFirmwareList* const list = repository_.cachedFirmwareList(wanted.model);
  if (!list) return std::nullopt;
  // The checksum counts too, so a file exchanged under the same version number is seen as a
  // replacement.
  const auto isSame = [&wanted](const FirmwareModel& each) {
    return each.model == wanted.model && each.type == wanted.type &&
           each.version == wanted.version && each.sha512 == wanted.sha512;
  };
  if (std::ranges::any_of(list->firmwares, isSame)) return std::nullopt;
  // Taken from the stored target, so a successor can be found while the light itself tells
  // nothing.
  const int installed = target.softwareVersion;
  const FirmwareModel* const newest = newestOf(list->firmwares, [&](const FirmwareModel& each) {
    // With 120 installed and 130 withdrawn, a 131 for 100 to 125 is taken. For a protocol switch
    // neither the version nor the range has to fit: the newest of the same model and type is
    // enough.
    const bool isUpdate =
        each.version > installed && each.minFW <= installed && installed <= each.maxFW;
    return each.model == wanted.model && each.type == wanted.type &&
           (isUpdate || target.isProtocolSwitch());
  });
  if (!newest) return std::nullopt;
  // Everything but the firmware is carried over from the old target.
  FirmwareUpdateTarget successor = target;
  successor.firmware = *newest;
  return successor;
}

// Nobody can update a light without power.
void FirmwareUpdateController::withdrawFromAbsent() {
  for (const std::shared_ptr<BleDevice>& light : devices_.devices()) {
    // Goes through assignDeviceUpdate() instead of clearing the offer here, so that running and
    // unfinished updates keep theirs.
    if (light->updateModel() && light->linkPhase() == BleLinkPhase::Offline) {
      assignDeviceUpdate(*light);
    }
  }
}

// ---- When the server is asked

QCoro::Task<void> FirmwareUpdateController::checkDeviceFirmware(QString deviceId) {
  const QPointer self(this);
  const auto light = devices_.findById(deviceId);
  if (!light || !light->deviceInfo()) {
    log(QStringLiteral("Device %1 not found or no deviceInfo").arg(deviceId));
    co_return;
  }
  // Not forced, so a model fetched lately costs no request. The result is not needed: after a
  // failure the known list is used.
  co_await fetchOtaWithRetry(light->deviceInfo()->modelNumber, 2);
  if (!self) co_return;
  const auto update = assignDeviceUpdate(*light);
  log(update ? QStringLiteral("✅ Device %1 update: %2").arg(deviceId, update->toString())
             : QStringLiteral("Device %1 has no update").arg(deviceId));
}

QCoro::Task<void> FirmwareUpdateController::onDeviceListChanged() {
  const QPointer self(this);
  const int version = devices_.deviceListVersion();
  // Several signals may arrive for one version. It is stored before the wait, so only the first
  // goes on.
  if (std::exchange(lastDeviceListVersion_, version) == version) co_return;
  log(QStringLiteral("Device list version changed: %1").arg(version));
  const QStringList models = devices_.getAllModelNumbers();
  if (models.isEmpty()) co_return;
  co_await repository_.ensureOtaLists(models);
  // Needed even if nothing was fetched: with recent lists the repository emits no changed(), and a
  // new light would get no offer.
  if (self) reassignAllDeviceUpdates();
}

QCoro::Task<bool> FirmwareUpdateController::fetchOtaWithRetry(QString model, int attempts,
                                                              bool force) {
  const QPointer self(this);
  const QStringList models = {model};
  for (int attempt = 1; attempt <= attempts; ++attempt) {
    const bool isFetched = co_await repository_.ensureOtaLists(models, force);
    // Comes before any use of a member, as the controller may be gone after the wait.
    if (!self || isFetched) co_return isFetched;
    log(QStringLiteral("Fetch failed for %1 (attempt %2/%3)")
            .arg(model)
            .arg(attempt)
            .arg(attempts));
    // The pause grows with each failure: 2 s after the first, 4 s after the second. Three attempts
    // thus wait 6 s in all, and the last failure returns without a pause.
    if (attempt < attempts) co_await clock_.wait(2s * attempt);
    if (!self) co_return false;
  }
  co_return false;
}

QCoro::Task<void> FirmwareUpdateController::checkAllUpdates(bool force) {
  const QPointer self(this);
  if (checking()) {
    // Only ever sets the flag here, so a later call without force cannot take back a forced one.
    isForcedCheckPending_ |= force;
    log(force ? QStringLiteral("Already checking, queue forced refresh")
              : QStringLiteral("Already checking, skip"));
    co_return;
  }
  // Set before the first wait, or a second call could start a check of its own meanwhile.
  storeChecking(true);
  storeStatus(FirmwareCheckStatus::Checking);
  storeErrorText({});
  const QStringList failed = co_await fetchAll(force);
  if (!self) co_return;
  reassignAllDeviceUpdates();
  if (failed.isEmpty()) {
    storeStatus(FirmwareCheckStatus::Success);
    log(QStringLiteral("Check all updates completed"));
  } else {
    // Stored before the status, so whoever reacts to Error finds the text in place.
    storeErrorText(
        QStringLiteral("OTA check failed for [%1]").arg(failed.join(QStringLiteral(", "))));
    storeStatus(FirmwareCheckStatus::Error);
    log(errorText());
  }
  // Must come before the queued check, which would otherwise find one running and only queue
  // itself again. However many forced calls came in, one more check follows.
  storeChecking(false);
  if (std::exchange(isForcedCheckPending_, false)) {
    spawn(checkAllUpdates(true), "[FirmwareUpdateController]");
  }
}

// Answers with the models that the server told nothing about.
QCoro::Task<QStringList> FirmwareUpdateController::fetchAll(bool force) {
  const QPointer self(this);
  QStringList failed;
  // Taken once at the start: a light added during the check is not part of it.
  const QStringList models = devices_.getAllModelNumbers();
  for (const QString& model : models) {
    const bool isFetched = co_await fetchOtaWithRetry(model, 3, force);
    // The caller makes the same test, so the incomplete answer is not used.
    if (!self) break;
    if (!isFetched) failed << model;
  }
  co_return failed;
}

#include "moc_firmware_update_controller.cpp"

/*
 * Remembers in the preferences which firmware a half-updated light still needs, and offers it to
 * the light's object. keep() writes the target as JSON under a key made from the device id, find()
 * reads it back, and forget() removes it. offer() goes through the known lights and marks those
 * with a record. It runs at the start, when the device list changes, after keep(), and whenever a
 * caller asks.
 */
#include "unfinished_updates.h"

#include <QJsonDocument>

#include "preferences.h"

namespace {

// One preference for each light.
QString keyOf(const QString& deviceId) {
  // Lower case, so that the same id in another spelling finds the same record.
  return QStringLiteral("unfinished_firmware_update_") + deviceId.toLower();
}

// The keys and the numbers of the enums are a stored format: read() must know the same ones, and
// records from an earlier start have to stay readable.
QString write(const FirmwareUpdateTarget& target) {
  const FirmwareModel& firmware = target.firmware;
  const QJsonObject json{
      {QStringLiteral("version"), firmware.version},
      {QStringLiteral("file_size"), firmware.fileSize},
      {QStringLiteral("manufactory"), firmware.manufactory},
      {QStringLiteral("model"), firmware.model},
      {QStringLiteral("type"), int(firmware.type)},
      {QStringLiteral("sha512"), firmware.sha512},
      {QStringLiteral("url"), firmware.url},
      {QStringLiteral("remarks"), firmware.remarks},
      {QStringLiteral("from_model"), target.modelNumber},
      {QStringLiteral("from_type"), int(target.firmwareType)},
      {QStringLiteral("from_version"), target.softwareVersion},
  };
  return QString::fromUtf8(QJsonDocument(json).toJson(QJsonDocument::Compact));
}

// Does not fail on a broken text: a missing key gives 0 or an empty string.
FirmwareUpdateTarget read(const QString& text) {
  const QJsonObject json = QJsonDocument::fromJson(text.toUtf8()).object();
  const auto number = [&json](const char* key) { return json[QLatin1String(key)].toInt(); };
  const auto words = [&json](const char* key) { return json[QLatin1String(key)].toString(); };
  const auto type = [&number](const char* key) {
    return enumFromValue(number(key), FirmwareType::Zigbee);
  };
  return {.firmware = {.version = number("version"),
                       .fileSize = number("file_size"),
                       .manufactory = number("manufactory"),
                       .model = words("model"),
                       .type = type("type"),
                       .sha512 = words("sha512"),
                       .url = words("url"),
                       .remarks = words("remarks")},
          .modelNumber = words("from_model"),
          .firmwareType = type("from_type"),
          .softwareVersion = number("from_version")};
}

}  // namespace

UnfinishedUpdates::UnfinishedUpdates(Preferences& preferences, LightServices& services,
                                     DeviceManager& devices)
    : preferences_(preferences), devices_(devices) {
  connect(&devices, &DeviceManager::devicesChanged, this, &UnfinishedUpdates::offer);
  // The signal tells only of later changes, so lights already in the list are served here.
  offer();
  connect(&services, &LightServices::versionTold, this, [this](const QString& deviceId) {
    // During an update it is the update that asks.
    const auto light = devices_.findById(deviceId);
    // A light that tells its version outside an update is running normally and needs no rest of a
    // package.
    if (light && !light->activeFirmwareUpdate()) forget(deviceId);
  });
}

void UnfinishedUpdates::keep(const BleDevice& light, const FirmwareUpdateTarget& target) {
  preferences_.set(keyOf(light.deviceId()), write(target));
  offer();
}

void UnfinishedUpdates::forget(const QString& deviceId) {
  if (!contains(deviceId)) return;
  preferences_.remove(keyOf(deviceId));
  // The record goes even if the light is not in the list now; there is just no flag to clear then.
  if (const auto light = devices_.findById(deviceId)) light->storeIsHalfUpdated(false);
}

bool UnfinishedUpdates::contains(const QString& deviceId) const {
  return preferences_.contains(keyOf(deviceId));
}

std::optional<FirmwareUpdateTarget> UnfinishedUpdates::find(const QString& deviceId) const {
  const QString text = preferences_.text(keyOf(deviceId));
  // No text means no record, and read() is not called for it.
  return text.isEmpty() ? std::nullopt : std::optional(read(text));
}

void UnfinishedUpdates::offer() {
  for (const std::shared_ptr<BleDevice>& light : devices_.devices()) {
    const auto target = find(light->deviceId());
    // A light in the middle of an update is left alone. The updater calls offer() again when its
    // session ends.
    if (!target || light->activeFirmwareUpdate()) continue;
    // Set before the flag, so that whoever reacts to the flag finds the target in place.
    light->storeUpdateModel(target);
    light->storeIsHalfUpdated(true);
  }
}

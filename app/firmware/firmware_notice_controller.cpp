#include "firmware_notice_controller.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "log.h"
#include "preferences.h"
#include "translate.h"

namespace {

const QString kDismissed = QStringLiteral("dismissed_firmware_notices_v1");

// The same for all lights that are offered the same image.
QString firmwareNoticeKey(const FirmwareModel& firmware) {
  const QJsonArray key{firmware.model, int(firmware.type), firmware.version, firmware.sha512};
  return QString::fromUtf8(QJsonDocument(key).toJson(QJsonDocument::Compact));
}

}  // namespace

void FirmwareNoticeController::onInit() {
  dismissed_ = preferences_.texts(kDismissed);
  connect(&offers_, &FirmwareOffers::changed, this, &FirmwareNoticeController::refresh);
  refresh();
}

DeviceList FirmwareNoticeController::visibleFirmwareNotices() const {
  DeviceList lights = offers_.lights();
  lights.removeIf([this](const std::shared_ptr<BleDevice>& light) {
    return light->activeFirmwareUpdate() ||
           dismissed_.contains(firmwareNoticeKey(light->updateModel()->firmware));
  });
  return lights;
}

void FirmwareNoticeController::refresh() {
  const DeviceList lights = visibleFirmwareNotices();
  if (lights.isEmpty()) return storeMessage({});
  storeMessage(lights.size() > 1
                   ? translate(QStringLiteral("firmware_notice_multiple"))
                   : translateWithParams(QStringLiteral("firmware_notice_single"),
                                         {{QStringLiteral("device"), lights.first()->name()}}));
}

void FirmwareNoticeController::dismissVisibleNotices() {
  for (const std::shared_ptr<BleDevice>& light : visibleFirmwareNotices()) {
    dismissed_ << firmwareNoticeKey(light->updateModel()->firmware);
  }
  dismissed_.removeDuplicates();
  dismissed_.sort();
  if (!preferences_.set(kDismissed, dismissed_)) {
    appLog(QStringLiteral("Firmware notice dismissal was not persisted"));
  }
  refresh();
}

#include "moc_firmware_notice_controller.cpp"

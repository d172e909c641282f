#include "firmware_update_target.h"

#include <tuple>

FirmwareUpdateTarget FirmwareUpdateTarget::forLight(const FirmwareModel& firmware,
                                                    const DeviceInfo& light) {
  return {firmware, light.modelNumber, light.firmwareType, light.softwareVersion};
}

bool FirmwareUpdateTarget::isProtocolSwitch() const {
  return firmware.type != FirmwareType::Boot &&
         (firmware.type != firmwareType || firmware.model != modelNumber);
}

QString FirmwareUpdateTarget::toString() const {
  return QStringLiteral("v%1 (%2)").arg(firmware.version).arg(enumText(firmware.type));
}

bool operator==(const FirmwareUpdateTarget& a, const FirmwareUpdateTarget& b) {
  const auto image = [](const FirmwareModel& firmware) {
    return std::tie(firmware.model, firmware.type, firmware.version, firmware.sha512, firmware.url);
  };
  return image(a.firmware) == image(b.firmware) && a.modelNumber == b.modelNumber &&
         a.firmwareType == b.firmwareType && a.softwareVersion == b.softwareVersion;
}

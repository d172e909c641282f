#include "light_values.h"

QString DeviceInfo::toString() const {
  return QStringLiteral(
             "DeviceInfo(colorPoints: %1, deviceType: %2, deviceIcon: %3, softwareVersion: %4, "
             "hardwareVersion: %5, modelNumber: %6, firmwareType: %7)")
      .arg(colorPoints)
      .arg(deviceType)
      .arg(deviceIcon)
      .arg(softwareVersion)
      .arg(hardwareVersion)
      .arg(modelNumber, enumText(firmwareType));
}

QString PowerOnSettings::toString() const {
  return QStringLiteral("PowerOnSettings(option: %1, brightness: %2, colorTemp: %3, x: %4, y: %5)")
      .arg(enumText(option))
      .arg(brightness)
      .arg(colorTemp)
      .arg(color.x, 0, 'f', 4)
      .arg(color.y, 0, 'f', 4);
}

QString DeviceMicSettings::toString() const {
  return QStringLiteral(
             "DeviceMicSettings(mode: %1, sensitivity: %2, brightness: %3, offTimeMinutes: %4, "
             "colorsCount: %5)")
      .arg(enumText(mode))
      .arg(sensitivity)
      .arg(brightness ? QString::number(*brightness) : QStringLiteral("null"))
      .arg(offTimeMinutes)
      .arg(colors.size());
}

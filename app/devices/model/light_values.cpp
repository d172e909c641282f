#include "light_values.h"

#include <cmath>

QString DeviceInfo::toString() const {
  return QStringLiteral(
             "DeviceInfo(colorPoints: %1, deviceType: %2, deviceIcon: %3, softwareVersion: %4, "
             "hardwareVersion: %5, modelNumber: %6, firmwareType: %7)")
      .arg(colorPoints)
      .arg(deviceType)
      .arg(deviceIcon)
      .arg(softwareVersion)
      .arg(hardwareVersion)
      .arg(modelNumber, enumName(firmwareType));
}

QString PowerOnSettings::toString() const {
  // As the numbers that travel.
  const auto coordinate = [this](double value) {
    if (option != PowerOnOption::Custom) return QStringLiteral("null");
    return QString::number(std::lround(value * 65535));
  };
  return QStringLiteral(
             "PowerOnSettings(option: %1, brightness: %2, colorTemp: %3, x1: %4, y1: %5)")
      .arg(enumText(option))
      .arg(brightness)
      .arg(colorTemp)
      .arg(coordinate(color.x), coordinate(color.y));
}

QString DeviceMicSettings::toString() const {
  return QStringLiteral(
             "DeviceMicSettings(mode: %1, sensitivity: %2, brightness: %3, offTimeMinutes: %4, "
             "colorsCount: %5)")
      .arg(enumText(mode))
      .arg(sensitivity)
      .arg(brightness ? QString::number(*brightness) : QStringLiteral("null"))
      .arg(offTimeMinutes)
      .arg(colors.isEmpty() ? QStringLiteral("null") : QString::number(colors.size()));
}

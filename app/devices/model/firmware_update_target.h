#pragma once

#include <QString>

#include "light_values.h"

// One firmware image that the vendor's server offers.
struct FirmwareModel {
  int version = 0;
  qint64 fileSize = 0;  // Of the package, in bytes.
  int manufactory = 1000;
  QString model;  // The model number of the lights that it turns a light into.
  FirmwareType type = FirmwareType::Zigbee;
  // The installed versions that it may replace, both included.
  int minFW = 0;
  int maxFW = 999999;
  QString sha512;  // Empty when the server tells none.
  QString url;
  QString remarks;

  bool operator==(const FirmwareModel&) const = default;
};

// A firmware for one light, with what the light had told of itself when it was chosen.
struct FirmwareUpdateTarget {
  FirmwareModel firmware;
  QString modelNumber;
  FirmwareType firmwareType = FirmwareType::Zigbee;
  int softwareVersion = 0;

  static FirmwareUpdateTarget forLight(const FirmwareModel& firmware, const DeviceInfo& light);

  // Whether it makes another kind of light of it, which has to be added anew afterwards.
  bool isProtocolSwitch() const;
  QString toString() const;  // "v261 (FirmwareType.zigbee)"

  // What is told about an image doesn't make it another one.
  friend bool operator==(const FirmwareUpdateTarget& a, const FirmwareUpdateTarget& b);
};

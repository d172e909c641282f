#pragma once

#include <QByteArray>
#include <QList>
#include <QMap>
#include <QString>
#include <optional>

#include "color_values.h"
#include "enumerations.h"

// What lights tell about themselves, as values.

struct DeviceInfo {
  int colorPoints = 0;
  int deviceType = 0;
  int deviceIcon = 0;
  int softwareVersion = 0;
  int hardwareVersion = 0;
  QString modelNumber = {};
  FirmwareType firmwareType = FirmwareType::Zigbee;

  bool operator==(const DeviceInfo&) const = default;
};

// What a light's own microphone does.
struct DeviceMicSettings {
  DeviceMicMode mode = DeviceMicMode::Unknown;
  int sensitivity = 2;
  int offTimeMinutes = 5;
  std::optional<QList<XyPoint>> colors = {};
  std::optional<int> brightness = {};  // 1..254

  bool operator==(const DeviceMicSettings&) const = default;
};

// What a light does when the mains power returns.
struct PowerOnSettings {
  PowerOnOption option = PowerOnOption::DefaultOption;
  int brightness = 255;
  int colorTemp = 6500;        // Kelvin.
  std::optional<int> x1 = {};  // The colour as 16-bit numbers; always both with Custom.
  std::optional<int> y1 = {};

  bool operator==(const PowerOnSettings&) const = default;
};

// A moving effect as a light plays it.
struct EffectSelection {
  EffectType type = EffectType::Candle;
  int brightness = 254;  // 1..254
  int speed = 6;         // 1..12
  bool plays = true;
  PickedColor color = {};

  bool operator==(const EffectSelection&) const = default;
};

// One of the nine timers that a light keeps by itself.
struct ProgramScheduleData {
  qint64 timestamp = 0;  // Seconds since the epoch (UTC) of the next time.
  WakeOrSleep wakeOrSleep = WakeOrSleep::Wake;
  FadeTime fadeTime = FadeTime::TenMinutes;
  TimerStyle style = TimerStyle::Sunrise;
  int reserved = 0;
  bool enabled = false;
  int index = 0;

  bool operator==(const ProgramScheduleData&) const = default;
};
using ProgramSlots = QMap<int, ProgramScheduleData>;

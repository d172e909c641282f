#pragma once

#include <QDateTime>
#include <QList>
#include <QMap>
#include <QString>
#include <cstdint>
#include <optional>

#include "color_values.h"
#include "light_enums.h"
#include "timer_enums.h"

// What lights are told and tell about themselves, read from the bytes that travel.

struct DeviceInfo {
  int colorPoints = 0;
  int deviceType = 0;
  int deviceIcon = 0;
  int softwareVersion = 0;
  int hardwareVersion = 0;
  QString modelNumber;
  FirmwareType firmwareType = FirmwareType::Zigbee;

  bool operator==(const DeviceInfo&) const = default;
  QString toString() const;
};

// What a light does when the mains power returns.
struct PowerOnSettings {
  PowerOnOption option = PowerOnOption::DefaultOption;
  int brightness = 255;      // 0..255. Used by PowerRecovery and Custom.
  int colorTemp = 6500;      // In kelvin. Used by PowerRecovery.
  XyPoint color = whiteD65;  // Used by Custom.

  bool operator==(const PowerOnSettings&) const = default;
  QString toString() const;
};

// What a light does with its own microphone. The defaults are what an unreadable answer counts as.
struct DeviceMicSettings {
  DeviceMicMode mode = DeviceMicMode::Unknown;
  int sensitivity = 2;
  int offTimeMinutes = 5;
  QList<XyPoint> colors = {};          // Five in music mode.
  std::optional<int> brightness = {};  // 1..254, in music mode, from lights that tell it.

  bool operator==(const DeviceMicSettings&) const = default;
  QString toString() const;
};

constexpr int kProgramSlots = 9;

// One of the timer slots that a light keeps by itself.
struct ProgramScheduleData {
  int64_t timestamp = 0;  // Seconds since 1970, UTC.
  WakeOrSleep wakeOrSleep = WakeOrSleep::Wake;
  FadeTime fadeTime = FadeTime::TenMinutes;
  TimerStyle style = TimerStyle::Sunrise;
  int reserved = 0;  // Goes back to the light as it came.
  bool enabled = false;
  int index = 0;

  // How a light answers for a free slot.
  bool isEmpty() const {
    return timestamp == 0 && reserved == 0 && !enabled && index >= 0 && index < kProgramSlots;
  }
  // A program starts once: the light then switches it off, and nobody asks it in that moment.
  bool isStillToCome(const QDateTime& now) const {
    return enabled && timestamp > now.toSecsSinceEpoch();
  }
  bool operator==(const ProgramScheduleData&) const = default;
};
using ProgramSlots = QMap<int, ProgramScheduleData>;

struct EffectSelection {
  EffectType effectType = EffectType::Candle;
  int brightness = 254;  // 1..254
  int speed = 6;         // 1..12
  bool playing = true;
  PickedColor color;

  bool operator==(const EffectSelection&) const = default;
};

// One part of a light strip, in one frame of music or film.
struct RhythmSegmentColor {
  uint8_t brightness = 0;
  uint8_t transition = 0;  // No unit: the higher, the slower the light changes.
  XyPoint color;

  bool operator==(const RhythmSegmentColor&) const = default;
};

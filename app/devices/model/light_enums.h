#pragma once

#include <QtQml/qqmlregistration.h>

#include <optional>

#include "enum_names.h"

// What a light is, can do and shows.
namespace light_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(LightEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

// Stored as its position.
enum class CapabilitySupport { Unknown, Supported, Unsupported };
Q_ENUM_NS(CapabilitySupport)

enum class BrightnessEncoding { Unknown, OneByte, TwoBytes };
Q_ENUM_NS(BrightnessEncoding)

enum class DeviceKind { Unknown, Light, Socket, SwitchDevice, Other };
Q_ENUM_NS(DeviceKind)

enum class DeviceCategory {
  Bulb,
  LightStrip,
  CeilingLight,
  PortableLight,
  SmartPlug,
  SwitchDevice,
  Sensor
};
Q_ENUM_NS(DeviceCategory)

enum class FirmwareType { Zigbee, Matter, Boot };
Q_ENUM_NS(FirmwareType)

enum class PowerOnOption { DefaultOption, LastUsed, PowerRecovery, Custom };
Q_ENUM_NS(PowerOnOption)

enum class SwitchType { RockerSwitch, PushButton };
Q_ENUM_NS(SwitchType)

enum class DeviceMicMode { Unknown = -1, Disabled = 0, Music = 1, Sleep = 2 };
Q_ENUM_NS(DeviceMicMode)

enum class LightMode {
  PreScene = -1,
  Temperature = 1,
  Color = 2,
  Effect = 3,
  Sleep = 4,
  Wakeup = 5
};
Q_ENUM_NS(LightMode)
// It grows brighter or darker by itself, and tells nothing of it.
constexpr bool isFade(std::optional<LightMode> mode) {
  return mode == LightMode::Sleep || mode == LightMode::Wakeup;
}

// It tells no colour then, and most sunrises are warm.
constexpr int kSunriseKelvin = 2700;

enum class EffectType {
  Candle = 1,
  Fireplace,
  Yellow,
  Glow,
  Underwater,
  Space,
  Sunbeam,
  Enchant,
  Prism,
  Milky
};
Q_ENUM_NS(EffectType)

enum class EffectVisualKind { Candle, Fireplace, CustomColor };
Q_ENUM_NS(EffectVisualKind)

// What the numbers mean by which lights tell their type.
DeviceKind deviceKindOfType(int deviceType);
bool isAdjustableSwitch(int deviceType);  // It can be told how it is pressed.

}  // namespace light_enums
using namespace light_enums;

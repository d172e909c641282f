#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// How a light takes what it shall show.
namespace lighting_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(LightingEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class LightingStep { Color, Temperature, Brightness, Power };
Q_ENUM_NS(LightingStep)

enum class LightingStepStatus { TransportAccepted, Simulated, Skipped, Failed };
Q_ENUM_NS(LightingStepStatus)

// Why a picked colour did not go to a light.
enum class CommandRejection {
  Cancelled,
  Disposed,
  NoSelection,
  InvalidTarget,
  UnknownCapability,
  Unsupported,
  Unavailable,
  Updating,
  CapabilityChanged,
  ColorChanged,
  InvalidDraft,
  OutOfRange,
  Busy
};
Q_ENUM_NS(CommandRejection)

}  // namespace lighting_enums
using namespace lighting_enums;

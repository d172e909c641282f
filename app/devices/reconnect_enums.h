#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// How far a lost light is on its way back.
namespace reconnect_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(ReconnectEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class DeviceReconnectSessionPhase {
  Preparing = 1,
  PhysicalConnecting,
  ProtocolSettingUp,
  PairingCommand,
  Authenticating,
  Ready,
  Cleanup,
  Failure
};
Q_ENUM_NS(DeviceReconnectSessionPhase)

}  // namespace reconnect_enums
using namespace reconnect_enums;

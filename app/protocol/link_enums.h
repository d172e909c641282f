#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// How far the link to a light has come.
namespace link_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(LinkEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class BleLinkPhase { Offline, Connecting, Connected, Disconnecting };
Q_ENUM_NS(BleLinkPhase)

enum class BleAccessPhase { Unknown, Unauthenticated, Pairing, Authenticating, Authorized };
Q_ENUM_NS(BleAccessPhase)

enum class BleDeviceState { Offline, Connecting, Connected, Pairing, Authoring, Authored };
Q_ENUM_NS(BleDeviceState)

enum class DeviceConnectionPhase {
  Offline,
  Connecting,
  ProtocolPreparing,
  Pairing,
  Authenticating,
  Ready,
  Disconnecting,
  Failed
};
Q_ENUM_NS(DeviceConnectionPhase)

enum class DeviceAvailability { Offline, Connecting, Ready };
Q_ENUM_NS(DeviceAvailability)

enum class BleAuthOutcome { Authorized, Rejected, Disconnected, TimedOut };
Q_ENUM_NS(BleAuthOutcome)

}  // namespace link_enums
using namespace link_enums;

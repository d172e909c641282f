#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// Whether the radio can be used.
namespace ble_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(BleEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class BlePermissionStatus { Granted, Denied, PermanentlyDenied };
Q_ENUM_NS(BlePermissionStatus)

enum class BleReadiness { Available, Unauthorized, LocationServiceDisabled, BluetoothDisabled };
Q_ENUM_NS(BleReadiness)

}  // namespace ble_enums
using namespace ble_enums;

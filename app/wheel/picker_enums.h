#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// The colour picker.
namespace picker_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(PickerEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

enum class PickerPage { Temperature, StandardPage, SpecialPage, Effect };
Q_ENUM_NS(PickerPage)

// How a light with several colours spreads them over the wheel. Stored by name for each light.
enum class PointMode { Bracket, Mirrored, Scatter };
Q_ENUM_NS(PointMode)

}  // namespace picker_enums
using namespace picker_enums;

#pragma once

#include <QtQml/qqmlregistration.h>

#include "enum_names.h"

// What a light does by itself at a set time.
namespace timer_enums {
Q_NAMESPACE
QML_NAMED_ELEMENT(TimerEnums)
Q_CLASSINFO("RegisterEnumClassesUnscoped", "false")

// What is done with one of a light's timer slots.
enum class TimerSlotAction { Set, Delete, Query };
Q_ENUM_NS(TimerSlotAction)

enum class WakeOrSleep { Wake = 1, Sleep = 2 };
Q_ENUM_NS(WakeOrSleep)

// In minutes.
enum class FadeTime { TenMinutes = 10, TwentyMinutes = 20, ThirtyMinutes = 30 };
Q_ENUM_NS(FadeTime)

enum class TimerStyle { Sunrise = 1, TransitionToBright, Sunset, TransitionToDim };
Q_ENUM_NS(TimerStyle)

}  // namespace timer_enums
using namespace timer_enums;

#pragma once

#include <QDateTime>

#include "light_values.h"

// People think in times of day, lights in seconds since 1970 and in slots from 0 to 8.

// When clocks will next show this time. On a day that lacks it, because the clocks are put forward,
// that is as much later as they are.
QDateTime computeNextTrigger(const QDateTime& now, QTime time);
QDateTime scheduleDataToLocalTime(const ProgramScheduleData& slot);
// "07:05"
QString formatTimeOfDay(QTime time);
// "only tomorrow"
QString onlyOn(QDate day, QDate today);

// None when the light is full.
std::optional<int> firstFreeSlotIndex(const ProgramSlots& programs);

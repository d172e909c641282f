#include "program_slots.h"

#include "locale_formats.h"
#include "translate.h"

QDateTime computeNextTrigger(const QDateTime& now, QTime time) {
  const QDateTime today(now.date(), time);
  return today > now ? today : QDateTime(now.date().addDays(1), time);
}

QDateTime scheduleDataToLocalTime(const ProgramScheduleData& slot) {
  return QDateTime::fromSecsSinceEpoch(slot.timestamp);
}

bool isStillToCome(const ProgramScheduleData& slot, const QDateTime& now) {
  return slot.enabled && scheduleDataToLocalTime(slot) > now;
}

QString formatTimeOfDay(QTime time) { return time.toString(QStringLiteral("HH:mm")); }

QString dayName(QDate day, QDate today) {
  // It stands within a line.
  if (day == today) return translate(QStringLiteral("today")).toLower();
  if (day == today.addDays(1)) return translate(QStringLiteral("tomorrow"));
  return shortDay(day);
}

std::optional<int> firstFreeSlotIndex(const ProgramSlots& programs) {
  for (int index = 0; index < kProgramSlots; ++index) {
    if (!programs.contains(index)) return index;
  }
  return std::nullopt;
}

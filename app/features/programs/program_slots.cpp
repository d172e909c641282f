#include "program_slots.h"

QDateTime computeNextTrigger(const QDateTime& now, QTime time) {
  const QDateTime today(now.date(), time);
  return today > now ? today : QDateTime(now.date().addDays(1), time);
}

QDateTime scheduleDataToLocalTime(const ProgramScheduleData& slot) {
  return QDateTime::fromSecsSinceEpoch(slot.timestamp);
}

QString formatTimeOfDay(QTime time) { return time.toString(QStringLiteral("HH:mm")); }

std::optional<int> firstFreeSlotIndex(const ProgramSlots& programs) {
  for (int index = 0; index < kProgramSlots; ++index) {
    if (!programs.contains(index)) return index;
  }
  return std::nullopt;
}

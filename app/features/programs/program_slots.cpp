/*
 * Turns times of day into moments and back, puts them into words, and finds a free slot. These are
 * free functions without state, shared by the list, the editor and the programs page.
 */
#include "program_slots.h"

#include "locale_formats.h"
#include "translate.h"

QDateTime computeNextTrigger(const QDateTime& now, QTime time) {
  const QDateTime today(now.date(), time);
  // Strictly later: at 07:05:00 sharp, 07:05 means tomorrow.
  return today > now ? today : QDateTime(now.date().addDays(1), time);
}

QDateTime scheduleDataToLocalTime(const ProgramScheduleData& slot) {
  return QDateTime::fromSecsSinceEpoch(slot.timestamp);
}

QString formatTimeOfDay(QTime time) { return time.toString(QStringLiteral("HH:mm")); }

// A program starts once: who expects more would oversleep on the second day.
QString onlyOn(QDate day, QDate today) {
  QString name = shortDay(day);
  if (day == today) name = translate(QStringLiteral("today")).toLower();  // Within a line.
  if (day == today.addDays(1)) name = translate(QStringLiteral("tomorrow"));
  return translateWithParams(QStringLiteral("programOnlyOn"), {{QStringLiteral("day"), name}});
}

std::optional<int> firstFreeSlotIndex(const ProgramSlots& programs) {
  // The lowest gap wins: with 0, 1 and 3 taken it is 2.
  for (int index = 0; index < kProgramSlots; ++index) {
    if (!programs.contains(index)) return index;
  }
  return std::nullopt;
}

/*
 * Checks when a program rings next by the local clock, also across changes to and from summer
 * time, and which slot a new program gets.
 */
#include "program_slots.h"

#include <gtest/gtest.h>

#include "time_zone.h"

TEST(NextTrigger, IsWhenClocksShowTheTimeAgain) {
  const TimeZone berlin("Europe/Berlin");
  // On the night in March the clocks jump from 02:00 to 03:00, so 02:30 does not exist and becomes
  // 03:30 summer time, 01:30 UTC. A time equal to now counts as past and moves to tomorrow.
  const struct {
    const char* what;
    const char* now;
    const char* time;
    qint64 trigger;  // Seconds since 1970.
  } cases[] = {
      {"later today", "2026-05-04T07:59:59", "08:00", 1777874400},
      {"now is too late", "2026-05-04T08:00:00", "08:00", 1777960800},
      {"the clocks are put forward overnight", "2026-03-28T22:00:00", "08:00", 1774764000},
      {"and back", "2026-10-24T22:00:00", "08:00", 1792911600},
      {"a time that this night lacks", "2026-03-28T22:00:00", "02:30", 1774747800},
  };
  for (const auto& c : cases) {
    const QDateTime now = QDateTime::fromString(c.now, Qt::ISODate);
    const QTime time = QTime::fromString(c.time, "HH:mm");
    EXPECT_EQ(computeNextTrigger(now, time).toSecsSinceEpoch(), c.trigger) << c.what;
  }
}

TEST(ProgramSlots, TheLowestFreeOneIsTaken) {
  ProgramSlots programs;
  // Nine slots, 0 to 8, with a gap at 2. Once that is filled there is no free slot, and the answer
  // is empty.
  for (const int index : {0, 1, 3, 4, 5, 6, 7, 8}) programs.insert(index, {.index = index});
  EXPECT_EQ(firstFreeSlotIndex(programs), 2);
  programs.insert(2, {.index = 2});
  EXPECT_EQ(firstFreeSlotIndex(programs), std::nullopt);
}

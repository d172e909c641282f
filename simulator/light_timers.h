#pragma once

#include <QByteArray>
#include <array>
#include <deque>
#include <functional>

#include "clock.h"

// The nine timers that a light keeps by itself, and the clock by which they run. A timer is the
// record of 10 bytes in which it was set.
class LightTimers {
 public:
  static constexpr int kSlots = 9;

  // `due` hears the record of a timer whose time has come, or has passed while nobody simulated the
  // light. Each comes once, then it is off.
  LightTimers(Clock& clock, std::function<void(const QByteArray& record)> due);

  void setClock(uint32_t secondsSince1970);
  int64_t now() const;  // In seconds since 1970.

  // All zeros but the index for a free slot.
  QByteArray record(uint8_t index) const;
  void set(const QByteArray& record);
  // The same after the program was closed, when the time of the timer may have come and gone.
  void restore(const QByteArray& record);
  void remove(uint8_t index);
  void forgetAll();
  // Of the slots that are taken.
  QList<QByteArray> records() const;

 private:
  void start(uint8_t index);
  void ring(uint8_t index);

  Clock& clock_;
  std::function<void(const QByteArray&)> due_;
  int64_t ahead_ = 0;  // Of the true time, in seconds.
  std::array<QByteArray, kSlots> records_;
  std::deque<Timer> timers_;
};

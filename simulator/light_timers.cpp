/*
 * Keeps a record for each slot and a running timer only for those that are enabled and due within
 * a week. Setting the clock shifts now() and starts all of them anew, since every wait changes
 * with it. When one rings, its record is switched off but stays in its slot.
 */
#include "light_timers.h"

#include "light_frame.h"

namespace {

// Bytes 0 to 3 hold the time, high byte first. A record must have all 10 bytes, as set() reads the
// last one unchecked.
constexpr qsizetype kEnabled = 8;
constexpr qsizetype kIndex = 9;

// Set anew with the clock at every connection, so that nothing needs to wait for longer.
constexpr int64_t kLongestWait = 7 * 24 * 3600;

}  // namespace

LightTimers::LightTimers(Clock& clock, std::function<void(const QByteArray&)> due)
    : clock_(clock), due_(std::move(due)) {
  for (int index = 0; index < kSlots; ++index) timers_.emplace_back(clock);
}

void LightTimers::setClock(uint32_t secondsSince1970) {
  // Told 1000 while the clock says 940, the light is 60 seconds ahead.
  ahead_ = int64_t(secondsSince1970) - clock_.now().toSecsSinceEpoch();
  for (uint8_t index = 0; index < kSlots; ++index) start(index);
}

QByteArray LightTimers::record(uint8_t index) const {
  if (index < kSlots && !records_[index].isEmpty()) return records_[index];
  return QByteArray(kIndex, 0) + char(index);
}

void LightTimers::set(const QByteArray& record) {
  const uint8_t index = uint8_t(record.at(kIndex));
  if (index >= kSlots) return;
  records_[index] = record;
  start(index);
}

void LightTimers::restore(const QByteArray& record) {
  set(record);
  const uint8_t index = uint8_t(record.at(kIndex));
  // start() passes over a time that is gone, so it rings here. For a wait of 0 ring() stops the
  // timer just started, and it rings once.
  if (index < kSlots && record[kEnabled] == 1 && longAt(record, 0) <= now()) ring(index);
}

void LightTimers::remove(uint8_t index) {
  if (index >= kSlots) return;
  records_[index].clear();
  timers_[index].stop();
}

void LightTimers::forgetAll() {
  for (uint8_t index = 0; index < kSlots; ++index) remove(index);
}

QList<QByteArray> LightTimers::records() const {
  QList<QByteArray> taken(records_.begin(), records_.end());
  taken.removeAll(QByteArray());
  return taken;
}

int64_t LightTimers::now() const { return clock_.now().toSecsSinceEpoch() + ahead_; }

void LightTimers::start(uint8_t index) {
  timers_[index].stop();
  QByteArray& record = records_[index];
  if (record.isEmpty() || record[kEnabled] != 1) return;
  const int64_t wait = int64_t(longAt(record, 0)) - now();
  if (wait < 0 || wait > kLongestWait) return;
  timers_[index].start(std::chrono::seconds(wait), [this, index] { ring(index); });
}

void LightTimers::ring(uint8_t index) {
  timers_[index].stop();
  const QByteArray due = records_[index];
  // Switched off before the call, so due_ may set the same slot anew; the copy still says enabled.
  records_[index][kEnabled] = 0;
  due_(due);
}

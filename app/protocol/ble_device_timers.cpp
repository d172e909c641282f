// The timers that a light keeps by itself.
#include <algorithm>

#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

void requireSlot(int index) {
  if (index >= 0 && index < kProgramSlots) return;
  throw std::out_of_range("Timer wake/sleep index must be between 0 and 8");
}

using TimerSlot = std::optional<ProgramScheduleData>;  // None: it is free.

TimerSlot timerAt(const BleDevice& light, int index) {
  const ProgramSlots timers = light.programSlots();
  return timers.contains(index) ? TimerSlot(timers[index]) : std::nullopt;
}

void storeTimer(BleDevice& light, int index, const TimerSlot& timer) {
  ProgramSlots timers = light.programSlots();
  timer ? void(timers.insert(index, *timer)) : void(timers.remove(index));
  light.storeProgramSlots(timers);
}

QCoro::Task<void> sendAll(BleDevice& light, QList<BlePacket> requests, SendGuard isMeant) {
  for (const BlePacket& request : requests) {
    co_await light.session().sendSurely(request, isMeant);
  }
}

// Shown at once. What the light does not take springs back, unless the slot has changed again
// since: nobody should rely on an alarm that never rings.
QCoro::Task<void> change(BleDevice& light, LightServices& services, int index, TimerSlot wanted,
                         QList<BlePacket> requests) {
  const TimerSlot before = timerAt(light, index);
  storeTimer(light, index, wanted);
  const SendGuard isMeant = [&] { return timerAt(light, index) == wanted; };
  const Failure failure = co_await failureOf(sendAll(light, std::move(requests), isMeant));
  if (!failure) {
    // An answer to an earlier question may have come in between.
    if (timerAt(light, index) == before) storeTimer(light, index, wanted);
    co_return;
  }
  if (timerAt(light, index) == wanted) storeTimer(light, index, before);
  emit services.changeRefused(light.deviceId());
  std::rethrow_exception(failure.error);
}

}  // namespace

QCoro::Task<void> BleDevice::queryTimerWakeSleepSlot(int index) {
  const auto alive = shared_from_this();
  requireSlot(index);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock query timer wake/sleep slot: %1").arg(index));
    co_return;
  }
  co_await session_->send(queryTimerRequest(index));
}

QCoro::Task<void> BleDevice::queryAllTimerWakeSleepSlots() {
  const auto alive = shared_from_this();
  for (int index = 0; index < kProgramSlots; ++index) {
    co_await queryTimerWakeSleepSlot(index);
    co_await services_.clock.wait(40ms);
  }
}

void BleDevice::askForPrograms() {
  if (isAuthorized()) spawn(queryAllTimerWakeSleepSlots(), "[BleDevice]");
}

QCoro::Task<void> BleDevice::saveTimerWakeSleepSlot(ProgramScheduleData slot) {
  const auto alive = shared_from_this();
  requireSlot(slot.index);
  if (isMock()) {
    storeTimer(*this, slot.index, slot);
    appLog(QStringLiteral("[BleDevice] Mock save timer wake/sleep slot: %1").arg(slot.index));
    co_return;
  }
  // The light's clock is right, too: the computer's may have been put right since they met.
  const qint64 now = services_.clock.now().toSecsSinceEpoch();
  const QList<BlePacket> requests{syncTimestampRequest(now), setTimerRequest(slot)};
  co_await change(*this, services_, slot.index, slot, requests);
}

QCoro::Task<void> BleDevice::deleteTimerWakeSleepSlot(int index) {
  const auto alive = shared_from_this();
  requireSlot(index);
  if (isMock()) {
    storeTimer(*this, index, std::nullopt);
    appLog(QStringLiteral("[BleDevice] Mock delete timer wake/sleep slot: %1").arg(index));
    co_return;
  }
  const QList<BlePacket> request{deleteTimerRequest(index)};
  co_await change(*this, services_, index, std::nullopt, request);
}

bool BleDevice::hasActiveProgram() const {
  const ProgramSlots timers = programSlots();
  return std::ranges::any_of(timers, [now = services_.clock.now()](const auto& timer) {
    return timer.isStillToCome(now);  // What was remembered may have rung since.
  });
}

bool BleDevice::isTimerDue() const {
  const int64_t now = services_.clock.now().toSecsSinceEpoch();
  const ProgramSlots timers = programSlots();
  return std::ranges::any_of(timers, [now](const ProgramScheduleData& timer) {
    return timer.enabled && now > timer.timestamp - 3 && now < timer.timestamp + 5;
  });
}

bool BleDevice::hasTimerBegun() const {
  const int64_t now = services_.clock.now().toSecsSinceEpoch();
  const ProgramSlots timers = programSlots();
  return std::ranges::any_of(timers, [&](const ProgramScheduleData& timer) {
    // A light switches it off as it begins.
    const bool wasEnabled = timer.enabled || timer != leftTimers_.value(timer.index);
    return wasEnabled && timer.timestamp > coveredAt_ && timer.timestamp <= now;
  });
}

QCoro::Task<void> BleDevice::beginTimerAgain() {
  const auto alive = shared_from_this();
  const int64_t begun = services_.clock.now().toSecsSinceEpoch();
  co_await queryAllTimerWakeSleepSlots();
  co_await services_.clock.wait(500ms);  // The last answers are still on their way.
  const ProgramSlots timers = programSlots();
  for (ProgramScheduleData timer : timers) {
    if (std::abs(timer.timestamp - begun) > 5) continue;
    timer.timestamp = services_.clock.now().toSecsSinceEpoch() + 5;
    timer.enabled = true;
    co_return co_await saveTimerWakeSleepSlot(timer);
  }
}

QCoro::Task<void> BleDevice::switchOffTimers() {
  const auto alive = shared_from_this();
  co_await queryAllTimerWakeSleepSlots();
  co_await services_.clock.wait(500ms);  // The last answers are still on their way.
  const ProgramSlots timers = programSlots();
  for (ProgramScheduleData timer : timers) {
    if (!std::exchange(timer.enabled, false)) continue;
    co_await session_->send(setTimerRequest(timer));
  }
}

QCoro::Task<void> BleDevice::tellTime() {
  const auto alive = shared_from_this();
  co_await session_->send(syncTimestampRequest(services_.clock.now().toSecsSinceEpoch()));
}

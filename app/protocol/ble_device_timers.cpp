// The timers that a light keeps by itself.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

constexpr int kTimerSlots = 9;

void requireSlot(int index) {
  if (index >= 0 && index < kTimerSlots) return;
  throw std::out_of_range("Timer wake/sleep index must be between 0 and 8");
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
  for (int index = 0; index < kTimerSlots; ++index) {
    co_await queryTimerWakeSleepSlot(index);
    co_await services_.clock.wait(40ms);
  }
}

QCoro::Task<void> BleDevice::saveTimerWakeSleepSlot(ProgramScheduleData slot) {
  const auto alive = shared_from_this();
  requireSlot(slot.index);
  ProgramSlots changed = programSlots();
  changed.insert(slot.index, slot);
  storeProgramSlots(changed);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock save timer wake/sleep slot: %1").arg(slot.index));
    co_return;
  }
  co_await session_->send(setTimerRequest(slot));
}

QCoro::Task<void> BleDevice::deleteTimerWakeSleepSlot(int index) {
  const auto alive = shared_from_this();
  requireSlot(index);
  ProgramSlots rest = programSlots();
  rest.remove(index);
  storeProgramSlots(rest);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock delete timer wake/sleep slot: %1").arg(index));
    co_return;
  }
  co_await session_->send(deleteTimerRequest(index));
}

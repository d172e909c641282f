#pragma once

#include <windows.h>

#include <chrono>
#include <functional>

namespace desktop_capture {

// Calls a function on a thread of the system's, some time after `Start`. Its end waits for a call
// in progress.
class DelayedCall {
 public:
  explicit DelayedCall(std::function<void()> function)
      : function_(std::move(function)), timer_(CreateThreadpoolTimer(Run, this, nullptr)) {}
  ~DelayedCall() {
    if (!timer_) return;
    SetThreadpoolTimer(timer_, nullptr, 0, 0);
    WaitForThreadpoolTimerCallbacks(timer_, TRUE);
    CloseThreadpoolTimer(timer_);
  }
  DelayedCall(const DelayedCall&) = delete;
  DelayedCall& operator=(const DelayedCall&) = delete;

  // Takes the place of an earlier start.
  void Start(std::chrono::milliseconds delay) {
    ULARGE_INTEGER due;
    due.QuadPart = ULONGLONG(-10'000 * delay.count());  // Relative to now, in 100 ns.
    FILETIME time = {due.LowPart, due.HighPart};
    if (timer_) SetThreadpoolTimer(timer_, &time, 0, 0);
  }

 private:
  static void CALLBACK Run(PTP_CALLBACK_INSTANCE, void* self, PTP_TIMER) {
    static_cast<DelayedCall*>(self)->function_();
  }

  const std::function<void()> function_;
  const PTP_TIMER timer_;
};

}  // namespace desktop_capture

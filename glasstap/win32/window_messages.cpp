#include "window_messages.h"

#include <timeapi.h>

#include <algorithm>

namespace desktop_capture {
namespace {

// PROCESS_POWER_THROTTLING_IGNORE_TIMER_RESOLUTION, which older headers lack.
constexpr ULONG kTimerResolution = 4;

// Windows 11 gives a program that is covered or minimised no fine timers, and behind a game is
// where this one works.
void KeepFineTimersInBackground(bool keep) {
  PROCESS_POWER_THROTTLING_STATE state = {};
  state.Version = PROCESS_POWER_THROTTLING_CURRENT_VERSION;
  state.ControlMask = keep ? kTimerResolution : 0;
  SetProcessInformation(GetCurrentProcess(), ProcessPowerThrottling, &state, sizeof(state));
}

}  // namespace

WindowMessages::WindowMessages(PluginRegistrar* registrar) : registrar_(registrar) {
  registrar_->handle_messages(registrar_,
                              {this,
                               [](void* self, void*, uint32_t message, uintptr_t wparam, intptr_t,
                                  intptr_t* result) -> int32_t {
                                 if (!static_cast<WindowMessages*>(self)->Handle(message, wparam))
                                   return 0;
                                 *result = 0;
                                 return 1;
                               }});
}

WindowMessages::~WindowMessages() { registrar_->handle_messages(registrar_, {this, nullptr}); }

void WindowMessages::FindHostWindow() {
  const auto view = static_cast<HWND>(registrar_->view_window(registrar_));
  if (view) window_ = GetAncestor(view, GA_ROOT);
}

void WindowMessages::Post() {
  if (window_) PostMessageW(window_, kPosted, 0, 0);
}

void WindowMessages::StartTimer(std::chrono::milliseconds delay) {
  SetTimer(window_, kTimer, UINT(delay.count()), nullptr);
}

void WindowMessages::StopTimer() {
  if (window_) KillTimer(window_, kTimer);
}

void WindowMessages::HoldPreciseTimers(bool hold) {
  if (hold != has_fine_timers_) {
    const bool done = (hold ? timeBeginPeriod(1) : timeEndPeriod(1)) == TIMERR_NOERROR;
    has_fine_timers_ = hold && done;
  }
  KeepFineTimersInBackground(hold);
}

bool WindowMessages::Handle(UINT message, WPARAM wparam) {
  if (message == kPosted) {
    listener_->OnPosted();
    return true;
  }
  if (message == WM_TIMER && wparam == kTimer) {
    StopTimer();
    listener_->OnTimer();
    return true;
  }
  return false;
}

}  // namespace desktop_capture

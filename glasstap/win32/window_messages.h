#pragma once

#include <windows.h>

#include "main_thread.h"
#include "plugin_registrar.h"

namespace desktop_capture {

// The way to the main thread through messages and a timer of the program's window.
class WindowMessages final : public MainThread {
 public:
  static constexpr UINT kPosted = 33834;
  static constexpr UINT_PTR kTimer = 54108;

  explicit WindowMessages(PluginRegistrar* registrar);
  ~WindowMessages() override;

  void SetListener(Listener* listener) override { listener_ = listener; }
  void FindHostWindow() override;
  void Post() override;
  void StartTimer(std::chrono::milliseconds delay) override;
  void StopTimer() override;
  void HoldPreciseTimers(bool hold) override;

 private:
  bool Handle(UINT message, WPARAM wparam);

  PluginRegistrar* const registrar_;
  Listener* listener_ = nullptr;
  HWND window_ = nullptr;
  bool has_fine_timers_ = false;
};

}  // namespace desktop_capture

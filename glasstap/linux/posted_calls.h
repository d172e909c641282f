#pragma once

#include <list>

#include "main_thread.h"
#include "plugin_registrar.h"

namespace desktop_capture {

// The main thread as the application's engine offers it.
class PostedCalls final : public MainThread {
 public:
  explicit PostedCalls(PluginRegistrar* registrar) : registrar_(registrar) {}

  void SetListener(Listener* listener) override { listener_ = listener; }
  void Post() override;
  void StartTimer(std::chrono::milliseconds delay) override;
  void StopTimer() override { current_ = nullptr; }

 private:
  // A call can't be taken back, only ignored.
  struct Timer {
    PostedCalls* owner;
  };
  void Expire(Timer* timer);

  PluginRegistrar* const registrar_;
  Listener* listener_ = nullptr;
  std::list<Timer> timers_;
  Timer* current_ = nullptr;
};

}  // namespace desktop_capture

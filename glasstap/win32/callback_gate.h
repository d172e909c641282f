#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>

namespace desktop_capture {

// Lets the system's callbacks through, which may come at any time and from several threads, until
// it is closed.
class CallbackGate {
 public:
  // Runs the function, unless the gate is closed.
  template <typename Function>
  void Pass(Function function) {
    if (!Enter()) return;
    const std::unique_ptr<CallbackGate, Leaving> inside(this);
    function();
  }

  // Waits for those inside. Must not be called by one of them.
  void Close() {
    std::unique_lock lock(mutex_);
    is_closed_ = true;
    is_empty_.wait(lock, [this] { return inside_ == 0; });
  }

 private:
  struct Leaving {
    void operator()(CallbackGate* gate) const { gate->Leave(); }
  };

  bool Enter() {
    const std::lock_guard lock(mutex_);
    if (!is_closed_) ++inside_;
    return !is_closed_;
  }
  void Leave() {
    const std::lock_guard lock(mutex_);
    if (--inside_ == 0) is_empty_.notify_all();
  }

  std::mutex mutex_;
  std::condition_variable is_empty_;
  int inside_ = 0;
  bool is_closed_ = false;
};

}  // namespace desktop_capture

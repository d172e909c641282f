#pragma once

#include <chrono>

namespace desktop_capture {

// Port: the way from the threads of a capture back to the one that serves the application.
class MainThread {
 public:
  // Called on the main thread.
  class Listener {
   public:
    virtual void OnPosted() = 0;
    virtual void OnTimer() = 0;

   protected:
    ~Listener() = default;
  };

  virtual ~MainThread() = default;

  // Once, before anything else.
  virtual void SetListener(Listener* listener) = 0;

  // A capture is about to start: look again for the window that gets the messages.
  virtual void FindHostWindow() {}

  // From any thread: `OnPosted` follows soon. Does nothing while there is no window.
  virtual void Post() = 0;

  // `OnTimer` follows once. There is one timer: a second start replaces the first.
  virtual void StartTimer(std::chrono::milliseconds delay) = 0;
  virtual void StopTimer() = 0;

  // While a capture runs, waits must be exact to the millisecond, also behind a game.
  virtual void HoldPreciseTimers(bool hold) { (void)hold; }
};

}  // namespace desktop_capture

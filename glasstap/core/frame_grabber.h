#pragma once

#include <chrono>
#include <cstdint>

#include "value.h"

namespace desktop_capture {

enum class TargetType { kDisplay = 0, kWindow = 1, kAudioOnly = 2 };

struct CaptureTarget {
  TargetType type = TargetType::kDisplay;
  int64_t id = 0;  // Of the Display or the Window; 0 is the primary display.
};

// Blue, green, red and a byte that nobody reads for each pixel, rows from the top, without gaps.
struct Frame {
  int32_t width = 0;
  int32_t height = 0;
  channel::SharedBytes pixels;
};

// Port: pictures of one display or window, already scaled to `FittedSize` by the rule of
// frame_geometry.h.
class FrameGrabber {
 public:
  // Called on any thread.
  class Receiver {
   public:
    // Asked first for each picture that there is. False: drop it without any work.
    virtual bool WantsFrame() = 0;
    // For a system that tells nobody of new pictures: how long to wait before the next look. A
    // picture taken earlier would only grow old until it can be passed on.
    virtual std::chrono::nanoseconds TimeToNextFrame() = 0;
    virtual void OnFrame(Frame frame) = 0;
    // In place of a picture that repeats the last one: only the sound is new.
    virtual void OnSameFrame() {}
    // The window closed, the monitor went, or the system refuses to go on.
    virtual void OnSourceLost() = 0;

   protected:
    ~Receiver() = default;
  };

  virtual ~FrameGrabber() = default;

  // Main thread. Throws CaptureError and then leaves nothing running.
  virtual void Start(const CaptureTarget& target, Receiver& receiver) = 0;

  // Main thread, also when nothing runs. Waits for a call of the receiver in progress; none
  // follows. Must not be called by the receiver.
  virtual void Stop() = 0;
};

}  // namespace desktop_capture

/*
 * Stands in for the ports that the capture code uses, so that tests decide what comes and when.
 * The fakes keep the receiver or listener they are given, and a test calls it in place of the
 * grabber, the sound input or the main thread. Setting failure before Start() makes it throw.
 */
#pragma once

#include <atomic>

#include "capture_error.h"
#include "clock.h"
#include "glasstap.h"

namespace desktop_capture {

class FakeClock final : public Clock {
 public:
  // The time is read and written in two steps, so only one thread may move it; others may read it
  // meanwhile, which is why it is atomic.
  void Advance(std::chrono::nanoseconds time) { now_ = Now() + time; }

  std::chrono::nanoseconds Now() const override { return now_; }
  std::chrono::milliseconds SinceEpoch() const override {
    return std::chrono::duration_cast<std::chrono::milliseconds>(Now());
  }

 private:
  std::atomic<std::chrono::nanoseconds> now_{std::chrono::hours(1)};
};

struct FakeSources final : SourceList {
  std::vector<Display> displays;
  std::vector<Window> windows;

  std::vector<Display> Displays() override { return displays; }
  std::vector<Window> Windows() override { return windows; }
};

struct FakeFrames final : FrameGrabber {
  Receiver* receiver = nullptr;  // While it runs.
  CaptureTarget target;
  std::string failure;

  void Start(const CaptureTarget& wanted, Receiver& to) override {
    if (!failure.empty()) throw CaptureError(failure);
    target = wanted;
    receiver = &to;
  }
  void Stop() override { receiver = nullptr; }

  // A picture of one colour, 0xFFRRGGBB. False when it wasn't wanted.
  bool Show(uint32_t color, int32_t width = 3, int32_t height = 3) {
    if (!receiver->WantsFrame()) return false;
    channel::Bytes pixels;
    for (int32_t i = 0; i < width * height; ++i) {
      // From the lowest byte up: 0xFFFF8000 becomes 00 80 FF FF, which is blue, green, red, alpha.
      for (int shift = 0; shift < 32; shift += 8) pixels.push_back(uint8_t(color >> shift));
    }
    receiver->OnFrame({width, height, std::move(pixels)});
    return true;
  }
};

struct FakeSound final : SoundInput {
  Receiver* receiver = nullptr;
  std::string failure;

  void Start(Receiver& to) override {
    if (!failure.empty()) throw CaptureError(failure);
    receiver = &to;
  }
  void Stop() override { receiver = nullptr; }
};

struct FakeMainThread final : MainThread {
  Listener* listener = nullptr;
  std::atomic<int> posts = 0;  // Not served yet.
  std::chrono::milliseconds timer{0};

  void SetListener(Listener* to) override { listener = to; }
  void Post() override { ++posts; }
  // Only notes the delay; a test calls OnTimer() itself.
  void StartTimer(std::chrono::milliseconds delay) override { timer = delay; }
  void StopTimer() override { timer = {}; }

  void ServePosts() {
    // Lowers the count after the call, so a post made during OnPosted() is served in the same
    // loop.
    for (; posts > 0; --posts) listener->OnPosted();
  }
};

}  // namespace desktop_capture

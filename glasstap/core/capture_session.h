#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <optional>
#include <thread>

#include "capture_frame_state.h"
#include "clock.h"
#include "sound_input.h"

namespace desktop_capture {

struct CaptureRequest {
  CaptureTarget target;
  bool enable_audio = true;
};

// One capture, from its start to its destruction. It keeps what was seen and heard last for whoever
// asks, and goes silent when its source is lost. Called on the main thread.
class CaptureSession final : FrameGrabber::Receiver, SoundInput::Receiver {
 public:
  // `changed` comes from any thread, after each update.
  CaptureSession(FrameGrabber& frames, SoundInput& sound, const Clock& clock,
                 std::function<void()> changed);
  ~CaptureSession();

  // Once. Throws CaptureError.
  void Start(const CaptureRequest& request);

  // Its settings may change at any time.
  SoundFeed& sound_feed() { return feed_; }

  // Nothing is passed on before that moment, so pictures can be taken as late.
  void HoldUntil(std::chrono::nanoseconds moment);

  // Without the picture when that is still the one after `last_frame_sent` frames. A beat counts
  // until it was taken: between two events there is more than one look at the music.
  CaptureFrameState TakeState(int64_t last_frame_sent);

 private:
  bool WantsFrame() override;
  std::chrono::nanoseconds TimeToNextFrame() override;
  void OnFrame(Frame frame) override;
  void OnSameFrame() override { changed_(); }
  void OnSourceLost() override;
  void OnPacket(const SoundPacket& packet) override;
  void OnSoundLost() override;

  void TickUntilStopped(std::stop_token stop);
  void Tick(std::chrono::nanoseconds now, std::chrono::nanoseconds elapsed);

  bool IsCapturing() const;
  void Update(const std::function<void(CaptureFrameState&)>& change);
  void UpdateSound(const std::function<void(CaptureFrameState&)>& change);

  FrameGrabber& frames_;
  SoundInput& sound_;
  const Clock& clock_;
  const std::function<void()> changed_;
  SoundFeed feed_;
  std::chrono::nanoseconds started_{0};

  mutable std::mutex mutex_;  // Guards these four.
  CaptureFrameState state_;
  bool is_rhythm_taken_ = true;
  std::optional<std::chrono::nanoseconds> last_frame_;
  std::chrono::nanoseconds held_until_{0};

  std::jthread ticks_;
};

}  // namespace desktop_capture

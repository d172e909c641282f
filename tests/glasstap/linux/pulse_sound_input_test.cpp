/*
 * Runs PulseSoundInput against a sound server that the test starts and checks what reaches the
 * receiver. Tones are heard on the left only, and the receiver keeps the highest sample of the
 * latest packet for either side, on which the tests wait. Later tests change the output or point
 * to a server that isn't there.
 */
#include "pulse_sound_input.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <cstdlib>
#include <functional>
#include <mutex>

#include "capture_error.h"
#include "sound_samples.h"
#include "sound_server.h"

namespace desktop_capture {
namespace {

class Receiver final : public SoundInput::Receiver {
 public:
  // Waits for a packet, or for the end of the sound, that is as told.
  bool Hears(float left, float right) {
    return Soon(
        [=, this] { return std::abs(left_ - left) < 0.01 && std::abs(right_ - right) < 0.01; });
  }
  bool HearsTheEnd() {
    return Soon([this] { return is_lost_; });
  }
  int packets() {
    const std::lock_guard lock(mutex_);
    return packets_;
  }

 private:
  template <typename Condition>
  bool Soon(Condition condition) {
    std::unique_lock lock(mutex_);
    // The condition is tried before waiting and again after each packet; only a failing check
    // takes the whole minute.
    return changed_.wait_for(lock, std::chrono::seconds(60), condition);
  }

  void OnPacket(const SoundPacket& packet) override {
    const StereoSamples samples = SamplesOf(packet);
    const std::lock_guard lock(mutex_);
    ++packets_;
    left_ = *std::ranges::max_element(samples.left);
    right_ = *std::ranges::max_element(samples.right);
    changed_.notify_all();
  }
  void OnSoundLost() override {
    const std::lock_guard lock(mutex_);
    is_lost_ = true;
    changed_.notify_all();
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  int packets_ = 0;
  // -1 matches no loudness, so that Hears(0, 0) can't succeed before the first packet.
  float left_ = -1, right_ = -1;
  bool is_lost_ = false;
};

TEST(PulseSoundInput, HearsWhatTheMachinePlays) {
  SoundServer server;
  PulseSoundInput input;
  Receiver receiver;
  input.Start(receiver);
  {
    const PlayedTone tone(440, 0.5f);
    EXPECT_TRUE(receiver.Hears(0.5f, 0));
  }
  // The tone has ended with its block; silence must still arrive as packets.
  EXPECT_TRUE(receiver.Hears(0, 0));

  input.Stop();
  const int packets = receiver.packets();
  Receiver second;
  input.Start(second);
  EXPECT_TRUE(second.Hears(0, 0));
  EXPECT_EQ(receiver.packets(), packets) << "the first has stopped";

  server.Stop();
  EXPECT_TRUE(second.HearsTheEnd());
}

TEST(PulseSoundInput, HearsTheOutputThatAPersonChangesTo) {
  SoundServer server;
  PulseSoundInput input;
  Receiver receiver;
  input.Start(receiver);
  // The loudnesses differ, so a packet from the step before can't pass for this one.
  const struct {
    const char* what;
    std::function<void()> happens;
    float loudness;
  } cases[] = {
      {"headphones are plugged in", [&] { server.PlugInHeadphones(); }, 0.5f},
      {"and pulled out", [&] { server.PullOutHeadphones(); }, 0.4f},
  };
  for (const auto& c : cases) {
    c.happens();
    const PlayedTone tone(440, c.loudness);
    EXPECT_TRUE(receiver.Hears(c.loudness, 0)) << c.what;
  }
}

TEST(PulseSoundInput, SaysWhenThereIsNoSoundServer) {
  setenv("PULSE_SERVER", "unix:/nowhere", true);
  PulseSoundInput input;
  Receiver receiver;
  // EXPECT_THROW goes on after a failure, so the variable is unset again for the tests that
  // follow.
  EXPECT_THROW(input.Start(receiver), CaptureError);
  unsetenv("PULSE_SERVER");
}

}  // namespace
}  // namespace desktop_capture

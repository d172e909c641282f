#pragma once

#include <chrono>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "sound_input.h"

namespace desktop_capture {

// How loud the newest packet was.
struct SoundLevels {
  double peak = 0;  // 0..1
  float left = 0;   // What the rendering of films and games takes as their volume.
  float right = 0;
  std::chrono::nanoseconds captured_at{0};
};

// What music looks like on three segments of a light.
struct Rhythm {
  struct Segment {
    float brightness = 0;
    int32_t transition_code = 0;
    float x = 0;
    float y = 0;
  };
  Segment segments[3];
  bool is_beat = false;
};

// Makes levels and rhythm from what the machine plays. Any thread may call it.
class SoundFeed {
 public:
  SoundFeed();
  ~SoundFeed();

  // Settings outlive `Reset`.
  void SetSensitivity(int level);         // 0..3
  void SetMasterBrightness(float value);  // 0..1
  void SetBaseScale(float value);         // 0..5
  void SetPalette(std::vector<float> xy, std::vector<uint8_t> rgb);

  // Nothing for a packet whose layout makes no sense.
  std::optional<SoundLevels> Process(const SoundPacket& packet, std::chrono::nanoseconds now);

  // Called every 20 ms. Levels when nothing has come for so long that it must be silence.
  std::optional<SoundLevels> FillSilence(std::chrono::nanoseconds now);

  // Called every 20 ms with the time since the last call. Nothing before the first sound.
  std::optional<Rhythm> Tick(std::chrono::nanoseconds elapsed);

  void Reset();

 private:
  struct State;
  const std::unique_ptr<State> state_;
};

}  // namespace desktop_capture

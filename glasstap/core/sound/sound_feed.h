#pragma once

#include <chrono>
#include <cstdint>
#include <mutex>
#include <optional>
#include <vector>

#include "graphics_audio_meter.h"
#include "rhythm_analyser.h"
#include "sound_input.h"
#include "sound_samples.h"

namespace desktop_capture {

// How loud the newest packet was.
struct SoundLevels {
  double peak = 0;  // 0..1
  float left = 0;   // What the rendering of films and games takes as their volume.
  float right = 0;
  std::chrono::nanoseconds captured_at{0};
};

// Makes levels and rhythm from what the machine plays. Any thread may call it.
class SoundFeed {
 public:
  void SetSensitivity(int level);         // 0..3
  void SetMasterBrightness(float value);  // 0..1
  void SetBaseScale(float value);         // 0..5
  // Points as x, y pairs, and three bytes for each or none.
  void SetPalette(std::vector<float> xy, std::vector<uint8_t> rgb);

  // Nothing for a packet whose layout makes no sense.
  std::optional<SoundLevels> Process(const SoundPacket& packet, std::chrono::nanoseconds now);

  // Called every 20 ms. Levels when nothing has come for so long that it must be silence.
  std::optional<SoundLevels> FillSilence(std::chrono::nanoseconds now);

  // Called every 20 ms with the time since the last call. Nothing before the first sound.
  std::optional<Rhythm> Tick(std::chrono::nanoseconds elapsed);

 private:
  SoundLevels Hear(const StereoSamples& samples, int sample_rate, std::chrono::nanoseconds now);
  void MakeAnalyser(int sample_rate);

  std::mutex mutex_;  // Guards all that follows.
  int sensitivity_ = 1;
  float master_brightness_ = 1;
  std::vector<float> palette_xy_;
  std::vector<uint8_t> palette_rgb_;

  GraphicsAudioMeter meter_;
  std::optional<RhythmAnalyser> analyser_;
  int sample_rate_ = 0;         // Of the analyser.
  std::vector<float> pending_;  // Less than the analyser wants at a time.
  bool has_rhythm_ = false;

  std::optional<std::chrono::nanoseconds> last_packet_;
  std::chrono::nanoseconds heard_until_{0};  // Sound or silence.
};

}  // namespace desktop_capture

#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "band_filters.h"
#include "band_slots.h"
#include "base_note.h"
#include "beat_detector.h"
#include "gain_tracker.h"
#include "loudness_history.h"
#include "segment_colors.h"

namespace desktop_capture {

// How the segments of a light show music at this moment.
struct Rhythm {
  struct Segment {
    float brightness = 0;
    int32_t transition_code = 0;  // The higher, the slower the light changes.
    float x = 0;
    float y = 0;
  };
  std::array<Segment, SegmentColors::kSegments> segments;
  bool is_beat = false;

  // Nobody has shown that one: its beat, and the quickest change, count from now on here.
  void MakeUpFor(const Rhythm& missed);
};

// Turns music into light. It hears blocks of sound and tells, whenever it is asked, what to show:
// the first segment follows the bass, the others follow bands that change places with the beat.
class RhythmAnalyser {
 public:
  static constexpr int kBlock = 512;

  // 0 or less means 48000.
  explicit RhythmAnalyser(int sample_rate);

  // 0 (calm) to 3 (wild).
  void SetSensitivity(int level) { sensitivity_ = level; }
  void SetMasterBrightness(float share);
  // Two values a point, and three bytes a point or none. No points leave the colours as they are.
  void SetPalette(std::span<const float> xy_pairs, std::span<const uint8_t> rgb_bytes);

  // Hears a block: `kBlock` samples, or fewer.
  void Process(std::span<const float> samples);
  // What to show after this time. Without any sound so far, and after no time, the same as before.
  const Rhythm& Tick(float seconds);

 private:
  struct Preset;
  // What the last block was like.
  struct Heard {
    const Preset* preset = nullptr;  // Null before the first block.
    float bass = 0;
    BandSlots::Levels bands = {};
    bool beat = false;  // In any block since the last tick.
  };

  static const Preset& PresetOf(int sensitivity);
  float DynamicGain(float loudest, const Preset& preset) const;
  void FollowLevels(float power);
  void Show(int segment);

  int sample_rate_;
  int sensitivity_ = 2;
  float master_brightness_ = 1;

  GainTracker gain_;
  BaseNote base_note_;
  BandFilters filters_;
  LoudnessHistory history_;
  BeatDetector beats_;
  Heard heard_;

  BandSlots slots_;
  SegmentColors colors_;
  std::array<float, SegmentColors::kSegments> levels_ = {};
  Rhythm shown_;
};

}  // namespace desktop_capture

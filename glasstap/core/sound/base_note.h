#pragma once

#include "loudness_history.h"

namespace desktop_capture {

// The MIDI note where the bass ends, from 40 to 90. It sinks while music is full and rises while it
// is thin, so that the bass segment has something to show in both.
class BaseNote {
 public:
  static constexpr float kLowest = 40, kHighest = 90;

  void Hear(const LoudnessHistory& history, float milliseconds);
  // `power` is the time in 1/30 s.
  void Glide(float power);
  float value() const { return note_; }

 private:
  static bool IsFull(float loudness) { return loudness > 0.4f; }

  float note_ = 50;
  float target_ = 50;
  float loudness_ = 0;
  float since_step_ = 0;  // In milliseconds.
};

}  // namespace desktop_capture

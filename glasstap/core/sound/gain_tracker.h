#pragma once

#include <span>

namespace desktop_capture {

// Finds the gain that lifts quiet music to the level of loud music.
class GainTracker {
 public:
  void Hear(std::span<const float> samples, float milliseconds);
  // Lets the gain grow, if the music has been quieter for long. `power` is the time in 1/30 s.
  void Decay(float power);
  float gain() const { return peak_ > kSilence ? 1 / peak_ : 1; }

 private:
  static constexpr float kSilence = 0.003f;
  float DecayRate(float ratio, float milliseconds);

  float peak_ = 0;       // What the music's loudest samples are taken to be.
  float reference_ = 0;  // The peak as it was before it decayed.
  float decay_rate_ = 0;
  float silent_ = 0;  // In milliseconds, as the next.
  float quieter_ = 0;
};

}  // namespace desktop_capture

#include "gain_tracker.h"

#include <algorithm>
#include <cmath>

#include "rate.h"

namespace desktop_capture {

void GainTracker::Hear(std::span<const float> samples, float milliseconds) {
  float loudest = 0;
  for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));

  if (loudest > kSilence) {
    silent_ = milliseconds;
  } else {
    if (silent_ > 999) peak_ = reference_ = loudest = 0;
    silent_ += milliseconds;
  }
  if (loudest > peak_) {
    // Louder music than before has still louder moments to come.
    const bool jump = peak_ == 0 || loudest > 1.5f * peak_;
    reference_ = peak_ = jump ? 1.25f * loudest : loudest;
  }
  decay_rate_ = 0;
  if (peak_ > kSilence) {
    decay_rate_ = DecayRate(loudest / peak_, milliseconds);
  } else {
    quieter_ = 0;
  }
}

// The quieter the music is, compared with its peak, the sooner and the faster the peak sinks.
float GainTracker::DecayRate(float ratio, float milliseconds) {
  float scaled, target, limit;
  if (ratio < 0.1f) {
    scaled = ratio / 0.1f * 25, target = 30, limit = 1000;
  } else if (ratio < 0.25f) {
    scaled = (ratio - 0.1f) / 0.15f * 4, target = 5, limit = 2000;
  } else if (ratio < 0.7f) {
    scaled = (ratio - 0.25f) * 1.7f, target = 1, limit = 6000;
  } else if (ratio < 0.85f) {
    scaled = ratio, target = 0.9f, limit = 10'000;
  } else {
    quieter_ = 0;
    return 0;
  }
  const bool long_enough = quieter_ >= limit;
  quieter_ += milliseconds;
  return long_enough ? (target - scaled) * 0.001f : 0;
}

void GainTracker::Decay(float power) {
  const float share = ShareOfWay(std::max(decay_rate_, 0.f), power);
  peak_ = std::clamp(peak_ - share * reference_, 0.f, 1.f);
}

}  // namespace desktop_capture

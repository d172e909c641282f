#include "base_note.h"

#include <algorithm>

#include "rate.h"

namespace desktop_capture {

void BaseNote::Hear(const LoudnessHistory& history, float milliseconds) {
  since_step_ += milliseconds;
  if (since_step_ < 100) return;
  since_step_ = 0;
  const float loudness = history.Median();
  const bool turned = IsFull(loudness) != IsFull(loudness_);
  const float step = IsFull(loudness) ? -1 : 1;
  target_ = std::clamp((turned ? note_ : target_) + step, kLowest, kHighest);
  loudness_ = loudness;
}

void BaseNote::Glide(float power) {
  const float rate = IsFull(loudness_) ? 0.99f : 0.001f;
  note_ += (target_ - note_) * ShareOfWay(rate, power);
}

}  // namespace desktop_capture

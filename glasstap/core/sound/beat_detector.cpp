#include "beat_detector.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "rate.h"

namespace desktop_capture {

bool BeatDetector::Hear(float loudest, int milliseconds) {
  strong_.Compare(loudest, 0.3f);
  beat_.Compare(loudest, 0.45f);
  window_ += milliseconds;
  if (window_ < 200) return false;
  window_ = 0;
  if (strong_.passed) since_strong_ = 0;
  strong_.passed = false;
  return std::exchange(beat_.passed, false);
}

void BeatDetector::Tick(float seconds, float power) {
  const float rate = beat_.target >= beat_.value ? 1 : 0.02f;
  beat_.value += (beat_.target - beat_.value) * ShareOfWay(rate, power);

  const float keep =
      strong_.target < strong_.value ? 0.99666667f : 0.8f + since_strong_ / 5000 * 0.175f;
  const float kept = std::pow(keep, power);
  strong_.value = strong_.value * kept + strong_.target * (1 - kept);
  since_strong_ = std::min(since_strong_ + seconds * 1000, 5000.f);
}

}  // namespace desktop_capture

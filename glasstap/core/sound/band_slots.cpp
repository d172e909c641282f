#include "band_slots.h"

#include <utility>

#include "random.h"

namespace desktop_capture {

void BandSlots::Beat() {
  if (fading_) return;
  for (uint32_t last = 3; last > 0; --last) {
    std::swap(next_[last], next_[DrawBelow(last + 1, generator_)]);
  }
  fading_ = true;
}

void BandSlots::Fade(float share) {
  if (!fading_) return;
  faded_ = share + (1 - share) * faded_;
  if (faded_ < 0.99f) return;
  faded_ = 0;
  fading_ = false;
  order_ = next_;
}

BandSlots::Levels BandSlots::Mix(const Levels& bands) const {
  Levels mixed;
  for (size_t i = 0; i < mixed.size(); ++i) {
    mixed[i] = (1 - faded_) * bands[order_[i]] + faded_ * bands[next_[i]];
  }
  return mixed;
}

}  // namespace desktop_capture

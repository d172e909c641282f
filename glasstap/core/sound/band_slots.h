#pragma once

#include <array>
#include <random>

namespace desktop_capture {

// Which of the four upper bands plays in which place. A beat shuffles them; the new order fades in.
class BandSlots {
 public:
  using Levels = std::array<float, 4>;

  explicit BandSlots(std::mt19937 generator) : generator_(generator) {}

  // Does nothing while the order of the last beat still fades in.
  void Beat();
  void Fade(float share);
  // What each place shows, from the level of each band.
  Levels Mix(const Levels& bands) const;

 private:
  std::array<int, 4> order_ = {0, 1, 2, 3};
  std::array<int, 4> next_ = order_;
  bool fading_ = false;
  float faded_ = 0;  // 0 to 1.
  std::mt19937 generator_;
};

}  // namespace desktop_capture

#pragma once

#include <array>
#include <cstdint>
#include <random>
#include <span>
#include <vector>

namespace desktop_capture {

struct Lab {
  float L = 0, a = 0, b = 0;
};

struct Xy {
  float x = 0, y = 0;
};

Lab LabOfSrgb(const uint8_t* rgb);
// White where x and y are no colour.
Lab LabOfXy(Xy color);
// The colour of D65 where there is no light.
Xy XyOfLab(const Lab& color);

// The colours of the three segments. They glide through a palette, to others each second.
class SegmentColors {
 public:
  static constexpr int kSegments = 3;

  explicit SegmentColors(std::mt19937 generator) : generator_(generator) {}

  // Two values a point, and three bytes a point or none. No points at all leave the colours as
  // they are.
  void SetPalette(std::span<const float> xy_pairs, std::span<const uint8_t> rgb_bytes);

  // `rate` is the share of the way to the next colours in 1/30 s, `power` the time in 1/30 s.
  void Tick(float seconds, float rate, float power);

  Xy Color(int segment) const { return XyOfLab(current_[segment]); }

 private:
  void PickTargets();
  Lab PickAwayFrom(const Lab& color, int first, int count);

  std::vector<Lab> palette_;  // Repeated up to a fixed length, or empty.
  std::array<Lab, kSegments> current_, targets_;
  float since_pick_ = 0;  // In seconds.
  int phase_ = 0;
  std::mt19937 generator_;
};

}  // namespace desktop_capture

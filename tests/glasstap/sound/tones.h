#pragma once

#include <cmath>
#include <cstdint>
#include <numbers>
#include <vector>

// `count` samples of a pure tone that goes on at sample `first`.
inline std::vector<float> Tone(double hertz, float amplitude, size_t count, int64_t first = 0,
                               int sample_rate = 48000) {
  std::vector<float> tone(count);
  for (size_t i = 0; i < count; ++i) {
    const double turns = hertz * double(first + int64_t(i)) / sample_rate;
    tone[i] = amplitude * float(std::sin(2 * std::numbers::pi * turns));
  }
  return tone;
}

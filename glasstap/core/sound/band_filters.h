#pragma once

#include <array>
#include <span>

#include "biquad.h"

namespace desktop_capture {

// Divides music into five bands, from the bass to the cymbals.
class BandFilters {
 public:
  static constexpr int kBands = 5;

  explicit BandFilters(int sample_rate) : sample_rate_(float(sample_rate)) {}

  // Spreads the bands from this MIDI note upwards, while the music goes on.
  void Tune(float base_note);

  // The loudest moment of each band.
  std::array<float, kBands> Peaks(std::span<const float> samples, float gain);

 private:
  float FrequencyOf(float note) const;

  float sample_rate_;
  std::array<Biquad, kBands> filters_;
};

}  // namespace desktop_capture

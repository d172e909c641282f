#include "band_filters.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace desktop_capture {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kHighestNote = 130;

void SetCoefficients(Biquad& filter, float b0, float b1, float b2, float a1, float a2) {
  filter.b0 = b0, filter.b1 = b1, filter.b2 = b2, filter.a1 = a1, filter.a2 = a2;
}

enum class Pass { kLow, kHigh };

// `turn` is the frequency as a share of the sample rate.
void MakePass(Biquad& filter, Pass pass, float turn) {
  constexpr float kQ = 2;
  const float k = std::tan(kPi * turn);
  const float norm = 1 / (1 + k / kQ + k * k);
  const float b0 = pass == Pass::kLow ? k * k * norm : norm;
  const float b1 = pass == Pass::kLow ? 2 * b0 : -2 * b0;
  SetCoefficients(filter, b0, b1, b0, 2 * (k * k - 1) * norm, (1 - k / kQ + k * k) * norm);
}

void MakeResonator(Biquad& filter, float turn) {
  const float r = std::exp(-2 * kPi * turn / 6);
  SetCoefficients(filter, 1 - r, 0, -(1 - r) * r, -2 * r * std::cos(2 * kPi * turn), r * r);
}

}  // namespace

void BandFilters::Tune(float base_note) {
  const auto turn_of = [&](int band) {
    const float share = float(band) / kBands;
    const float note = base_note + share * (kHighestNote - base_note);
    return FrequencyOf(band == 0 ? note : std::round(note)) / sample_rate_;
  };
  MakePass(filters_[0], Pass::kLow, turn_of(0));
  for (int band = 1; band <= 3; ++band) MakeResonator(filters_[band], turn_of(band));
  MakePass(filters_[4], Pass::kHigh, turn_of(4));
}

// A headset in a call runs at 8 or 16 kHz. There the highest notes do not exist, and filters that
// are made for them swing themselves up to infinity.
float BandFilters::FrequencyOf(float note) const {
  return std::min(440 * std::exp2((note - 69) / 12), 0.45f * sample_rate_);
}

std::array<float, BandFilters::kBands> BandFilters::Peaks(std::span<const float> samples,
                                                          float gain) {
  std::array<float, kBands> peaks = {};
  for (const float sample : samples) {
    for (int band = 0; band < kBands; ++band) {
      peaks[band] = std::max(peaks[band], std::abs(filters_[band].Run(sample * gain)));
    }
  }
  for (Biquad& filter : filters_) filter.DropFaintEcho();
  return peaks;
}

}  // namespace desktop_capture

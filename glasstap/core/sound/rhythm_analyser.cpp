#include "rhythm_analyser.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <utility>
#include <vector>

#include "rate.h"

namespace desktop_capture {
namespace {

// Big changes of brightness are quick, small ones glide.
int32_t TransitionCode(float change) {
  constexpr struct {
    float change;
    int32_t code;
  } kSteps[] = {{0.35f, 0},   {0.25f, 32},  {0.18f, 64}, {0.12f, 96},
                {0.08f, 128}, {0.05f, 160}, {0.02f, 192}};
  for (const auto& step : kSteps) {
    if (change >= step.change) return step.code;
  }
  return 224;
}

}  // namespace

void Rhythm::MakeUpFor(const Rhythm& missed) {
  is_beat |= missed.is_beat;
  for (size_t i = 0; i < segments.size(); ++i) {
    int32_t& code = segments[i].transition_code;
    code = std::min(code, missed.segments[i].transition_code);
  }
}

// Rates are the share of the way that a value goes in 1/30 s.
struct RhythmAnalyser::Preset {
  float level_offset;  // What a silent band shows.
  float dynamics;
  float attack;
  float release;
  float shuffle_rate;
  float color_rate;
  float brightness;
};

const RhythmAnalyser::Preset& RhythmAnalyser::PresetOf(int sensitivity) {
  static constexpr Preset kPresets[] = {
      {0.75f, 0.0f, 0.005f, 0.005f, 0.01f, 0.01f, 1.5f},
      {0.2f, 0.6f, 0.15f, 0.02f, 0.02f, 0.015f, 1.2f},
      {0.1f, 1.0f, 0.8f, 0.065f, 0.075f, 0.02f, 1.0f},
      {0.0f, 1.5f, 1.0f, 0.125f, 0.2f, 0.04f, 1.0f},
  };
  return kPresets[std::clamp(sensitivity, 0, 3)];
}

RhythmAnalyser::RhythmAnalyser(int sample_rate)
    : sample_rate_(sample_rate > 0 ? sample_rate : 48000),
      filters_(sample_rate_),
      history_(sample_rate_, kBlock),
      slots_(std::mt19937(std::random_device()())),
      colors_(std::mt19937(std::random_device()())) {
  filters_.Tune(base_note_.value());
}

void RhythmAnalyser::SetMasterBrightness(float share) {
  master_brightness_ = std::clamp(share, 0.f, 1.f);
}

void RhythmAnalyser::SetPalette(std::span<const float> xy_pairs,
                                std::span<const uint8_t> rgb_bytes) {
  colors_.SetPalette(xy_pairs, rgb_bytes);
}

void RhythmAnalyser::Process(std::span<const float> samples) {
  if (samples.empty()) return;
  std::vector<float> sound(samples.begin(), samples.end());
  std::ranges::replace_if(
      sound, [](float x) { return !std::isfinite(x); }, 0.f);
  const float milliseconds = 1000 * float(sound.size()) / float(sample_rate_);
  const Preset& preset = PresetOf(sensitivity_);

  base_note_.Hear(history_, milliseconds);
  gain_.Hear(sound, milliseconds);
  const auto peaks = filters_.Peaks(sound, gain_.gain());
  const auto [quietest, loudest] = std::ranges::minmax(peaks);
  history_.Add(loudest, quietest);

  const float gain = DynamicGain(loudest, preset);
  const auto level_of = [&](float peak) {
    const float offset = preset.level_offset;
    return std::clamp(peak * (1.25f - offset) + offset, 0.f, 10.f);
  };
  heard_.preset = &preset;
  heard_.bass = level_of(peaks[0]);
  for (size_t i = 0; i < heard_.bands.size(); ++i) heard_.bands[i] = level_of(peaks[i + 1]) * gain;
  if (beats_.Hear(loudest, int(milliseconds))) {
    heard_.beat = true;
    slots_.Beat();
  }
}

// Loud moments stand out from the last seconds, the more so the deeper the bass lies.
float RhythmAnalyser::DynamicGain(float loudest, const Preset& preset) const {
  const float depth = 1 - (base_note_.value() - BaseNote::kLowest) / 50;
  const float dynamics = std::clamp(depth * preset.dynamics / 1.5f, 0.f, 1.f);
  const float low = history_.Quietest();
  const float high = std::max(low + 0.1f, history_.Loudest());
  const float position = std::clamp((loudest - low) / (high - low), 0.f, 1.f);
  const float least = 0.25f - 0.15f * dynamics;
  return position * (3.75f * dynamics + 1.25f - least) + least;
}

const Rhythm& RhythmAnalyser::Tick(float seconds) {
  if (!heard_.preset || !(seconds > 0)) return shown_;
  const float power = 30 * seconds;
  gain_.Decay(power);
  base_note_.Glide(power);
  filters_.Tune(base_note_.value());
  beats_.Tick(seconds, power);
  slots_.Fade(ShareOfWay(heard_.preset->shuffle_rate, power));
  FollowLevels(power);
  colors_.Tick(seconds, heard_.preset->color_rate, power);

  shown_.is_beat = std::exchange(heard_.beat, false);
  for (int i = 0; i < SegmentColors::kSegments; ++i) Show(i);
  return shown_;
}

void RhythmAnalyser::FollowLevels(float power) {
  const BandSlots::Levels mixed = slots_.Mix(heard_.bands);
  const float heard[] = {heard_.bass, mixed[0], mixed[1]};
  for (size_t i = 0; i < levels_.size(); ++i) {
    const float rate = heard[i] >= levels_[i] ? heard_.preset->attack : heard_.preset->release;
    levels_[i] += (heard[i] - levels_[i]) * ShareOfWay(rate, power);
  }
}

void RhythmAnalyser::Show(int segment) {
  Rhythm::Segment& shown = shown_.segments[segment];
  const float gain = heard_.preset->brightness * master_brightness_;
  float brightness = std::clamp(levels_[segment] * gain, 0.f, 1.f);
  if (brightness <= 0.0031308f) brightness = 0;
  const float change = std::abs(brightness - shown.brightness);
  const Xy color = colors_.Color(segment);
  shown = {brightness, shown_.is_beat ? 0 : TransitionCode(change), color.x, color.y};
}

}  // namespace desktop_capture

#include "graphics_audio_meter.h"

#include <algorithm>
#include <cmath>

namespace desktop_capture {
namespace {

constexpr float kTopLevel = 5;
constexpr float kLowestFloor = 0.5f;
constexpr uint64_t kWarmUp = 10'000;

float RunAll(std::array<Biquad, 4>& chain, float x) {
  for (Biquad& section : chain) x = section.Run(x);
  return x;
}

// Rises at once and falls slowly.
float Follow(float level, float target) {
  return level < target ? target : level * 0.9f + target * 0.1f;
}

}  // namespace

void GraphicsAudioMeter::SetBaseScale(float scale) {
  base_scale_ = std::isnan(scale) ? kTopLevel : std::clamp(scale, 0.f, kTopLevel);
}

StereoLevels GraphicsAudioMeter::Feed(std::span<const float> left, std::span<const float> right,
                                      int64_t nanoseconds) {
  if (left.empty() || left.size() != right.size()) return levels_;
  left_.insert(left_.end(), left.begin(), left.end());
  right_.insert(right_.end(), right.begin(), right.end());
  size_t done = 0;
  for (; left_.size() - done >= kBlock; done += kBlock) {
    ProcessBlock(&left_[done], &right_[done], uint64_t(nanoseconds / 1'000'000));
  }
  left_.erase(left_.begin(), left_.begin() + done);
  right_.erase(right_.begin(), right_.begin() + done);
  levels_ = {Follow(levels_.left, targets_.left), Follow(levels_.right, targets_.right)};
  return levels_;
}

void GraphicsAudioMeter::ProcessBlock(const float* left, const float* right,
                                      uint64_t milliseconds) {
  const uint64_t elapsed = TimeSinceLastBlock(milliseconds);
  float left_sum = 0, right_sum = 0, difference = 0;
  for (int i = 0; i < kBlock; ++i) {
    left_sum += std::abs(left[i]);
    right_sum += std::abs(right[i]);
    difference += left[i] - right[i];
  }
  const bool mono = std::abs(difference) <= 0.05f;

  float energy = 0, flux = 0;
  for (int i = 0; i < kBlock; ++i) {
    const float sample = mono ? left[i] : Analysed(left[i], right[i]);
    const float square = sample * sample;
    energy += square;
    flux += square - energies_[i];
    energies_[i] = square;
  }
  for (Biquad& section : low_pass_) section.DropFaintEcho();
  for (Biquad& section : high_pass_) section.DropFaintEcho();

  const float level = LevelOf(energy < 0.001f ? 0 : energy, flux < 0.0001f ? 0 : flux, elapsed);
  if (left_sum > right_sum) {
    targets_ = {level, level * right_sum / left_sum};
  } else {
    targets_ = {right_sum > 0 ? level * left_sum / right_sum : 0, level};
  }
}

// What only the left side plays, and the right side's lowest and highest notes.
float GraphicsAudioMeter::Analysed(float left, float right) {
  return left - right + RunAll(low_pass_, right) + RunAll(high_pass_, right);
}

// After a pause of more than a second everything learned is forgotten.
uint64_t GraphicsAudioMeter::TimeSinceLastBlock(uint64_t now) {
  const uint64_t elapsed = last_block_ != 0 && now >= last_block_ ? now - last_block_ : 0;
  last_block_ = now;
  if (elapsed <= 1000) return elapsed;
  energies_ = {};
  reference_ = floor_ = 0;
  silent_ = warm_up_ = since_rise_ = 0;
  return 0;
}

float GraphicsAudioMeter::LevelOf(float energy, float flux, uint64_t elapsed) {
  silent_ = energy == 0 ? silent_ + elapsed : 0;
  if (silent_ >= 3000) {
    reference_ = floor_ = std::max(kLowestFloor, reference_ * 0.5f);
    silent_ = 0;
  }
  if (warm_up_ < kWarmUp && floor_ > kLowestFloor) {
    warm_up_ = std::min(warm_up_ + elapsed, kWarmUp);
    if (warm_up_ == kWarmUp) floor_ = std::max(kLowestFloor, reference_ * 0.75f);
  }
  reference_ = 0.97f * reference_ + 0.03f * floor_;
  since_rise_ += elapsed;
  if (since_rise_ > 300'000) {
    floor_ = std::max(kLowestFloor, floor_ * 0.75f);
    since_rise_ = 0;
  }

  float level = base_scale_;
  if (warm_up_ == kWarmUp && flux > 0.45f * reference_) {
    level = kTopLevel;
    since_rise_ = 0;
  }
  if (flux > reference_) {
    reference_ = flux;
    since_rise_ = 0;
    floor_ = std::max(kLowestFloor, flux * 0.75f);
  }
  return level;
}

}  // namespace desktop_capture

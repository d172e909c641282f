#include "sound_feed.h"

#include <algorithm>
#include <cmath>

namespace desktop_capture {
namespace {

using std::chrono::nanoseconds;
using namespace std::chrono_literals;

// Windows sends no packets while nothing plays.
constexpr nanoseconds kSilentAfter = 100ms;
// After the machine has slept, its silence need not be heard to the end.
constexpr nanoseconds kLongestSilence = 1s;
constexpr int kUsualSampleRate = 48000;

float LoudestOf(const std::vector<float>& samples) {
  float loudest = 0;
  for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  return loudest;
}

}  // namespace

void SoundFeed::SetSensitivity(int level) {
  const std::lock_guard lock(mutex_);
  sensitivity_ = std::clamp(level, 0, 3);
  if (analyser_) analyser_->SetSensitivity(sensitivity_);
}

void SoundFeed::SetMasterBrightness(float value) {
  const std::lock_guard lock(mutex_);
  master_brightness_ = std::max(value < 1 ? value : 1, 0.f);  // All for NaN.
  if (analyser_) analyser_->SetMasterBrightness(master_brightness_);
}

void SoundFeed::SetBaseScale(float value) {
  const std::lock_guard lock(mutex_);
  meter_.SetBaseScale(value);
}

void SoundFeed::SetPalette(std::vector<float> xy, std::vector<uint8_t> rgb) {
  const std::lock_guard lock(mutex_);
  palette_xy_ = std::move(xy);
  palette_rgb_ = std::move(rgb);
  if (analyser_) analyser_->SetPalette(palette_xy_, palette_rgb_);
}

std::optional<SoundLevels> SoundFeed::Process(const SoundPacket& packet, nanoseconds now) {
  const StereoSamples samples = SamplesOf(packet);
  if (samples.left.empty()) return std::nullopt;
  const std::lock_guard lock(mutex_);
  last_packet_ = now;
  return Hear(samples, packet.format.sample_rate, now);
}

std::optional<SoundLevels> SoundFeed::FillSilence(nanoseconds now) {
  const std::lock_guard lock(mutex_);
  if (!last_packet_) last_packet_ = heard_until_ = now;
  if (now - *last_packet_ < kSilentAfter) return std::nullopt;
  const int sample_rate = analyser_ ? sample_rate_ : kUsualSampleRate;
  const std::chrono::duration<double> missing = std::min(now - heard_until_, kLongestSilence);
  const std::vector<float> silence(size_t(missing.count() * sample_rate));
  return Hear({silence, silence}, sample_rate, now);
}

SoundLevels SoundFeed::Hear(const StereoSamples& samples, int sample_rate, nanoseconds now) {
  const auto& [left, right] = samples;
  const StereoLevels levels = meter_.Feed(left, right, now.count());
  if (!analyser_ || sample_rate_ != sample_rate) MakeAnalyser(sample_rate);
  for (size_t i = 0; i < left.size(); ++i) {
    pending_.push_back((left[i] + right[i]) * 0.5f);
    if (pending_.size() < RhythmAnalyser::kBlock) continue;
    analyser_->Process(pending_);
    pending_.clear();
    has_rhythm_ = true;
  }
  heard_until_ = now;
  return {std::max(LoudestOf(left), LoudestOf(right)), levels.left, levels.right, now};
}

void SoundFeed::MakeAnalyser(int sample_rate) {
  analyser_.emplace(sample_rate);
  sample_rate_ = sample_rate;
  pending_.clear();
  has_rhythm_ = false;
  analyser_->SetSensitivity(sensitivity_);
  analyser_->SetMasterBrightness(master_brightness_);
  analyser_->SetPalette(palette_xy_, palette_rgb_);
}

std::optional<Rhythm> SoundFeed::Tick(nanoseconds elapsed) {
  const std::lock_guard lock(mutex_);
  if (!has_rhythm_) return std::nullopt;
  return analyser_->Tick(std::chrono::duration<float>(elapsed).count());
}

}  // namespace desktop_capture

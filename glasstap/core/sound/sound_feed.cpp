#include "sound_feed.h"

#include <algorithm>
#include <mutex>

namespace desktop_capture {

struct SoundFeed::State {
  std::mutex mutex;
  int sensitivity = 1;
  float master_brightness = 1;
  float base_scale = 1;
  std::vector<float> palette_xy;
  std::vector<uint8_t> palette_rgb;
};

SoundFeed::SoundFeed() : state_(std::make_unique<State>()) {}
SoundFeed::~SoundFeed() = default;

void SoundFeed::SetSensitivity(int level) {
  const std::lock_guard lock(state_->mutex);
  state_->sensitivity = std::clamp(level, 0, 3);
}

void SoundFeed::SetMasterBrightness(float value) {
  const std::lock_guard lock(state_->mutex);
  state_->master_brightness = std::max(value < 1 ? value : 1, 0.f);
}

void SoundFeed::SetBaseScale(float value) {
  const std::lock_guard lock(state_->mutex);
  state_->base_scale = std::max(value < 5 ? value : 5, 0.f);
}

void SoundFeed::SetPalette(std::vector<float> xy, std::vector<uint8_t> rgb) {
  const std::lock_guard lock(state_->mutex);
  state_->palette_xy = std::move(xy);
  state_->palette_rgb = std::move(rgb);
}

std::optional<SoundLevels> SoundFeed::Process(const SoundPacket&, std::chrono::nanoseconds) {
  return std::nullopt;
}

std::optional<SoundLevels> SoundFeed::FillSilence(std::chrono::nanoseconds) { return std::nullopt; }

std::optional<Rhythm> SoundFeed::Tick(std::chrono::nanoseconds) { return std::nullopt; }

void SoundFeed::Reset() {}

}  // namespace desktop_capture

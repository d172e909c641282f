/*
 * Judges how dark a colour is by its largest channel, and answers dark ones with less tint and
 * slower change. RunDarkSmoothing and ApplyDarkDesaturation take their threshold from the same
 * config, so they agree on what is dark; the caller owns the counter and the tables.
 * DarkSceneState stands apart, with fixed limits and its own counters. A dark call moves a counter
 * on, so each region is to be passed once per frame.
 */
#include "video/dark_scene.h"

#include <algorithm>
#include <cmath>

namespace hue_recovered::video {
namespace {

constexpr uint32_t kNearBlackLevel = 3;
constexpr uint32_t kFramesBeforeSmoothing = 25;

// The channel as a level of 0..255.
uint32_t Level(double channel) {
  // The fraction is cut off, so 0.5 gives 127. The upper clamp holds the product at 255 million,
  // which fits a uint32_t.
  return static_cast<uint32_t>(std::clamp(channel, 0.0, 1e6) * 255);
}

uint32_t LargestLevel(double r, double g, double b) { return Level(std::max({r, g, b})); }

uint32_t ThresholdOf(const DarkSmoothingConfig& config) {
  return DarkThreshold(config.gainCap, config.baseLevel, config.floorLevel);
}

DarkTables BuildTables() {
  DarkTables tables;
  for (int level = 0; level < 20; ++level) {
    // Levels 0 to 3 get no rise and so keep no tint; level 10 gets 7/17, about 0.41, and with it a
    // chroma alpha of about 0.018.
    const double rise = std::max(level - 3, 0) / 17.0;
    tables.lightnessAlphas[level] = static_cast<float>(0.005 * (1 + rise));
    tables.chromaAlphas[level] = static_cast<float>(0.01 + 0.02 * rise);
    tables.desaturationScales[level] = static_cast<float>(rise);
  }
  return tables;
}

}  // namespace

const DarkTables& StandardDarkTables() {
  static const DarkTables tables = BuildTables();
  return tables;
}

uint32_t DarkThreshold(float gainCap, uint32_t baseLevel, uint32_t floorLevel) {
  uint32_t threshold = baseLevel;
  if (gainCap < 1) {
    const float base = static_cast<float>(baseLevel);
    // A cap below 1 raises the threshold: 0.5 with a base of 20 gives 10 + 20 = 30. The added 0.5
    // rounds to the nearest level.
    threshold = static_cast<uint32_t>(gainCap * base + base + 0.5f);
  }
  // A base of 2 with a floor of 3 gives 4, so level 3 is still dark without being near black.
  return threshold < floorLevel ? floorLevel + 1 : threshold;
}

// The share of the old colour that stays, 1 - alpha, is raised to the number of steps: 0.5 over
// two steps leaves a quarter, so 0.75 is returned.
float ApplyDarkTimeScale(float alpha, float steps) { return 1 - std::pow(1 - alpha, steps); }

DarkSmoothingResult RunDarkSmoothing(const DarkSmoothingConfig& config, uint32_t* counter, double r,
                                     double g, double b) {
  if (counter == nullptr || config.darkLightnessAlphas == nullptr ||
      config.darkChromaAlphas == nullptr || config.tableSize == 0) {
    return {};
  }
  const uint32_t level = LargestLevel(r, g, b);
  if (level >= ThresholdOf(config)) {
    *counter = 0;
    return {};
  }
  // Held at its end: a film that stays dark for years must not start anew.
  if (*counter != UINT32_MAX) ++*counter;
  // With a limit of 25, the first 24 dark frames in a row are only counted and the 25th is the
  // first to be smoothed.
  if (*counter < config.framesBeforeSmoothing) return {};
  const size_t entry = std::min<size_t>(level, config.tableSize - 1);
  return {true, config.darkLightnessAlphas[entry], config.darkChromaAlphas[entry]};
}

DarkDesaturationBranch ApplyDarkDesaturation(const DarkSmoothingConfig& config, const float* scales,
                                             size_t scaleCount, double r, double g, double b,
                                             float* L, float* a, float* bLab) {
  if (scales == nullptr || scaleCount == 0 || L == nullptr || a == nullptr || bLab == nullptr) {
    return DarkDesaturationBranch::kUnchanged;
  }
  const uint32_t level = LargestLevel(r, g, b);
  if (level >= ThresholdOf(config)) return DarkDesaturationBranch::kUnchanged;
  if (level < config.floorLevel) {
    *L = 0.9f;
    *a = 0;
    *bLab = 0;
    return DarkDesaturationBranch::kNearBlack;
  }
  // Lightness stays as it is here. A level beyond the table uses its last entry.
  const float scale = scales[std::min<size_t>(level, scaleCount - 1)];
  *a *= scale;
  *bLab *= scale;
  return DarkDesaturationBranch::kScaled;
}

DarkSmoothingResult ResolveDarkBlendAlphas(bool active, float lightnessAlpha, float chromaAlpha,
                                           bool timeScaling, float steps) {
  if (!active) return {false, lightnessAlpha, chromaAlpha};
  // Without time scaling the new colour replaces the old one at once, even in the dark.
  if (!timeScaling) return {true, 1, 1};
  return {true, ApplyDarkTimeScale(lightnessAlpha, steps), ApplyDarkTimeScale(chromaAlpha, steps)};
}

DarkSceneCoefficients DarkSceneState::Observe(size_t region, double r, double g, double b) {
  if (region >= darkFrames_.size()) return {};
  uint32_t& frames = darkFrames_[region];
  const uint32_t level = LargestLevel(r, g, b);
  if (level >= kNearBlackLevel) {
    frames = 0;
    return {};
  }
  // The count stops at the limit, so it cannot overflow and the equality below holds for as long
  // as the region stays near black.
  frames = std::min(frames + 1, kFramesBeforeSmoothing);
  const double chromaScale = level == 0 ? 0.9 : 0;
  if (frames == kFramesBeforeSmoothing) return {chromaScale, 0.01, 0.005, true};
  const double alpha = level == 0 ? 0 : 1;
  return {chromaScale, alpha, alpha, false};
}

}  // namespace hue_recovered::video

#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// In dark scenes a region's colour is mostly noise, and lights that follow it flicker. Such regions
// lose their tint, and after a while they only change very slowly.
namespace hue_recovered::video {

// By the largest channel of a colour, 0..19 of 255: how far the lights follow one frame at thirty a
// second, and how much tint is left.
struct DarkTables {
  std::array<float, 20> lightnessAlphas;
  std::array<float, 20> chromaAlphas;
  std::array<float, 20> desaturationScales;
};
const DarkTables& StandardDarkTables();

struct DarkSmoothingConfig {
  float gainCap = 1.0f;
  uint32_t baseLevel = 0;   // Of 255. A colour is dark when all its channels are below.
  uint32_t floorLevel = 0;  // Below this nothing is left but black.
  uint32_t framesBeforeSmoothing = 0;
  const float* darkLightnessAlphas = nullptr;
  const float* darkChromaAlphas = nullptr;
  size_t tableSize = 0;
};

// How much of a new colour replaces the one before it, 0..1.
struct DarkSmoothingResult {
  bool active = false;
  float lightnessAlpha = 0;
  float chromaAlpha = 0;
};

enum class DarkDesaturationBranch : int32_t { kUnchanged = 0, kScaled = 1, kNearBlack = 2 };

// The level below which a colour is dark.
uint32_t DarkThreshold(float gainCap, uint32_t baseLevel, uint32_t floorLevel);

// The factor for `steps` frames that follow each other, from the one for a single frame.
float ApplyDarkTimeScale(float alpha, float steps);

// Counts the dark frames of a region in `counter` and becomes active when there were enough.
DarkSmoothingResult RunDarkSmoothing(const DarkSmoothingConfig& config, uint32_t* counter, double r,
                                     double g, double b);

// Takes the tint out of a dark colour, given both as RGB and as the Lab colour that is changed.
DarkDesaturationBranch ApplyDarkDesaturation(const DarkSmoothingConfig& config, const float* scales,
                                             size_t scaleCount, double r, double g, double b,
                                             float* L, float* a, float* bLab);

DarkSmoothingResult ResolveDarkBlendAlphas(bool active, float lightnessAlpha, float chromaAlpha,
                                           bool timeScaling, float steps);

struct DarkSceneCoefficients {
  double chromaScale = 1.0;
  double chromaAlpha = 1.0;
  double lightnessAlpha = 1.0;
  bool active = false;
};

// The same for whoever blends the colours of the fourteen regions on their own.
class DarkSceneState {
 public:
  DarkSceneCoefficients Observe(size_t region, double r, double g, double b);
  void Reset() { darkFrames_.fill(0); }

 private:
  std::array<uint32_t, 14> darkFrames_{};
};

}  // namespace hue_recovered::video

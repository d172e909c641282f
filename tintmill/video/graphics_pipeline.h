#pragma once

#include <cstddef>
#include <cstdint>

#include "video/dark_scene.h"

// From the sampled colour of a screen region to the colour that its lights show now. In single
// precision throughout.
namespace hue_recovered::video {

// sRGB-encoded, 0..1.
struct GraphicsRgbF {
  float red = 0, green = 0, blue = 0;
};

struct GraphicsInputConditioningConfig {
  float gainCap = 1.0f;
  uint32_t baseLevel = 0;  // As in DarkSmoothingConfig: darker colours are not brightened.
  uint32_t floorLevel = 0;
  bool normalise = false;  // Towards full brightness; also handles dark scenes.
  bool audioGain = false;
  bool stereoWeighting = false;
  float lowestAudioGain = 0;
  float highestAudioGain = 1.0f;
};

// Where the region lies, in fractions of the frame's width.
struct GraphicsInputConditioningMetadata {
  float regionLeft = 0, regionRight = 0;
};

struct GraphicsInputConditioningResult {
  GraphicsRgbF color;
  float audioGain = 0;
  bool audioApplied = false;
};

// How far the colour follows one frame at thirty a second, 0..1.
struct GraphicsInterpolationProfile {
  float chromaAlpha = 0;
  float lightnessAlpha = 0;
};

struct GraphicsInterpolationPipelineConfig {
  GraphicsInputConditioningConfig conditioning;
  GraphicsInterpolationProfile profile;
  DarkSmoothingConfig dark;
  const float* darkDesaturationScales = nullptr;
  size_t darkDesaturationScaleCount = 0;
  bool lineariseInput = false;
  bool timeScaling = false;
  float frameSteps = 1.0f;  // Frames of 1/30 s since the last colour.
};

// CIE Lab.
struct GraphicsLab {
  float L = 0, a = 0, b = 0;
};
using InterpolationState = GraphicsLab;
using GraphicsLabTarget = GraphicsLab;

// What a region keeps from frame to frame. It begins at black.
struct GraphicsInterpolationPipelineState {
  InterpolationState shown;
  uint32_t darkFrames = 0;
};

// XYZ in shares of the reference white.
struct GraphicsColorHelperInput {
  float X = 0, Y = 0, Z = 0;
};
using GraphicsPreCsmRgb = GraphicsRgbF;

struct GraphicsInterpolationPipelineResult {
  GraphicsPreCsmRgb color;
  GraphicsLabTarget target;  // Where the colour is heading, without the tint of dark scenes.
  DarkDesaturationBranch desaturation = DarkDesaturationBranch::kUnchanged;
  bool darkSmoothing = false;
  float audioGain = 0;
  bool audioApplied = false;
};

// `features` are the audio levels, left and then right, and may be missing.
GraphicsInputConditioningResult ConditionGraphicsInput(
    const GraphicsRgbF& color, const GraphicsInputConditioningConfig& config,
    const GraphicsInputConditioningMetadata& metadata, const float* features, size_t featureCount);

GraphicsLabTarget BuildGraphicsLabTarget(float r, float g, float b, bool linearise);
GraphicsColorHelperInput BuildGraphicsColorHelperInput(float L, float a, float b, bool floor);
GraphicsPreCsmRgb TransformGraphicsPreCsm(const GraphicsColorHelperInput& input);

DarkSmoothingResult ResolveGraphicsInterpolationAlphas(const GraphicsInterpolationProfile& profile,
                                                       bool timeScaling, float steps);
InterpolationState BlendInterpolationState(const InterpolationState& previous,
                                           const GraphicsLabTarget& target,
                                           const DarkSmoothingResult& alphas);

// One region, one frame. Without a state nothing is computed.
GraphicsInterpolationPipelineResult RunGraphicsInterpolationPipeline(
    const GraphicsRgbF& color, const GraphicsInputConditioningMetadata& metadata,
    const float* features, size_t featureCount, const GraphicsInterpolationPipelineConfig& config,
    GraphicsInterpolationPipelineState* state);

}  // namespace hue_recovered::video

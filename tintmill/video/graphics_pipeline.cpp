/*
 * Takes one region's colour from sampled RGB to the RGB that is shown. The colour is brightened
 * and given its audio gain, turned into a Lab target, stripped of tint if dark, blended with what
 * was shown before, and turned back. RunGraphicsInterpolationPipeline keeps that order and is the
 * only function here that changes the state: the count of dark frames and the last Lab colour.
 * Each region needs a state of its own, passed in once per frame.
 */
#include "video/graphics_pipeline.h"

#include <algorithm>
#include <cmath>

namespace hue_recovered::video {
namespace {

// Lights never fall fully dark through the blend.
constexpr float kLowestLightness = 0.9f;

float LargestChannel(const GraphicsRgbF& color) {
  return std::max({color.red, color.green, color.blue});
}

GraphicsRgbF Scaled(const GraphicsRgbF& color, float factor) {
  return {color.red * factor, color.green * factor, color.blue * factor};
}

GraphicsRgbF Normalised(const GraphicsRgbF& color, const GraphicsInputConditioningConfig& config) {
  const uint32_t dark = DarkThreshold(config.gainCap, config.baseLevel, config.floorLevel);
  const float largest = LargestChannel(color);
  // Dark colours are not brightened, as that would lift their noise as well. The test against zero
  // also guards the division below.
  if (largest <= 0 || largest < static_cast<float>(dark) / 255) return color;
  // One factor for all channels keeps the hue. With a cap of 4, a largest channel of 0.5 is
  // doubled to 1, while 0.1 only reaches 0.4.
  return Scaled(color, std::min(1 / largest, config.gainCap));
}

// The region on the left hears the left channel, the one on the right the right channel.
float AudioLevel(const GraphicsInputConditioningConfig& config,
                 const GraphicsInputConditioningMetadata& metadata, const float* features,
                 size_t featureCount) {
  // Reads the first feature without a check, so the caller must make sure there is at least one.
  if (!config.stereoWeighting || featureCount < 2) return features[0];
  // The weights are the region's widths on either side of the middle, doubled. A region from 0 to
  // 0.5 hears the left level in full, one from 0.25 to 0.75 hears half of each, and one across the
  // whole width hears the sum of both.
  const float left = std::clamp(0.5f - metadata.regionLeft, 0.0f, 0.5f);
  const float right = std::clamp(metadata.regionRight - 0.5f, 0.0f, 0.5f);
  return 2 * left * features[0] + 2 * right * features[1];
}

GraphicsRgbF Amplified(const GraphicsRgbF& color, float gain) {
  const float largest = LargestChannel(color);
  // The gain stops where the largest channel reaches 1, so a loud sound does not wash out the hue:
  // 0.8 with a gain of 2 is multiplied by 1.25 only.
  const float factor = largest > 0 ? std::min(1 / largest, gain) : gain;
  const GraphicsRgbF louder = Scaled(color, factor);
  return {std::min(louder.red, 1.0f), std::min(louder.green, 1.0f), std::min(louder.blue, 1.0f)};
}

float Decode(float channel) {
  if (channel <= 0) return 0;
  // Written as a negation so that NaN ends here as 1 and does not reach the blend, where it would
  // stay in the state.
  if (!(channel < 1)) return 1;
  // The sRGB curve, which makes the channel linear: 0.5 becomes about 0.21.
  return channel <= 0.04045f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
}

float Encode(float channel) {
  if (channel <= 0) return 0;
  if (channel >= 1) return 1;
  return channel <= 0.0031308f ? 12.92f * channel
                               : 1.055f * std::pow(channel, 0.41666666f) - 0.055f;
}

// The cube root is too steep near zero, so a straight line takes over there. The two meet at about
// 0.2069, which is where the inverse below switches.
float LabCurve(float share) {
  return share > 0.008856451f ? std::pow(share, 0.33333334f) : 7.787038f * share + 0.13793103f;
}

float InverseLabCurve(float value) {
  return value > 0.20689656f ? value * value * value : 0.12841855f * value - 0.017712904f;
}

}  // namespace

GraphicsInputConditioningResult ConditionGraphicsInput(
    const GraphicsRgbF& color, const GraphicsInputConditioningConfig& config,
    const GraphicsInputConditioningMetadata& metadata, const float* features, size_t featureCount) {
  GraphicsInputConditioningResult result;
  // Brightening has to come before the audio gain. A channel of 0.5 goes to 1 and a gain of 0.85
  // then dims it to 0.85; the other way round, the brightening would undo the dimming.
  result.color = config.normalise ? Normalised(color, config) : color;
  if (config.audioGain && features != nullptr && featureCount != 0) {
    const float level = AudioLevel(config, metadata, features, featureCount);
    // Silence gives the lowest gain and not zero, so the lights do not go out between sounds.
    result.audioGain = std::min(std::max(level, config.lowestAudioGain), config.highestAudioGain);
    result.color = Amplified(result.color, result.audioGain);
    result.audioApplied = true;
  }
  return result;
}

GraphicsLabTarget BuildGraphicsLabTarget(float r, float g, float b, bool linearise) {
  if (linearise) {
    r = Decode(r);
    g = Decode(g);
    b = Decode(b);
  }
  // X and Z are divided by those of the D65 white, so white gives nearly 1 on all three curves and
  // comes out as L 100 with a and b close to 0.
  const float x = LabCurve((0.4124f * r + 0.3576f * g + 0.1805f * b) * 100 / 95.047f);
  const float y = LabCurve(0.2126f * r + 0.7152f * g + 0.0722f * b);
  const float z = LabCurve((0.0193f * r + 0.1192f * g + 0.9505f * b) * 100 / 108.883f);
  return {116 * y - 16, 500 * (x - y), 200 * (y - z)};
}

GraphicsColorHelperInput BuildGraphicsColorHelperInput(float L, float a, float b, bool floor) {
  if (floor) L = std::max(L, kLowestLightness);
  // Undoes the Lab formulas: the factors are 1/116, 1/500 and 1/200. Up to L 8 the relation to Y
  // is linear. The results stay relative to white, with 1 for white itself.
  const float fy = 0.00862069f * L + 0.13793103f;
  return {InverseLabCurve(fy + 0.002f * a), L > 8 ? fy * fy * fy : 0.0011070565f * L,
          InverseLabCurve(fy - 0.005f * b)};
}

GraphicsPreCsmRgb TransformGraphicsPreCsm(const GraphicsColorHelperInput& input) {
  const auto& [x, y, z] = input;
  // The white point is already part of these factors: each row adds up to 1, so equal inputs give
  // a grey. Lab colours outside the RGB range give values below 0 or above 1, which Encode cuts
  // off.
  return {Encode(3.080342f * x - 1.5373989f * y - 0.542943f * z),
          Encode(-0.9211784f * x + 1.8759301f * y + 0.045248415f * z),
          Encode(0.052881293f * x - 0.2040112f * y + 1.15113f * z)};
}

DarkSmoothingResult ResolveGraphicsInterpolationAlphas(const GraphicsInterpolationProfile& profile,
                                                       bool timeScaling, float steps) {
  if (!timeScaling) return {false, 1, 1};
  return {false, ApplyDarkTimeScale(profile.lightnessAlpha, steps),
          ApplyDarkTimeScale(profile.chromaAlpha, steps)};
}

InterpolationState BlendInterpolationState(const InterpolationState& previous,
                                           const GraphicsLabTarget& target,
                                           const DarkSmoothingResult& alphas) {
  const auto blend = [](float from, float to, float alpha) {
    return (1 - alpha) * from + alpha * to;
  };
  // Both tint axes share one alpha, so the tint moves in a straight line to its target while
  // lightness may go at another speed. From L 40 to 60, an alpha of 0.5 gives 50.
  return {blend(previous.L, target.L, alphas.lightnessAlpha),
          blend(previous.a, target.a, alphas.chromaAlpha),
          blend(previous.b, target.b, alphas.chromaAlpha)};
}

GraphicsInterpolationPipelineResult RunGraphicsInterpolationPipeline(
    const GraphicsRgbF& color, const GraphicsInputConditioningMetadata& metadata,
    const float* features, size_t featureCount, const GraphicsInterpolationPipelineConfig& config,
    GraphicsInterpolationPipelineState* state) {
  GraphicsInterpolationPipelineResult result;
  if (state == nullptr) return result;

  const auto conditioned =
      ConditionGraphicsInput(color, config.conditioning, metadata, features, featureCount);
  // Darkness is judged after the gains. At a threshold of 20, a channel of 15/255 with an audio
  // gain of 2 no longer counts as dark.
  const auto& [r, g, b] = conditioned.color;
  result.audioGain = conditioned.audioGain;
  result.audioApplied = conditioned.audioApplied;
  result.target = BuildGraphicsLabTarget(r, g, b, config.lineariseInput);

  DarkSmoothingResult dark;
  if (config.conditioning.normalise) {
    // Changes the target in place, so it must run before the blend. Without normalising, both dark
    // steps are skipped and the count of dark frames stays as it was.
    result.desaturation = ApplyDarkDesaturation(
        config.dark, config.darkDesaturationScales, config.darkDesaturationScaleCount, r, g, b,
        &result.target.L, &result.target.a, &result.target.b);
    dark = RunDarkSmoothing(config.dark, &state->darkFrames, r, g, b);
    result.darkSmoothing = dark.active;
  }

  // Until enough dark frames have passed, a dark region still follows at the normal speed of the
  // profile; only its target has lost tint.
  const auto alphas = dark.active
                          ? ResolveDarkBlendAlphas(true, dark.lightnessAlpha, dark.chromaAlpha,
                                                   config.timeScaling, config.frameSteps)
                          : ResolveGraphicsInterpolationAlphas(config.profile, config.timeScaling,
                                                               config.frameSteps);
  state->shown = BlendInterpolationState(state->shown, result.target, alphas);
  // The floor goes into the state itself, so the next blend starts from it too. That is why the
  // conversion below is told not to apply one.
  if (config.conditioning.normalise) state->shown.L = std::max(state->shown.L, kLowestLightness);

  const auto& [L, a, bLab] = state->shown;
  result.color = TransformGraphicsPreCsm(BuildGraphicsColorHelperInput(L, a, bLab, false));
  return result;
}

}  // namespace hue_recovered::video

/*
 * Turns a BGRA frame into one colour per screen region, and those into one colour per fixture.
 * Analyse finds the picture between the black bars and samples the regions inside it; Render
 * starts from its result, passes each region through the interpolation pipeline with that region's
 * own state, and mixes the outcome. Each of the two stages has its own lock. The pipeline settings
 * are made anew for each render because they carry the time since the last one.
 */
#include "video/frame_renderer.h"

#include <cmath>
#include <utility>

#include "video/spatial_mixer.h"

namespace hue_recovered::video {
namespace {

GraphicsInterpolationPipelineConfig PipelineConfig(ScreenContent content, float frameSteps) {
  const bool isGame = content == ScreenContent::kGame;
  const DarkTables& tables = StandardDarkTables();
  // Per frame of 1/30 s: a video colour goes half the way to its target, and three quarters in two
  // frames. A game colour arrives at once whenever time has passed, as 1 - 0^steps is 1.
  const float alpha = isGame ? 1.0f : 0.5f;

  GraphicsInterpolationPipelineConfig config;
  // The cap and the two levels must match those in `dark` below, so that brightening and dark
  // handling draw the line at the same level. The lowest audio gain lets quiet sound dim a game to
  // 85 percent but never a video.
  config.conditioning = {.gainCap = 4.0f,
                         .baseLevel = 20,
                         .floorLevel = 3,
                         .normalise = true,
                         .audioGain = true,
                         .stereoWeighting = true,
                         .lowestAudioGain = isGame ? 0.85f : 1.0f,
                         .highestAudioGain = 5.0f};
  config.profile = {.chromaAlpha = alpha, .lightnessAlpha = alpha};
  config.dark = {.gainCap = 4.0f,
                 .baseLevel = 20,
                 .floorLevel = 3,
                 .framesBeforeSmoothing = 25,
                 .darkLightnessAlphas = tables.lightnessAlphas.data(),
                 .darkChromaAlphas = tables.chromaAlphas.data(),
                 .tableSize = tables.lightnessAlphas.size()};
  config.darkDesaturationScales = tables.desaturationScales.data();
  config.darkDesaturationScaleCount = tables.desaturationScales.size();
  config.lineariseInput = true;
  config.timeScaling = true;
  config.frameSteps = frameSteps;
  return config;
}

// Levels that fail a test count as absent, not as silence: no features are passed on, so no gain
// is applied at all.
bool AreUsable(const GraphicsAudioLevels* levels) {
  return levels != nullptr && levels->version == 1 && levels->valid != 0 &&
         std::isfinite(levels->left_level) && std::isfinite(levels->right_level);
}

}  // namespace

FrameRenderer::FrameRenderer(ScreenContent content, Clock clock)
    : content_(content), clock_(std::move(clock)) {}

std::array<RoiColor, kRegionCount> FrameRenderer::Analyse(const BgraFrame& frame) {
  const auto width = static_cast<uint32_t>(frame.width);
  const auto height = static_cast<uint32_t>(frame.height);
  const auto stride = static_cast<uint64_t>(frame.stride);
  const auto analyse =
      content_ == ScreenContent::kGame ? AnalyzeOfficialGame32Bgra : AnalyzeOfficialVideo32Bgra;
  const std::lock_guard lock(analysisMutex_);
  // Must come before the sampling: it throws when the rows are too short for the width, before any
  // pixel is read.
  const NormalizedRoi picture = blackBars_.Observe(frame.pixels, width, height, stride);
  const FrameRegions regions = analyse(frame.pixels, width, height, stride, picture);

  std::array<RoiColor, kRegionCount> colors{};
  for (size_t i = 0; i < colors.size(); ++i) {
    const TukeyTrimeanRgb& color = regions[i].color;
    colors[i] = {color.red, color.green, color.blue, color.sampleCount};
  }
  return colors;
}

void FrameRenderer::Render(const BgraFrame& frame, std::span<const RenderFixture> fixtures,
                           const GraphicsAudioLevels* levels, RenderFixtureColor* out) {
  // Done before the render lock is taken, and its own lock is released on return. If it throws,
  // the clock, the fades and the output are untouched.
  const auto colors = Analyse(frame);
  // Must be the table for the same content that Analyse sampled, since colour and position are
  // paired by index.
  const RegionTable& table =
      content_ == ScreenContent::kGame ? OfficialGameRois() : OfficialVideoRois();

  const std::lock_guard lock(renderMutex_);
  // Called once per render and under the lock, because it moves the time of the last render
  // forward.
  const auto config = PipelineConfig(content_, FrameStepsSinceLastRender());
  const bool heard = AreUsable(levels);
  const float features[2] = {heard ? levels->left_level : 0, heard ? levels->right_level : 0};

  std::array<ZoneColor, kRegionCount> zones{};
  for (size_t i = 0; i < zones.size(); ++i) {
    const GraphicsRgbF sampled{static_cast<float>(colors[i].red),
                               static_cast<float>(colors[i].green),
                               static_cast<float>(colors[i].blue)};
    const auto shown =
        RunGraphicsInterpolationPipeline(sampled, {table[i].left, table[i].right}, features,
                                         heard ? 2 : 0, config, &regions_[i])
            .color;
    zones[i] = {static_cast<int32_t>(i), shown.red, shown.green, shown.blue};
  }
  RenderZones(fixtures, zones, 1.0, out);
}

// In frames of 1/30 s. The first frame counts as half a one.
float FrameRenderer::FrameStepsSinceLastRender() {
  const auto now = clock_();
  const auto before = std::exchange(lastRender_, now);
  if (!std::exchange(hasRendered_, true)) return 0.5f;
  // A gap of 50 ms gives 1.5 frames, so the speed of a fade does not depend on how often frames
  // come.
  return static_cast<float>(std::chrono::duration<double>(now - before).count() * 30);
}

}  // namespace hue_recovered::video

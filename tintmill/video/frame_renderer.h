#pragma once

#include <array>
#include <chrono>
#include <functional>
#include <mutex>
#include <span>

#include "tintmill.h"
#include "video/black_bar_detector.h"
#include "video/graphics_pipeline.h"
#include "video/region_sampling.h"

namespace hue_recovered::video {

enum class ScreenContent { kVideo, kGame };

// Follows one stream of frames and colours the lights around the screen. Films fade over a few
// frames, games are followed at once. May be called from several threads.
class FrameRenderer {
 public:
  using Clock = std::function<std::chrono::steady_clock::time_point()>;

  explicit FrameRenderer(ScreenContent content, Clock clock = std::chrono::steady_clock::now);

  // The colours of the frame's regions. Throws when the frame cannot be read.
  std::array<RoiColor, kRegionCount> Analyse(const BgraFrame& frame);

  // One colour for each fixture. `levels` may be null. Throws like Analyse, and then writes
  // nothing.
  void Render(const BgraFrame& frame, std::span<const RenderFixture> fixtures,
              const GraphicsAudioLevels* levels, RenderFixtureColor* out);

 private:
  float FrameStepsSinceLastRender();

  const ScreenContent content_;
  const Clock clock_;

  std::mutex analysisMutex_;
  BlackBarDetector blackBars_;

  // Never held together with the other one: the next frame may be analysed meanwhile.
  std::mutex renderMutex_;
  std::array<GraphicsInterpolationPipelineState, kRegionCount> regions_;
  std::chrono::steady_clock::time_point lastRender_;
  bool hasRendered_ = false;
};

}  // namespace hue_recovered::video

/*
 * Checks the arguments of the exported functions and hands the work to one of two renderers or
 * straight to the sampling and mixing code. Video and game calls share their bodies and differ
 * only in the renderer function they pass along. Analysing and rendering the same kind of content
 * use the same renderer, so both kinds of call feed one history of black bars. Nothing is read
 * from a frame before its pointer and sizes have been checked.
 */
#include "color/guarded.h"
#include "tintmill.h"
#include "video/frame_renderer.h"
#include "video/spatial_mixer.h"

using hue_recovered::Guarded;
using namespace hue_recovered::video;

namespace {

// Callers get 0 for success and 1 for arguments that were refused before the work began; 2 is the
// code given to Guarded for work that fails.
constexpr int32_t kInvalidArgument = 1;
constexpr int32_t kFailed = 2;

// What the lights show depends on the frames before, so both live as long as the process.
FrameRenderer& VideoRenderer() {
  // Built on the first call, which the language makes safe between threads. Video and game each
  // have their own object, so neither disturbs the other's fades or bars.
  static FrameRenderer renderer(ScreenContent::kVideo);
  return renderer;
}
FrameRenderer& GameRenderer() {
  static FrameRenderer renderer(ScreenContent::kGame);
  return renderer;
}

// The sizes are signed here but become unsigned in FrameRenderer, where a width of -1 would turn
// into 4294967295. Whether the stride is long enough for the width is checked later, by the black
// bar detector, which throws.
bool HasPixels(const BgraFrame* frame) {
  return frame != nullptr && frame->pixels != nullptr && frame->width > 0 && frame->height > 0 &&
         frame->stride > 0;
}

int32_t AnalyseBgraFrame(FrameRenderer& (*renderer)(), const BgraFrame* frame, RoiColor* out,
                         int32_t capacity) {
  // The capacity counts RoiColor entries, not bytes. More than kRegionCount is fine, and the
  // surplus entries are left alone.
  if (!HasPixels(frame) || out == nullptr || capacity < static_cast<int32_t>(kRegionCount)) {
    return kInvalidArgument;
  }
  return Guarded(kFailed, [&] {
    // The renderer is fetched inside Guarded, so its construction on the first call is covered
    // too. The colours are complete before the copy starts; when Analyse throws, the caller's
    // array is unchanged.
    const auto colors = renderer().Analyse(*frame);
    std::copy(colors.begin(), colors.end(), out);
    return 0;
  });
}

int32_t RenderBgraFrame(FrameRenderer& (*renderer)(), const BgraFrame* frame,
                        const RenderFixture* fixtures, int32_t fixtureCount,
                        const GraphicsAudioLevels* levels, RenderFixtureColor* out) {
  // Missing audio levels are no error, so they are not checked here; the renderer then leaves the
  // audio gain out.
  if (!HasPixels(frame) || fixtures == nullptr || fixtureCount <= 0 || out == nullptr) {
    return kInvalidArgument;
  }
  return Guarded(kFailed, [&] {
    renderer().Render(*frame, {fixtures, static_cast<size_t>(fixtureCount)}, levels, out);
    return 0;
  });
}

}  // namespace

int32_t hue_recovered_analyse_video_bgra(const BgraFrame* frame, RoiColor* out, int32_t capacity) {
  return AnalyseBgraFrame(VideoRenderer, frame, out, capacity);
}

int32_t hue_recovered_analyse_game_bgra(const BgraFrame* frame, RoiColor* out, int32_t capacity) {
  return AnalyseBgraFrame(GameRenderer, frame, out, capacity);
}

int32_t hue_recovered_analyse_video_samples_bgra(const uint8_t* samples, const int32_t* counts,
                                                 int32_t region_count, RoiColor* out,
                                                 int32_t capacity) {
  constexpr int32_t kRegions = kRegionCount;
  // The number of regions must match exactly because it says how many counts can be read, while
  // the capacity may be larger.
  if (samples == nullptr || counts == nullptr || out == nullptr || region_count != kRegions ||
      capacity < kRegions) {
    return kInvalidArgument;
  }
  for (int32_t i = 0; i < kRegions; ++i) {
    // Checked before the cast, since a negative count would become a huge size. The entries for
    // earlier regions have been written by then.
    if (counts[i] < 0) return kInvalidArgument;
    const auto count = static_cast<size_t>(counts[i]);
    const TukeyTrimeanRgb color = ComputeTukeyTrimean32Bgra(samples, count);
    out[i] = {color.red, color.green, color.blue, color.sampleCount};
    // The regions' samples lie back to back at four bytes a pixel. With counts of 3, 0 and 2, the
    // second and third regions both begin at byte 12.
    samples += 4 * count;
  }
  return 0;
}

int32_t hue_recovered_render_video_bgra(const BgraFrame* frame, const RenderFixture* fixtures,
                                        int32_t fixture_count, RenderFixtureColor* out) {
  return RenderBgraFrame(VideoRenderer, frame, fixtures, fixture_count, nullptr, out);
}

int32_t hue_recovered_render_game_bgra(const BgraFrame* frame, const RenderFixture* fixtures,
                                       int32_t fixture_count, RenderFixtureColor* out) {
  return RenderBgraFrame(GameRenderer, frame, fixtures, fixture_count, nullptr, out);
}

int32_t hue_recovered_render_video_bgra_with_audio(const BgraFrame* frame,
                                                   const RenderFixture* fixtures,
                                                   int32_t fixture_count,
                                                   const GraphicsAudioLevels* levels,
                                                   RenderFixtureColor* out) {
  return RenderBgraFrame(VideoRenderer, frame, fixtures, fixture_count, levels, out);
}

int32_t hue_recovered_render_game_bgra_with_audio(const BgraFrame* frame,
                                                  const RenderFixture* fixtures,
                                                  int32_t fixture_count,
                                                  const GraphicsAudioLevels* levels,
                                                  RenderFixtureColor* out) {
  return RenderBgraFrame(GameRenderer, frame, fixtures, fixture_count, levels, out);
}

int32_t hue_recovered_spatial_render(const RenderFixture* fixtures, int32_t fixture_count,
                                     const ZoneColor* zones, int32_t zone_count,
                                     double brightness_scale, RenderFixtureColor* out) {
  if (fixtures == nullptr || fixture_count < 1 || out == nullptr) return kInvalidArgument;
  return Guarded(kFailed, [&] {
    // No zones is a valid request: a null pointer or a count of zero or less becomes an empty
    // span, and RenderZones still runs for the fixtures.
    const size_t zoneCount = zones != nullptr && zone_count > 0 ? zone_count : 0;
    RenderZones({fixtures, static_cast<size_t>(fixture_count)}, {zones, zoneCount},
                brightness_scale, out);
    return 0;
  });
}

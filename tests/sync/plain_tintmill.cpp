#include "tintmill.h"

// A colour library that fades nothing: every light is white and as bright as the blue of the
// picture's first pixel. A film is as much brighter as its left side is loud.
extern "C" {

int32_t hue_recovered_render_video_bgra(const BgraFrame* frame, const RenderFixture*,
                                        int32_t fixture_count, RenderFixtureColor* out) {
  for (int32_t i = 0; i < fixture_count; ++i) {
    out[i] = {{}, 1, 1, 1, 0.3127, 0.329, frame->pixels[0] / 255.0};
  }
  return 0;
}

int32_t hue_recovered_render_video_bgra_with_audio(const BgraFrame* frame,
                                                   const RenderFixture* fixtures,
                                                   int32_t fixture_count,
                                                   const GraphicsAudioLevels* audio,
                                                   RenderFixtureColor* out) {
  hue_recovered_render_video_bgra(frame, fixtures, fixture_count, out);
  for (int32_t i = 0; audio && i < fixture_count; ++i) out[i].brightness += audio->left_level;
  return 0;
}

int32_t hue_recovered_render_game_bgra(const BgraFrame* frame, const RenderFixture* fixtures,
                                       int32_t fixture_count, RenderFixtureColor* out) {
  return hue_recovered_render_video_bgra(frame, fixtures, fixture_count, out);
}

int32_t hue_recovered_spatial_render(const RenderFixture*, int32_t, const ZoneColor*, int32_t,
                                     double, RenderFixtureColor*) {
  return 2;
}

}  // extern "C"

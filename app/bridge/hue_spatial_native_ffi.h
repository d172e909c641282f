#pragma once

#include <optional>

#include "color_library.h"

// The colours of a film or a game for the lights around the screen. Without the colour library, and
// for a frame that it refuses, there are none.
class HueSpatialNativeFfi {
 public:
  explicit HueSpatialNativeFfi(ColorLibrary& library) : library_(library) {}

  // One colour for each light, in their order. With `levels` the lights also follow the sound.
  std::vector<RenderFixtureColor> renderVideo(const BgraFrame& frame,
                                              const std::vector<RenderFixture>& lights,
                                              const GraphicsAudioLevels* levels);
  std::vector<RenderFixtureColor> renderGame(const BgraFrame& frame,
                                             const std::vector<RenderFixture>& lights,
                                             const GraphicsAudioLevels* levels);

 private:
  using Render = LibraryFunction<decltype(hue_recovered_render_video_bgra)>;
  using RenderWithAudio = LibraryFunction<decltype(hue_recovered_render_video_bgra_with_audio)>;

  bool isAvailable();
  std::vector<RenderFixtureColor> render(Render& plain, RenderWithAudio& withAudio,
                                         const BgraFrame& frame,
                                         const std::vector<RenderFixture>& lights,
                                         const GraphicsAudioLevels* levels);

  ColorLibrary& library_;
  std::optional<bool> isAvailable_;
  Render video_{library_, {"hue_recovered_render_video_bgra"}};
  Render game_{library_, {"hue_recovered_render_game_bgra"}};
  RenderWithAudio videoWithAudio_{library_, {"hue_recovered_render_video_bgra_with_audio"}};
  RenderWithAudio gameWithAudio_{library_, {"hue_recovered_render_game_bgra_with_audio"}};
};

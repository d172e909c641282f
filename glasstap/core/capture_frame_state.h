#pragma once

#include <cstdint>
#include <optional>

#include "frame_geometry.h"
#include "frame_grabber.h"
#include "sound_feed.h"

namespace desktop_capture {

// What a capture has seen and heard last. Every event is made from a copy.
struct CaptureFrameState {
  bool is_capturing = false;
  double fps = 0;

  SoundLevels levels;
  // Colour and haste of the lights before the first sound.
  Rhythm rhythm{.segments = {{{0, 64, 0.4f, 0.4f}, {0, 64, 0.4f, 0.4f}, {0, 64, 0.4f, 0.4f}}}};
  bool has_rhythm = false;
  int64_t rhythm_count = 0;

  int64_t processed_frames = 0;
  ColorField colors = kBlackField;
  std::optional<Frame> frame;                      // Only when there is one to tell.
  std::chrono::milliseconds frame_captured_at{0};  // Since 1970-01-01 UTC.
};

}  // namespace desktop_capture

#pragma once

#include "capture_frame_state.h"
#include "value.h"

namespace desktop_capture {

// What the application gets of a state. The keys of the picture are there only when the state has
// one.
channel::Map EventOf(const CaptureFrameState& state);

// The last event of a capture: as if nothing had ever been seen, but for the number of frames.
channel::Map StoppedEvent(int64_t processed_frames);

}  // namespace desktop_capture

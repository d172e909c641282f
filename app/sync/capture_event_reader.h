#pragma once

#include "capture_sync_state.h"
#include "value.h"

// Reads the events of the capture plug-in. They come from outside the application: what is missing
// or makes no sense takes its default.
class CaptureEventReader {
 public:
  // An event without a picture keeps the one before while that is still the newest.
  CaptureSyncState read(const channel::Value& event);

 private:
  std::optional<CapturedVideoFrame> frameOf(const channel::Value& event,
                                            const CaptureSyncState& state);

  std::optional<CapturedVideoFrame> lastFrame_;
  std::optional<qint64> lastProcessedFrames_;
};

#pragma once

#include <cstdint>
#include <deque>

namespace hue_recovered::video {

// A part of a frame, in fractions of its width and height. The default is the whole frame.
struct NormalizedRoi {
  float left = 0, top = 0, right = 1, bottom = 1;
};

// Finds the picture between the black bars of films and games, and holds it steady: a single dark
// shot does not move it.
class BlackBarDetector {
 public:
  // Takes a BGRA frame in and returns where the picture has been lately. Throws
  // std::invalid_argument when there is no frame or its rows are too short.
  NormalizedRoi Observe(const uint8_t* pixels, uint32_t width, uint32_t height, uint64_t stride);
  void Reset();

 private:
  uint32_t width_ = 0;
  uint32_t height_ = 0;
  std::deque<NormalizedRoi> history_;  // Oldest first.
};

}  // namespace hue_recovered::video

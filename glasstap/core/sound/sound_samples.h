#pragma once

#include <vector>

#include "sound_input.h"

namespace desktop_capture {

// A packet as numbers from -1 to 1, of the first two channels. A single channel is on both sides.
struct StereoSamples {
  std::vector<float> left, right;
};

// Empty for a packet whose layout makes no sense.
StereoSamples SamplesOf(const SoundPacket& packet);

}  // namespace desktop_capture

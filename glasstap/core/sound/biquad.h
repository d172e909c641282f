#pragma once

#include <cmath>

namespace desktop_capture {

// A filter of second order, with the two values that it remembers from sample to sample.
struct Biquad {
  float b0 = 0, b1 = 0, b2 = 0, a1 = 0, a2 = 0;
  float z1 = 0, z2 = 0;

  float Run(float x) {
    const float y = b0 * x + z1;
    z1 = b1 * x - a1 * y + z2;
    z2 = b2 * x - a2 * y;
    return y;
  }

  // Ends an echo that nobody hears any more. In silence it would fade into numbers so small that
  // the processor takes a hundred times as long for them. Call it now and then.
  void DropFaintEcho() {
    if (std::abs(z1) < 1e-20f && std::abs(z2) < 1e-20f) z1 = z2 = 0;
  }
};

}  // namespace desktop_capture

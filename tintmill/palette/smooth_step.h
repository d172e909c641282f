#pragma once

#include "color/rgb.h"

namespace hue_palette {

// Rises from 0 to 1 as `share` does, softly at both ends; what lies outside stays at 0 or 1.
inline double SmoothStep(double share) {
  const double t = hue_recovered::Clamp01(share);
  return t * t * (3 - 2 * t);
}

}  // namespace hue_palette

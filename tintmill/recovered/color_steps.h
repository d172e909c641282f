#pragma once

#include <algorithm>
#include <cmath>

#include "color/values.h"
#include "palette/greedy_picker.h"

namespace hue_recovered {

using hue_palette::HueDistance;

// How sharp the step from one colour to another looks, 0..1.
inline double HsvStepDifference(const Hsv& a, const Hsv& b) {
  const double hue = std::min(3 * HueDistance(a.h, b.h), 1.0);
  return (hue + std::abs(a.s - b.s) + std::abs(a.v - b.v)) / 3;
}

}  // namespace hue_recovered

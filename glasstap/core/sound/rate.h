#pragma once

#include <cmath>

namespace desktop_capture {

// The share of the way that a value goes in this time, if it goes the share `rate` in 1/30 s.
// `power` is the time in 1/30 s.
inline float ShareOfWay(float rate, float power) { return 1 - std::pow(1 - rate, power); }

}  // namespace desktop_capture

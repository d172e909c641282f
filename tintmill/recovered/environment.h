#pragma once

#include <algorithm>
#include <cstdlib>

#include "palette/environment_number.h"

// How the variables that begin with HUE_RECOVERED_ are read: each once for every call of the
// library.
namespace hue_recovered {

// Set, not empty and not beginning with 0.
inline bool IsSwitchedOn(const char* variable) {
  const char* value = std::getenv(variable);
  return value != nullptr && *value != '\0' && *value != '0';
}

// The same for what is on unless somebody switches it off.
inline bool IsOnUnlessZero(const char* variable) {
  const char* value = std::getenv(variable);
  return value == nullptr || *value != '0';
}

// `fallback` when the variable holds no number.
inline double NumberOr(const char* variable, double fallback) {
  return hue_palette::ReadNumber(variable).value_or(fallback);
}

inline double PositiveNumberOr(const char* variable, double fallback) {
  return std::max(0.0, NumberOr(variable, fallback));
}

}  // namespace hue_recovered

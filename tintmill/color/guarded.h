#pragma once

#include <cstdint>

namespace hue_recovered {

// Runs the body of an export. Nothing is thrown across the C border: whatever the body throws,
// which is mostly a lack of memory or threads, becomes the status `failed`.
template <typename Body>
int32_t Guarded(int32_t failed, Body body) noexcept {
  try {
    return body();
  } catch (...) {
    return failed;
  }
}

}  // namespace hue_recovered

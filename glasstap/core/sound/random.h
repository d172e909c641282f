#pragma once

#include <cstdint>
#include <random>

namespace desktop_capture {

// Evenly from 0 to below `count`, on every system the same for the same generator.
inline uint32_t DrawBelow(uint32_t count, std::mt19937& generator) {
  const uint32_t uneven = (0u - count) % count;
  uint64_t product;
  do {
    product = uint64_t(generator()) * count;
  } while (uint32_t(product) < uneven);
  return uint32_t(product >> 32);
}

}  // namespace desktop_capture

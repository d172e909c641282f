#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace desktop_capture {

// A picture no larger than 640 x 360 with the proportions of its source. Output pixel x shows
// source pixel x * denominator / numerator, in whole numbers; rows likewise.
struct FittedSize {
  uint32_t width = 0;
  uint32_t height = 0;
  uint32_t numerator = 1;
  uint32_t denominator = 1;

  bool IsScaled() const { return numerator != denominator; }
};

FittedSize FitFrame(uint32_t source_width, uint32_t source_height);

// Scales rows of 4 bytes a pixel that lie `source_stride` bytes apart. `output` holds
// width * height pixels.
void ScaleFrame(const uint8_t* source, size_t source_stride, const FittedSize& size,
                uint8_t* output);

// The mean colour of each cell of a grid of 3 x 3, row by row, as 0xFFRRGGBB.
using ColorField = std::array<uint32_t, 9>;
inline constexpr ColorField kBlackField = {0xFF000000, 0xFF000000, 0xFF000000,
                                           0xFF000000, 0xFF000000, 0xFF000000,
                                           0xFF000000, 0xFF000000, 0xFF000000};
ColorField ColorFieldOf(std::span<const uint8_t> pixels, int32_t width, int32_t height);

}  // namespace desktop_capture

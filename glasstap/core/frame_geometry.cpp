/*
 * Fits a picture into 640 x 360 and boils it down to nine mean colours. FitFrame picks one
 * fraction for both sides, and ScaleFrame uses its inverse to find the source pixel for each
 * output pixel, without blending. ColorFieldOf samples a picture whose rows lie without gaps, as
 * ScaleFrame writes them.
 */
#include "frame_geometry.h"

#include <algorithm>
#include <cstring>

namespace desktop_capture {
namespace {

constexpr uint32_t kWidest = 640;
constexpr uint32_t kHighest = 360;
constexpr size_t kPixel = 4;

// Some 12 x 12 pixels stand for the whole cell.
uint32_t MeanColor(const uint8_t* pixels, int32_t width, int32_t x0, int32_t x1, int32_t y0,
                   int32_t y1) {
  // A cell 213 pixels wide gets a step of 17 and 13 samples; one narrower than 24 is read pixel by
  // pixel.
  const int32_t column_step = std::max((x1 - x0) / 12, 1);
  const int32_t row_step = std::max((y1 - y0) / 12, 1);
  uint32_t red = 0, green = 0, blue = 0, count = 0;
  for (int32_t y = y0; y < y1; y += row_step) {
    for (int32_t x = x0; x < x1; x += column_step) {
      const uint8_t* const pixel = pixels + (size_t(y) * width + x) * kPixel;
      blue += pixel[0], green += pixel[1], red += pixel[2], ++count;
    }
  }
  // A picture less than 3 pixels wide or high has empty cells, which become black instead of
  // dividing by zero.
  if (count == 0) return 0xFF000000;
  return 0xFF000000 | red / count << 16 | green / count << 8 | blue / count;
}

}  // namespace

FittedSize FitFrame(uint32_t source_width, uint32_t source_height) {
  FittedSize size{source_width, source_height};
  if (source_width <= kWidest && source_height <= kHighest) return size;
  // Compares proportions without division. 1080 x 1920 gives 388800 < 1228800, so the height sets
  // the scale: 360/1920, and the width becomes 202.
  const bool is_tall = uint64_t(source_width) * kHighest < uint64_t(source_height) * kWidest;
  size.numerator = is_tall ? kHighest : kWidest;
  size.denominator = is_tall ? source_height : source_width;
  const auto scaled = [&](uint64_t length) {
    // A very thin source would round down to nothing: 10000 x 1 keeps a height of 1.
    return std::max(uint32_t(length * size.numerator / size.denominator), 1u);
  };
  size.width = scaled(source_width);
  size.height = scaled(source_height);
  return size;
}

void ScaleFrame(const uint8_t* source, size_t source_stride, const FittedSize& size,
                uint8_t* output) {
  const auto source_of = [&](size_t position) {
    // Rounding down here and in FitFrame keeps the result below the source's length.
    return position * size.denominator / size.numerator;
  };
  for (size_t y = 0; y < size.height; ++y) {
    const uint8_t* const row = source + source_of(y) * source_stride;
    for (size_t x = 0; x < size.width; ++x, output += kPixel) {
      std::memcpy(output, row + source_of(x) * kPixel, kPixel);
    }
  }
}

ColorField ColorFieldOf(std::span<const uint8_t> pixels, int32_t width, int32_t height) {
  ColorField field;
  for (int32_t row = 0; row < 3; ++row) {
    for (int32_t column = 0; column < 3; ++column) {
      field[row * 3 + column] =
          MeanColor(pixels.data(), width, column * width / 3, (column + 1) * width / 3,
                    row * height / 3, (row + 1) * height / 3);
    }
  }
  return field;
}

}  // namespace desktop_capture

#pragma once

#include <cstddef>
#include <cstdint>

namespace hue_palette {

// The order of a pixel's bytes. A fourth byte is never read.
enum class PixelFormat : int32_t { kRgb = 0, kBgr = 1, kRgba = 2, kBgra = 3 };

// 0 for a value that is no format.
constexpr int BytesPerPixel(PixelFormat format) {
  switch (format) {
    case PixelFormat::kRgb:
    case PixelFormat::kBgr:
      return 3;
    case PixelFormat::kRgba:
    case PixelFormat::kBgra:
      return 4;
  }
  return 0;
}

// A picture whose bytes belong to the caller, rows from top to bottom.
struct ImageView {
  const uint8_t* pixels = nullptr;
  int32_t width = 0;
  int32_t height = 0;
  int32_t stride = 0;  // Bytes from one row to the next.
  PixelFormat pixelFormat = PixelFormat::kRgb;

  const uint8_t* Row(int32_t y) const { return pixels + static_cast<ptrdiff_t>(y) * stride; }

  // Whether every row holds all its pixels. Whoever reads the pixels asks this first.
  bool IsReadable() const {
    const int64_t bytes = BytesPerPixel(pixelFormat);
    return pixels != nullptr && width > 0 && height > 0 && bytes > 0 && stride >= width * bytes;
  }
};

}  // namespace hue_palette

#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <iterator>
#include <limits>
#include <random>
#include <vector>

// Input for fuzz tests; the same seed gives the same input everywhere.

inline int Below(std::mt19937& random, int end) {
  return static_cast<int>(random() % unsigned(end));
}

template <typename List>
auto OneOf(std::mt19937& random, const List& list) {
  return list[random() % std::size(list)];
}

// Mostly from 0 to 1, sometimes far from it or no number at all.
inline double AnyNumber(std::mt19937& random) {
  constexpr double kInfinity = std::numeric_limits<double>::infinity();
  const double odd[] = {0,  -0.0,  1,         1.0 + 1e-16, -1,
                        -5, 1e300, kInfinity, -kInfinity,  std::nan("")};
  return Below(random, 3) == 0 ? OneOf(random, odd) : random() / 4294967296.0;
}

// A few flat colours with a little noise are closer to a photo than noise alone, and reach the
// later stages.
inline std::vector<uint8_t> AnyPixels(std::mt19937& random, size_t size, int bytesPerPixel) {
  const int noise = OneOf(random, std::array{1, 12, 256});
  std::vector<std::array<uint8_t, 4>> colors(1 + Below(random, 12));
  for (auto& color : colors) {
    for (uint8_t& channel : color) channel = static_cast<uint8_t>(random());
  }
  std::vector<uint8_t> pixels(size);
  for (size_t i = 0; i < size; ++i) {
    const auto& color = colors[i * colors.size() / size];
    pixels[i] = static_cast<uint8_t>(color[i % bytesPerPixel] + Below(random, noise));
  }
  return pixels;
}

// What a caller claims about a picture, and exactly the bytes that belong to it.
struct AnyPicture {
  AnyPicture(std::mt19937& random, int bytesPerPixel)
      : bytesPerPixel(bytesPerPixel),
        width(Below(random, 20) == 0 ? Below(random, 3) - 1 : 1 + Below(random, 90)),
        height(Below(random, 20) == 0 ? Below(random, 3) - 1 : 1 + Below(random, 60)),
        stride(width * bytesPerPixel + OneOf(random, std::array{0, 0, 1, 7, 64, -1, -300})) {
    // The last row ends with its last pixel.
    const size_t size = IsReadable() ? size_t(stride) * (height - 1) + width * bytesPerPixel : 1;
    pixels = AnyPixels(random, size, bytesPerPixel);
  }

  bool IsReadable() const { return width > 0 && height > 0 && stride >= width * bytesPerPixel; }

  int bytesPerPixel;
  int32_t width, height, stride;
  std::vector<uint8_t> pixels;
};

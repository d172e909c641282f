#pragma once

#include <cstdint>
#include <vector>

#include "palette/image_view.h"
#include "tintmill.h"

// A photo that a test paints: three bytes a pixel, blue first.
class TestPhoto {
 public:
  struct Color {
    uint8_t red, green, blue;
  };

  TestPhoto(int width, int height, Color color = {0, 0, 0})
      : width_(width), height_(height), bytes_(size_t{3} * width * height) {
    Fill(0, 0, width, height, color);
  }

  // From left and top up to, but without, right and bottom.
  TestPhoto& Fill(int left, int top, int right, int bottom, Color color) {
    for (int y = top; y < bottom; ++y) {
      for (int x = left; x < right; ++x) Set(x, y, color);
    }
    return *this;
  }
  void Set(int x, int y, Color color) {
    uint8_t* pixel = &bytes_[3 * (size_t{1} * y * width_ + x)];
    pixel[0] = color.blue;
    pixel[1] = color.green;
    pixel[2] = color.red;
  }

  // Bands of full height, side by side.
  struct Band {
    int width;
    Color color;
  };
  static TestPhoto OfBands(const std::vector<Band>& bands, int height = 100) {
    int width = 0;
    for (const Band& band : bands) width += band.width;
    TestPhoto photo(width, height);
    int left = 0;
    for (const Band& band : bands) {
      photo.Fill(left, 0, left + band.width, height, band.color);
      left += band.width;
    }
    return photo;
  }

  int Width() const { return width_; }
  int Height() const { return height_; }
  // Both point into the photo, which must live as long.
  hue_palette::ImageView View() const& {
    return {bytes_.data(), width_, height_, 3 * width_, hue_palette::PixelFormat::kBgr};
  }
  ProcessImageRequest Request(int paletteSize = 5) const& {
    return {bytes_.data(), width_, height_, 3 * width_, 1, paletteSize};
  }
  ProcessImageRequest Request(int paletteSize = 5) const&& = delete;

 private:
  int width_, height_;
  std::vector<uint8_t> bytes_;
};

#pragma once

#include <cstdint>
#include <vector>

#include "tintmill.h"

// A BGRA frame that a test paints. Its alpha is never 0, so that whoever reads it is noticed.
class TestFrame {
 public:
  struct Color {
    uint8_t red, green, blue;
  };

  TestFrame(int width, int height, Color color = {0, 0, 0})
      : width_(width), height_(height), bytes_(size_t{4} * width * height) {
    Fill(0, 0, width, height, color);
  }

  // From left and top up to, but without, right and bottom.
  TestFrame& Fill(int left, int top, int right, int bottom, Color color) {
    for (int y = top; y < bottom; ++y) {
      for (int x = left; x < right; ++x) {
        uint8_t* pixel = &bytes_[4 * (size_t{1} * y * width_ + x)];
        pixel[0] = color.blue;
        pixel[1] = color.green;
        pixel[2] = color.red;
        pixel[3] = 255;
      }
    }
    return *this;
  }

  const uint8_t* Pixels() const { return bytes_.data(); }
  int Stride() const { return 4 * width_; }
  BgraFrame View() const { return {bytes_.data(), width_, height_, Stride()}; }

 private:
  int width_, height_;
  std::vector<uint8_t> bytes_;
};

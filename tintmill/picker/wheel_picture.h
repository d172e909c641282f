#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <exception>
#include <thread>
#include <vector>

#include "color/rgb.h"
#include "color/values.h"

namespace hue_recovered {

// Calls `draw(first, last)` for all rows from 0 to `rows`, on up to four threads at once. `draw`
// must not throw.
template <typename Draw>
void ForAllRows(int rows, const Draw& draw) {
  const int cores = static_cast<int>(std::thread::hardware_concurrency());
  const int workers = std::clamp(cores - 1, 1, 4);
  const int band = (rows + workers - 1) / workers;
  std::vector<std::jthread> threads;
  for (int first = band; first < rows; first += band) {
    const int last = std::min(first + band, rows);
    try {
      threads.emplace_back([&draw, first, last] { draw(first, last); });
    } catch (const std::exception&) {
      draw(first, last);  // No more threads to be had: it only takes longer.
    }
  }
  draw(0, std::min(band, rows));
}

enum class YAxis { kDown, kUp };

// Fills a square of `size` pixels with a disc. `color_at` gives the colour for each point of the
// unit disc. Four bytes a pixel: red, green, blue, alpha, premultiplied; the rim fades over one
// pixel.
template <typename ColorAt>
void DrawDisc(int size, YAxis y_axis, const ColorAt& color_at, uint8_t* out) {
  const double center = (size - 1) * 0.5, radius = size * 0.5;
  const double up = y_axis == YAxis::kUp ? -1.0 : 1.0;
  const auto byte = [](double value) { return static_cast<uint8_t>(Clamp01(value) * 255.0 + 0.5); };
  ForAllRows(size, [&](int first, int last) noexcept {
    uint8_t* pixel = out + static_cast<size_t>(first) * static_cast<size_t>(size) * 4;
    for (int row = first; row < last; ++row) {
      for (int column = 0; column < size; ++column, pixel += 4) {
        Point2d point{(column - center) / radius, up * (row - center) / radius};
        const double distance = std::sqrt(point.x * point.x + point.y * point.y);
        const double coverage = Clamp01((1.0 - distance) * radius + 0.5);
        if (coverage <= 0.0) {
          std::fill_n(pixel, 4, uint8_t{0});
          continue;
        }
        if (distance > 1.0) point = {point.x / distance, point.y / distance};
        const Rgb color = color_at(point);
        pixel[0] = byte(coverage * color.red);
        pixel[1] = byte(coverage * color.green);
        pixel[2] = byte(coverage * color.blue);
        pixel[3] = byte(coverage);
      }
    }
  });
}

}  // namespace hue_recovered

#include "video/black_bar_detector.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>
#include <vector>

namespace hue_recovered::video {
namespace {

constexpr size_t kHistoryLimit = 200;
// Wider than this is no bar but a dark scene.
constexpr double kWidestBar = 0.23;

struct Frame {
  const uint8_t* pixels;
  uint32_t width, height;
  uint64_t stride;

  const uint8_t* Row(uint32_t y) const { return pixels + stride * y; }
};

// Compression leaves a black bar not quite black: a channel of 10 is the first that counts. The
// seven low bits of a channel plus 118 carry into the eighth from 10 on; alpha is masked out. To
// look at many neighbours at once makes a black frame cheap.
template <uint32_t kPixels>
bool HaveContent(const uint8_t* pixels) {
  uint32_t carries = 0;
  for (uint32_t i = 0; i < kPixels; ++i) {
    uint32_t pixel;
    std::memcpy(&pixel, pixels + 4 * i, sizeof pixel);
    carries |= ((pixel & 0x7f7f7f) + 0x767676) | pixel;
  }
  return carries & 0x808080;
}

// How many of the first `count` pixels are dark before one with content comes.
uint32_t DarkFromStart(const uint8_t* row, uint32_t count) {
  uint32_t dark = 0;
  while (dark + 32 <= count && !HaveContent<32>(row + 4ull * dark)) dark += 32;
  while (dark + 4 <= count && !HaveContent<4>(row + 4ull * dark)) dark += 4;
  while (dark < count && !HaveContent<1>(row + 4ull * dark)) ++dark;
  return dark;
}

// The same backwards from `end`, the first byte behind the row's last pixel.
uint32_t DarkFromEnd(const uint8_t* end, uint32_t count) {
  uint32_t dark = 0;
  while (dark + 32 <= count && !HaveContent<32>(end - 4ull * (dark + 32))) dark += 32;
  while (dark + 4 <= count && !HaveContent<4>(end - 4ull * (dark + 4))) dark += 4;
  while (dark < count && !HaveContent<1>(end - 4ull * (dark + 1))) ++dark;
  return dark;
}

struct Bars {
  uint32_t before = 0, after = 0;
};

Bars DarkRows(const Frame& frame, uint32_t limit) {
  const auto isDark = [&](uint32_t y) {
    return DarkFromStart(frame.Row(y), frame.width) == frame.width;
  };
  Bars rows;
  while (rows.before < limit && isDark(rows.before)) ++rows.before;
  while (rows.after < limit && isDark(frame.height - 1 - rows.after)) ++rows.after;
  return rows;
}

// A bar is as wide as the shortest dark stretch at that end of any row. Memory is read in its own
// order that way, and a picture that reaches the edge ends the search. Dark rows have no say.
Bars DarkColumns(const Frame& frame, uint32_t limit, const Bars& darkRows) {
  Bars columns{limit, limit};
  const uint32_t end = frame.height - darkRows.after;
  for (uint32_t y = darkRows.before; y < end && (columns.before > 0 || columns.after > 0); ++y) {
    const uint8_t* row = frame.Row(y);
    columns.before = DarkFromStart(row, columns.before);
    columns.after = DarkFromEnd(row + 4ull * frame.width, columns.after);
  }
  return columns;
}

struct Edges {
  float from, to;
};

// Where the picture begins and ends between two bars.
Edges Between(const Bars& bars, uint32_t limit, uint32_t size) {
  if (bars.before == limit && bars.after == limit) return {0, 1};
  const float whole = static_cast<float>(size);
  return {static_cast<float>(bars.before) / whole, static_cast<float>(size - bars.after) / whole};
}

NormalizedRoi FindPicture(const Frame& frame) {
  const auto rowLimit = static_cast<uint32_t>(frame.height * kWidestBar);
  const auto columnLimit = static_cast<uint32_t>(frame.width * kWidestBar);
  const Bars rows = DarkRows(frame, rowLimit);
  const Bars columns = DarkColumns(frame, columnLimit, rows);
  const Edges vertical = Between(rows, rowLimit, frame.height);
  const Edges horizontal = Between(columns, columnLimit, frame.width);
  return {horizontal.from, vertical.from, horizontal.to, vertical.to};
}

float Median(const std::deque<NormalizedRoi>& history, float NormalizedRoi::*edge) {
  std::vector<float> values;
  values.reserve(history.size());
  for (const NormalizedRoi& roi : history) values.push_back(roi.*edge);
  const auto middle = values.begin() + values.size() / 2;
  std::nth_element(values.begin(), middle, values.end());
  return *middle;
}

}  // namespace

NormalizedRoi BlackBarDetector::Observe(const uint8_t* pixels, uint32_t width, uint32_t height,
                                        uint64_t stride) {
  if (pixels == nullptr || width == 0 || height == 0 || stride < 4ull * width) {
    throw std::invalid_argument("invalid 32BGRA frame for black bar detection");
  }
  if (width != width_ || height != height_) {
    Reset();
    width_ = width;
    height_ = height;
  }
  history_.push_back(FindPicture({pixels, width, height, stride}));
  if (history_.size() > kHistoryLimit) history_.pop_front();
  return {Median(history_, &NormalizedRoi::left), Median(history_, &NormalizedRoi::top),
          Median(history_, &NormalizedRoi::right), Median(history_, &NormalizedRoi::bottom)};
}

void BlackBarDetector::Reset() {
  history_.clear();
  width_ = 0;
  height_ = 0;
}

}  // namespace hue_recovered::video

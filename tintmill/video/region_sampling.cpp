/*
 * Reduces a BGRA frame to one robust colour for each screen region. A region table in fractions of
 * the picture is mapped through the content rectangle into the frame, cut to whole pixels, read on
 * a sparse grid and condensed through histograms into a trimean per channel. Both entry points run
 * the same Analyze and differ only in their table. Results keep the table's order, and nothing is
 * remembered between calls. An exception for one region gives up the whole frame.
 */
#include "video/region_sampling.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace hue_recovered::video {
namespace {

struct Frame {
  const uint8_t* pixels;
  uint32_t width, height;
  uint64_t stride;
};

struct PixelRect {
  uint32_t x, y, width, height;
};

// A region of the picture in fractions of the frame around it. In single precision throughout: the
// last digit decides which pixel a region begins at.
NormalizedRoi Within(const NormalizedRoi& content, const NormalizedRoi& region) {
  // With content from 0.125 to 0.875 in height, a region from 0.8 to 1 becomes 0.725 to 0.875, so
  // the bars are never sampled.
  const float width = content.right - content.left;
  const float height = content.bottom - content.top;
  return {content.left + width * region.left, content.top + height * region.top,
          content.left + width * region.right, content.top + height * region.bottom};
}

PixelRect ToPixels(const NormalizedRoi& roi, const Frame& frame) {
  const float width = static_cast<float>(frame.width);
  const float height = static_cast<float>(frame.height);
  // Start and size are each truncated, and the size comes from the fractional difference, not from
  // rounded edges. In a frame 4 pixels high, a region 0.2 high gets 0.8 pixels, thus 0, and is
  // refused below.
  const PixelRect rect{static_cast<uint32_t>(width * roi.left),
                       static_cast<uint32_t>(height * roi.top),
                       static_cast<uint32_t>((roi.right - roi.left) * width),
                       static_cast<uint32_t>((roi.bottom - roi.top) * height)};
  // Sums are taken in 64 bits so that they cannot wrap and slip past the bounds check. SampleColor
  // relies on this check for every pixel it reads.
  if (rect.width == 0 || rect.height == 0 || uint64_t{rect.x} + rect.width > frame.width ||
      uint64_t{rect.y} + rect.height > frame.height) {
    throw std::runtime_error("invalid official ROI after pixel conversion");
  }
  return rect;
}

// About one pixel of 590 is enough for a light.
uint32_t SampleTarget(const PixelRect& rect) {
  // Multiplies before dividing to keep precision, in 64 bits because half an 8K frame times 500
  // exceeds 32. A 960 by 1080 region gives 1757. Below 590 pixels the result is 0: nothing is
  // sampled and the colour stays black.
  return static_cast<uint32_t>(uint64_t{rect.width} * rect.height * 500 / 294912);
}

TukeyTrimeanRgb SampleColor(const Frame& frame, const PixelRect& rect, uint32_t sampleTarget) {
  const auto coordinates = GenerateLinearSampleCoordinates(rect.width, rect.height, sampleTarget);
  std::vector<uint8_t> samples;
  samples.reserve(4 * coordinates.size());
  for (const SampleCoordinate& at : coordinates) {
    // The stride counts bytes and may include padding after each row; the grid position is
    // relative to the region, so its origin is added first.
    const uint8_t* pixel = frame.pixels + frame.stride * (rect.y + at.y) + 4ull * (rect.x + at.x);
    samples.insert(samples.end(), pixel, pixel + 4);
  }
  return ComputeTukeyTrimean32Bgra(samples.data(), coordinates.size());
}

FrameRegions Analyze(const Frame& frame, const NormalizedRoi& content, const RegionTable& table) {
  if (frame.pixels == nullptr || frame.stride < 4ull * frame.width) {
    throw std::invalid_argument("invalid 32BGRA frame");
  }
  // Stated as what must hold, so a NaN edge fails a comparison and is refused too.
  const bool usable = content.left >= 0 && content.top >= 0 && content.right <= 1 &&
                      content.bottom <= 1 && content.left < content.right &&
                      content.top < content.bottom;
  if (!usable) throw std::runtime_error("invalid black-bar content rectangle");

  FrameRegions regions;
  for (size_t i = 0; i < table.size(); ++i) {
    VideoRoiResult& region = regions[i];
    region.roi = Within(content, table[i]);
    const PixelRect rect = ToPixels(region.roi, frame);
    region.width = rect.width;
    region.height = rect.height;
    region.sampleTarget = SampleTarget(rect);
    region.color = SampleColor(frame, rect, region.sampleTarget);
  }
  return regions;
}

// The lowest level that at least the given share of all samples does not exceed.
int Quantile(const std::array<uint32_t, 256>& histogram, uint32_t count, double share) {
  // A rank counted from 1: of 10 samples, the share 0.25 picks the 3rd smallest and 0.5 the 6th.
  // For shares below 1 the rank stays within the count.
  const uint64_t target = static_cast<uint64_t>(count * share) + 1;
  uint64_t seen = 0;
  for (int level = 0; level < 256; ++level) {
    seen += histogram[level];
    if (seen >= target) return level;
  }
  return 255;
}

double Trimean(const std::array<uint32_t, 256>& histogram, uint32_t count) {
  // The median counts twice, the quartiles once; dividing by 4 and 255 brings the result to 0..1.
  // Levels 10, 20 and 90 give 140 / 1020, about 0.137.
  return (Quantile(histogram, count, 0.25) + 2 * Quantile(histogram, count, 0.5) +
          Quantile(histogram, count, 0.75)) /
         (4 * 255.0);
}

}  // namespace

// The order matters beyond this table: kZoneAreas in the spatial mixer lists its parts of the room
// in the same sequence, so reordering one means reordering the other. Regions overlap, so one
// pixel may count in several.
const RegionTable& OfficialVideoRois() {
  static constexpr RegionTable kRegions{{
      {0.5f, 0, 1, 1},           // Right half.
      {0.25f, 0, 0.75f, 1},      // Centre column.
      {0, 0, 0.5f, 1},           // Left half.
      {0.3f, 0.3f, 0.7f, 0.7f},  // Centre.
      {0.2f, 0.8f, 0.8f, 1},     // Bottom centre.
      {0.7f, 0.67f, 1, 1},       // Bottom right.
      {0.8f, 0.24f, 1, 0.76f},   // Right middle.
      {0.7f, 0, 1, 0.375f},      // Top right.
      {0.6f, 0, 0.9f, 0.2f},     // Top, right of centre.
      {0.35f, 0, 0.65f, 0.2f},   // Top centre.
      {0.1f, 0, 0.4f, 0.2f},     // Top, left of centre.
      {0, 0, 0.3f, 0.375f},      // Top left.
      {0, 0.24f, 0.2f, 0.76f},   // Left middle.
      {0, 0.67f, 0.29f, 1},      // Bottom left.
  }};
  return kRegions;
}

// Must keep the order of the video table, since an index means the same place in both. The five
// top regions, 7 to 11, are identical.
const RegionTable& OfficialGameRois() {
  static constexpr RegionTable kRegions{{
      {0.5f, 0.1f, 1, 0.9f},
      {0.3f, 0, 0.7f, 1},
      {0, 0.1f, 0.5f, 0.9f},
      {0.33f, 0.3f, 0.67f, 0.67f},
      {0.23f, 0.74f, 0.77f, 1},
      {0.66f, 0.62f, 1, 1},
      {0.74f, 0.27f, 1, 0.73f},
      {0.7f, 0, 1, 0.375f},
      {0.6f, 0, 0.9f, 0.2f},
      {0.35f, 0, 0.65f, 0.2f},
      {0.1f, 0, 0.4f, 0.2f},
      {0, 0, 0.3f, 0.375f},
      {0, 0.27f, 0.26f, 0.73f},
      {0, 0.62f, 0.34f, 1},
  }};
  return kRegions;
}

std::vector<SampleCoordinate> GenerateLinearSampleCoordinates(uint32_t width, uint32_t height,
                                                              uint32_t count) {
  std::vector<SampleCoordinate> coordinates;
  if (width == 0 || height == 0 || count == 0) return coordinates;
  coordinates.reserve(count);

  const float aspect = static_cast<float>(width) / static_cast<float>(height);
  // Solves rows * (aspect * rows) = count, which makes both steps equal. For 400 by 100 and 16
  // samples: aspect 4, 2 rows, both steps 50, so 8 columns of 2.
  const float rows = std::sqrt(static_cast<float>(count) / aspect);
  const float yStep = static_cast<float>(height) / rows;
  const float xStep = static_cast<float>(width) / (aspect * rows);
  const auto place = [](float step, uint32_t index) {
    // Multiplying by the index, instead of adding up steps, keeps rounding errors from growing
    // along the grid.
    return static_cast<uint32_t>(step * static_cast<float>(index) + 0.5f);
  };

  // The first pixel is placed before the loop, which therefore starts at row 1.
  coordinates.push_back({0, 0});
  uint32_t column = 0;
  uint32_t row = 1;
  while (coordinates.size() < count) {
    uint32_t y = place(yStep, row);
    // A rounded row may land on the height itself, one past the last pixel; it then opens the next
    // column at the top.
    if (y >= height) {
      ++column;
      row = 0;
      y = 0;
    }
    const uint32_t x = place(xStep, column);
    // Rounding can push the last column out of the region, so fewer than the requested samples may
    // come back.
    if (x >= width) break;
    coordinates.push_back({x, y});
    ++row;
  }
  return coordinates;
}

TukeyTrimeanRgb ComputeTukeyTrimean32Bgra(const uint8_t* pixels, size_t count) {
  TukeyTrimeanRgb color;
  // Without pixels the colour is black and sampleCount 0, which tells it apart from a region that
  // really is black.
  if (pixels == nullptr || count == 0) return color;
  color.sampleCount =
      static_cast<uint32_t>(std::min<size_t>(count, std::numeric_limits<uint32_t>::max()));
  auto& [reds, greens, blues] = color.histograms;
  for (size_t i = 0; i < count; ++i) {
    // Bytes lie in the order blue, green, red, alpha; alpha is ignored.
    ++reds[pixels[4 * i + 2]];
    ++greens[pixels[4 * i + 1]];
    ++blues[pixels[4 * i]];
  }
  color.red = Trimean(reds, color.sampleCount);
  color.green = Trimean(greens, color.sampleCount);
  color.blue = Trimean(blues, color.sampleCount);
  return color;
}

FrameRegions AnalyzeOfficialVideo32Bgra(const uint8_t* pixels, uint32_t width, uint32_t height,
                                        uint64_t stride, const NormalizedRoi& content) {
  return Analyze({pixels, width, height, stride}, content, OfficialVideoRois());
}

FrameRegions AnalyzeOfficialGame32Bgra(const uint8_t* pixels, uint32_t width, uint32_t height,
                                       uint64_t stride, const NormalizedRoi& content) {
  return Analyze({pixels, width, height, stride}, content, OfficialGameRois());
}

}  // namespace hue_recovered::video

#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "video/black_bar_detector.h"

namespace hue_recovered::video {

constexpr size_t kRegionCount = 14;
using RegionTable = std::array<NormalizedRoi, kRegionCount>;

// The fourteen regions around the screen's middle, in fractions of the picture. Games keep what
// matters nearer to the corners.
const RegionTable& OfficialVideoRois();
const RegionTable& OfficialGameRois();

struct SampleCoordinate {
  uint32_t x = 0, y = 0;
  bool operator==(const SampleCoordinate&) const = default;
};

// An even grid of at most `count` pixels over a region, column by column.
std::vector<SampleCoordinate> GenerateLinearSampleCoordinates(uint32_t width, uint32_t height,
                                                              uint32_t count);

// The colour of many pixels. A small bright object or noise hardly moves it, unlike a mean.
struct TukeyTrimeanRgb {
  double red = 0, green = 0, blue = 0;
  std::array<std::array<uint32_t, 256>, 3> histograms{};  // Of red, green and blue.
  uint32_t sampleCount = 0;
};

TukeyTrimeanRgb ComputeTukeyTrimean32Bgra(const uint8_t* pixels, size_t count);

struct VideoRoiResult {
  NormalizedRoi roi{0, 0, 0, 0};   // In fractions of the whole frame.
  uint32_t width = 0, height = 0;  // In pixels.
  uint32_t sampleTarget = 0;
  TukeyTrimeanRgb color;
};

using FrameRegions = std::array<VideoRoiResult, kRegionCount>;

// The colours of all regions of a BGRA frame whose picture fills `content`. Both throw when the
// frame or the content is unusable, or a region has no pixel.
FrameRegions AnalyzeOfficialVideo32Bgra(const uint8_t* pixels, uint32_t width, uint32_t height,
                                        uint64_t stride, const NormalizedRoi& content);
FrameRegions AnalyzeOfficialGame32Bgra(const uint8_t* pixels, uint32_t width, uint32_t height,
                                       uint64_t stride, const NormalizedRoi& content);

}  // namespace hue_recovered::video

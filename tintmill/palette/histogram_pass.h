#pragma once

#include <algorithm>
#include <cstdint>

#include "color/values.h"
#include "palette/image_view.h"

namespace hue_palette {

using hue_recovered::Hsv;

// Of equal channels red counts as the largest before green, and green before blue.
inline Hsv HsvFromBytes(int red, int green, int blue) {
  const int largest = std::max({red, green, blue});
  const int range = largest - std::min({red, green, blue});
  const double value = largest / 255.0;
  if (range == 0) return {0, 0, value};
  double sector;
  if (red == largest) {
    sector = static_cast<double>(green - blue) / range;
  } else if (green == largest) {
    sector = static_cast<double>(blue - red) / range + 2;
  } else {
    sector = static_cast<double>(red - green) / range + 4;
  }
  const double hue = sector / 6;
  return {hue < 0 ? hue + 1 : hue, static_cast<double>(range) / largest, value};
}

// How the colour space is cut into cells, and in which order the cells lie.
struct HistogramGrid {
  int32_t hueBins = 64;
  int32_t saturationBins = 10;
  int32_t valueBins = 4;
  bool hueFirst = true;  // Neighbouring cells differ in hue; otherwise in saturation.

  size_t CellCount() const { return size_t(hueBins) * saturationBins * valueBins; }

  size_t Cell(int32_t hue, int32_t saturation, int32_t value) const {
    return hueFirst ? hue + (saturation + size_t(value) * saturationBins) * hueBins
                    : saturation + (hue + size_t(value) * hueBins) * saturationBins;
  }
  size_t CellOf(const Hsv& color) const {
    return Cell(Slot(color.h, hueBins), Slot(color.s, saturationBins), Slot(color.v, valueBins));
  }
  int32_t HueSlotOf(size_t cell) const {
    return static_cast<int32_t>((hueFirst ? cell : cell / saturationBins) % hueBins);
  }

  // The slot of a share 0..1, which itself belongs to the last one.
  static int32_t Slot(double share, int32_t slots) {
    return std::clamp(static_cast<int32_t>(share * slots), 0, slots - 1);
  }
};

// A pixel darker or greyer than this is not counted. One exactly at a limit is.
struct PixelGate {
  double minValue = 0;
  double minSaturation = 0;
};

struct PixelSample {
  int32_t x = 0, y = 0;
  uint8_t red = 0, green = 0, blue = 0;
  Hsv color;
  size_t cell = 0;  // Only of a pixel that passed the gate.
};

struct PixelTotals {
  uint64_t accepted = 0;
  uint64_t tooDark = 0;
  uint64_t tooGrey = 0;
  double meanValue = 0;  // Of all pixels, counted or not.
};

// Reads every pixel once, row by row, and calls `accept` or `reject` with its PixelSample. What is
// summed up for a cell is the caller's business. The view must be readable.
template <typename Accept, typename Reject>
PixelTotals HistogramPass(const ImageView& image, const HistogramGrid& grid, const PixelGate& gate,
                          Accept accept, Reject reject) {
  const int step = BytesPerPixel(image.pixelFormat);
  const bool blueFirst =
      image.pixelFormat == PixelFormat::kBgr || image.pixelFormat == PixelFormat::kBgra;
  PixelTotals totals;
  double valueSum = 0;
  PixelSample pixel;
  for (pixel.y = 0; pixel.y < image.height; ++pixel.y) {
    const uint8_t* bytes = image.Row(pixel.y);
    for (pixel.x = 0; pixel.x < image.width; ++pixel.x, bytes += step) {
      pixel.red = bytes[blueFirst ? 2 : 0];
      pixel.green = bytes[1];
      pixel.blue = bytes[blueFirst ? 0 : 2];
      pixel.color = HsvFromBytes(pixel.red, pixel.green, pixel.blue);
      valueSum += pixel.color.v;
      if (pixel.color.v < gate.minValue) {
        ++totals.tooDark;
        reject(pixel);
      } else if (pixel.color.s < gate.minSaturation) {
        ++totals.tooGrey;
        reject(pixel);
      } else {
        ++totals.accepted;
        pixel.cell = grid.CellOf(pixel.color);
        accept(pixel);
      }
    }
  }
  const double pixels = static_cast<double>(image.width) * image.height;
  totals.meanValue = pixels > 0 ? valueSum / pixels : 0;
  return totals;
}

}  // namespace hue_palette

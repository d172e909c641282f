/*
 * Runs small images of a single row through HistogramPass and looks at the cells and totals that
 * come out. Count does this for the tests of bytes and gates, while the grid is tested without an
 * image. Pixels are written out as bytes, so the expected numbers can be worked out by hand.
 */
#include "palette/histogram_pass.h"

#include <gtest/gtest.h>

using namespace hue_palette;

namespace {

struct Counted {
  PixelTotals totals;
  std::vector<size_t> cells;
};

Counted Count(const std::vector<uint8_t>& bytes, PixelFormat format, const PixelGate& gate,
              const HistogramGrid& grid = {}) {
  const int pixels = static_cast<int>(bytes.size()) / BytesPerPixel(format);
  // The view points into bytes, which must stay alive during the pass. With one row the stride is
  // the length of the whole buffer.
  const ImageView image{bytes.data(), pixels, 1, static_cast<int32_t>(bytes.size()), format};
  Counted counted;
  counted.totals = HistogramPass(
      image, grid, gate, [&](const PixelSample& pixel) { counted.cells.push_back(pixel.cell); },
      [](const PixelSample&) {});
  return counted;
}

}  // namespace

TEST(HistogramPass, ReadsEveryByteOrder) {
  // All four spell the same blue. Swapping red and blue would move it to another hue slot, and the
  // alpha of 9 must not matter.
  const struct {
    PixelFormat format;
    std::vector<uint8_t> blue;
  } cases[] = {
      {PixelFormat::kRgb, {0, 0, 255}},
      {PixelFormat::kBgr, {255, 0, 0}},
      {PixelFormat::kRgba, {0, 0, 255, 9}},
      {PixelFormat::kBgra, {255, 0, 0, 9}},
  };
  const HistogramGrid grid;
  for (const auto& c : cases) {
    const Counted counted = Count(c.blue, c.format, {});
    EXPECT_EQ(counted.cells, std::vector<size_t>{grid.Cell(42, 9, 3)})
        << "format " << static_cast<int>(c.format);
  }
}

TEST(HistogramPass, RejectsWhatIsDarkerOrGreyerThanTheGate) {
  // Black, a dark red, a grey, a red exactly as bright as the gate asks.
  const std::vector<uint8_t> bytes = {0, 0, 0, 50, 0, 0, 128, 128, 128, 51, 0, 0};
  const Counted dark = Count(bytes, PixelFormat::kRgb, {.minValue = 0.2});
  // 50 / 255 is 0.196 and too dark; 51 / 255 is 0.2 and passes, so the gate includes its limit.
  // The mean covers rejected pixels as well, hence the division by 4.
  EXPECT_EQ(dark.totals.tooDark, 2u);
  EXPECT_EQ(dark.totals.accepted, 2u);
  EXPECT_DOUBLE_EQ(dark.totals.meanValue, (50 + 128 + 51) / 255.0 / 4);
  const Counted grey = Count(bytes, PixelFormat::kRgb, {.minSaturation = 0.2});
  EXPECT_EQ(grey.totals.tooGrey, 2u);
}

TEST(HistogramGrid, TheHueOfACellCanBeReadBackInBothOrders) {
  for (const bool hueFirst : {true, false}) {
    const HistogramGrid grid{18, 5, 5, hueFirst};
    // If 450 colours get 450 different numbers below CellCount, no cell is shared and none is left
    // over.
    std::vector<bool> seen(grid.CellCount());
    for (int h = 0; h < 18; ++h) {
      for (int s = 0; s < 5; ++s) {
        for (int v = 0; v < 5; ++v) {
          const size_t cell = grid.Cell(h, s, v);
          ASSERT_LT(cell, seen.size());
          EXPECT_FALSE(seen[cell]) << "two colours share a cell";
          seen[cell] = true;
          EXPECT_EQ(grid.HueSlotOf(cell), h);
        }
      }
    }
  }
}

/*
 * Checks the arithmetic that shrinks a captured picture and sums up its colours. FitFrame()
 * chooses the size, ScaleFrame() fills a buffer of that size, and ColorFieldOf() reduces pixels to
 * nine colours in three rows of three.
 */
#include "frame_geometry.h"

#include <gmock/gmock.h>

#include <vector>

namespace desktop_capture {

TEST(FrameGeometry, FitsEveryScreen) {
  // The limit is 640 x 360 with the shape kept, so 1920 x 1200 is scaled by 0.3 to 576 x 360.
  // Smaller pictures are not enlarged, and a side that would shrink to nothing stays 1.
  const struct {
    uint32_t width, height, fitted_width, fitted_height;
  } cases[] = {
      {1920, 1080, 640, 360}, {1920, 1200, 576, 360}, {2560, 1440, 640, 360}, {800, 300, 640, 240},
      {640, 360, 640, 360},   {1, 1, 1, 1},           {10000, 1, 640, 1},     {1, 10000, 1, 360},
  };
  for (const auto& c : cases) {
    const FittedSize size = FitFrame(c.width, c.height);
    EXPECT_EQ(size.width, c.fitted_width) << c.width << "x" << c.height;
    EXPECT_EQ(size.height, c.fitted_height) << c.width << "x" << c.height;
  }
}

TEST(FrameGeometry, ScalesToTheNearestPixelBefore) {
  // Each pixel of 1280 x 720 tells its place; rows lie further apart than they are long.
  constexpr uint32_t kWidth = 1280, kHeight = 720, kStride = kWidth + 5;
  std::vector<uint32_t> source(kStride * kHeight);
  for (uint32_t i = 0; i < source.size(); ++i) source[i] = i;
  const FittedSize size = FitFrame(kWidth, kHeight);
  std::vector<uint32_t> output(size.width * size.height);
  ScaleFrame(reinterpret_cast<const uint8_t*>(source.data()), kStride * 4, size,
             reinterpret_cast<uint8_t*>(output.data()));
  EXPECT_EQ(output.front(), 0u);
  // Row 2, column 5 comes from row 4, column 10 at half size; the stride of 1285 counts, not the
  // width.
  EXPECT_EQ(output[2 * size.width + 5], 4 * kStride + 10);
  EXPECT_EQ(output.back(), 718 * kStride + 1278);
}

TEST(FrameGeometry, AFieldHasTheMeanOfEachCell) {
  // Blue, green, red, alpha. Columns of 20 pixels: black, half red and half green, transparent
  // blue.
  constexpr int32_t kWidth = 60, kHeight = 9;
  std::vector<uint8_t> pixels;
  for (int32_t i = 0; i < kWidth * kHeight; ++i) {
    const int32_t x = i % kWidth;
    const bool is_middle = x >= 20 && x < 40;
    pixels.push_back(x >= 40 ? 200 : 0);
    pixels.push_back(is_middle && x % 2 ? 100 : 0);
    pixels.push_back(is_middle && x % 2 == 0 ? 100 : 0);
    pixels.push_back(0);
  }
  const ColorField field = ColorFieldOf(pixels, kWidth, kHeight);
  for (size_t row = 0; row < 3; ++row) {
    EXPECT_EQ(field[row * 3], 0xFF000000);
    // Ten of the 20 pixels have 100 red and ten have 100 green, so both means are 50, or 0x32.
    EXPECT_EQ(field[row * 3 + 1], 0xFF323200);
    // The source alpha of 0 doesn't count: the colour is opaque.
    EXPECT_EQ(field[row * 3 + 2], 0xFF0000C8);
  }
}

TEST(FrameGeometry, APixelLiesInTheLastCell) {
  const std::vector<uint8_t> pixel = {1, 2, 3, 4};
  ColorField expected = kBlackField;
  expected[8] = 0xFF030201;
  EXPECT_EQ(ColorFieldOf(pixel, 1, 1), expected);
}

}  // namespace desktop_capture

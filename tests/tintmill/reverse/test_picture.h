/*
 * Paints pictures of upright colour bands in memory and sends them through the library's palette
 * call, which has to report success.
 */
#pragma once

#include <gtest/gtest.h>

#include <array>
#include <cstdint>
#include <vector>

#include "tintmill.h"

using Pixel = std::array<uint8_t, 3>;

struct Picture {
  int32_t width = 0, height = 0;
  std::vector<uint8_t> rgb;

  HueExtractPaletteRequest Request(int32_t paletteSize) const {
    /* Borrows the pixels, so the picture must outlive the request. Rows follow each other without
       padding, three bytes to a pixel. */
    return {rgb.data(), width, height, width * 3, 0, paletteSize};
  }
};

struct Band {
  int width;
  Pixel color;
};

inline Picture Bands(const std::vector<Band>& bands) {
  Picture picture;
  picture.height = 100;
  for (const Band& band : bands) picture.width += band.width;
  for (int y = 0; y < picture.height; ++y) {
    for (const Band& band : bands) {
      for (int x = 0; x < band.width; ++x) {
        picture.rgb.insert(picture.rgb.end(), band.color.begin(), band.color.end());
      }
    }
  }
  return picture;
}

inline HuePaletteResult Extract(const HueExtractPaletteRequest& request) {
  HuePaletteResult result = {};
  EXPECT_EQ(hue_extract_palette(&request, &result), 0);
  return result;
}

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "../environment.h"
#include "test_picture.h"

namespace {

constexpr Pixel Hex(uint32_t color) {
  return {uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color)};
}

// The largest difference of any channel, in steps of a byte.
double Difference(const HueWeightedRgb& color, const Pixel& expected) {
  return std::max({std::abs(color.red * 255 - expected[0]),
                   std::abs(color.green * 255 - expected[1]),
                   std::abs(color.blue * 255 - expected[2])});
}

}  // namespace

// Small pictures, each of which needs other stages. The palettes come from a second program that
// was written apart from this one.
TEST(AllStages, MakeOnePaletteOfAPicture) {
  const struct {
    const char* what;
    std::vector<Band> picture;
    std::vector<Pixel> palette;
  } cases[] = {
      {"cool colours go before the warm ones",
       {{31, Hex(0xEB160B)},
        {8, Hex(0x2474EE)},
        {27, Hex(0xE7254C)},
        {8, Hex(0x19D5DC)},
        {13, Hex(0xEDDE35)}},
       {Hex(0x19D5DC), Hex(0x2474EE), Hex(0xE7254C), Hex(0xEB160B), Hex(0xEDDE35)}},
      {"an end, a step, a bridge, a step and an end",
       {{47, Hex(0x1A6CA8)},
        {41, Hex(0xFC7724)},
        {23, Hex(0x25F351)},
        {19, Hex(0x4783DF)},
        {33, Hex(0xF78887)},
        {60, Hex(0xF4D528)}},
       {Hex(0xF4D528), Hex(0xFC7724), Hex(0x25F351), Hex(0x1A6CA8), Hex(0x4783DF)}},
      {"deep blues are lifted",
       {{47, Hex(0x6A1CDA)},
        {13, Hex(0xD40922)},
        {56, Hex(0xD7E43C)},
        {15, Hex(0x2964D9)},
        {14, Hex(0x26E2E9)}},
       {Hex(0x8B5DFA), Hex(0xD40922), Hex(0xD2DE34), Hex(0x2AE4EB), Hex(0x3976EF)}},
      {"the accent takes no other hue",
       {{10, Hex(0xD63340)},
        {43, Hex(0x5E38D8)},
        {13, Hex(0xE6C735)},
        {50, Hex(0x2AEC82)},
        {53, Hex(0xEB5522)}},
       {Hex(0x2AEC82), Hex(0x7D67FA), Hex(0xEC5624), Hex(0xD73441), Hex(0xE6C735)}},
      {"an orange accent grows warmer",
       {{12, Hex(0x5421F9)},
        {46, Hex(0xDC253C)},
        {3, Hex(0x42E099)},
        {12, Hex(0xD3BA2F)},
        {7, Hex(0xD9511C)}},
       {Hex(0x716EFA), Hex(0x43E099), Hex(0xE02A3F), Hex(0xE5551A), Hex(0xD3BA2F)}},
      {"no searched palette stands on this picture",
       {{2, Hex(0x589DED)},
        {8, Hex(0x7DC952)},
        {24, Hex(0x475D8F)},
        {21, Hex(0x92CB52)},
        {17, Hex(0xD6BA91)}},
       {Hex(0x5798E4), Hex(0x83A4EE), Hex(0xD6BA91), Hex(0x7DC952), Hex(0x92CB52)}},
      {"pinks get bright ends",
       {{23, Hex(0xC620BB)},
        {23, Hex(0x9E1995)},
        {45, Hex(0xBE3698)},
        {28, Hex(0x956A80)},
        {28, Hex(0x785567)}},
       {Hex(0xEB5AA7), Hex(0xC620BB), Hex(0xBE3698), Hex(0xE084BC), Hex(0xF09AC9)}},
      {"yellow-greens are graded",
       {{8, Hex(0xE4E739)},
        {48, Hex(0xEAEEAA)},
        {60, Hex(0xE6FD52)},
        {28, Hex(0xD8E4C7)},
        {11, Hex(0xACA43F)},
        {11, Hex(0x6D8836)},
        {17, Hex(0xD2E453)}},
       {Hex(0xE6FD52), Hex(0xE4E739), Hex(0xD2E453), Hex(0xEAEEAA), Hex(0xD8E4C7)}},
      {"greens do not crowd out the yellow",
       {{33, Hex(0x05E867)},
        {32, Hex(0x83BB78)},
        {32, Hex(0x699560)},
        {32, Hex(0x3BD03D)},
        {40, Hex(0x084D22)},
        {41, Hex(0xE1F355)},
        {41, Hex(0xB4C344)},
        {16, Hex(0xD5F2DA)}},
       {Hex(0x3BD03D), Hex(0x05E867), Hex(0x084D22), Hex(0x82BA78), Hex(0xD5E650)}},
  };
  const Environment set{{"HUE_NATIVE_WRAPPER_MODE", "full_local"}};
  for (const auto& c : cases) {
    const HuePaletteResult result = Extract(Bands(c.picture).Request(5));
    ASSERT_EQ(result.count, 5) << c.what;
    for (int i = 0; i < 5; ++i) {
      EXPECT_LE(Difference(result.entries[i], c.palette[i]), 1) << c.what << ", colour " << i;
    }
  }
}

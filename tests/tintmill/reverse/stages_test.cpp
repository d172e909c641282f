/*
 * Runs the whole extraction on small painted pictures and compares the five colours, in their
 * order, with a stored palette. Paint turns areas into upright bands, the request goes through the
 * library's public call, and Difference measures how far each result lies from its expected
 * colour. The environment variable has to stay set for the whole loop, as it chooses the mode that
 * these palettes belong to.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "../environment.h"
#include "test_picture.h"

namespace {

// A colour is 0xRRGGBB.
struct Area {
  // In pixels. The bands are equally high, so the width alone sets how much of the picture a
  // colour fills.
  int width;
  uint32_t color;
};

Picture Paint(const std::vector<Area>& areas) {
  std::vector<Band> bands;
  for (const auto& [width, color] : areas) {
    // The casts cut off the higher bits: 0xEB160B >> 8 is 0xEB16, of which 0x16 remains. They must
    // be written out, since braces allow no narrowing.
    bands.push_back({width, {uint8_t(color >> 16), uint8_t(color >> 8), uint8_t(color)}});
  }
  return Bands(bands);
}

// The largest difference of any channel, in steps of a byte.
double Difference(const HueWeightedRgb& color, uint32_t expected) {
  // The channels are floating-point numbers from 0 to 1, so the subtraction is too and may go
  // below zero before abs. The shift binds tighter than the &, which makes the middle term
  // (expected >> 8) & 255.
  return std::max({std::abs(color.red * 255 - (expected >> 16)),
                   std::abs(color.green * 255 - (expected >> 8 & 255)),
                   std::abs(color.blue * 255 - (expected & 255))});
}

}  // namespace

// Small pictures, each of which needs other stages. The palettes come from a second program that
// was written apart from this one.
TEST(AllStages, MakeOnePaletteOfAPicture) {
  const struct {
    const char* what;
    std::vector<Area> picture;
    // In the order of the result. A colour may differ from its area, as 0x6A1CDA becomes 0x8B5DFA,
    // and may come twice, as 0xDCEB23 does among the yellow-greens.
    std::vector<uint32_t> palette;
  } cases[] = {
      {"cool colours go before the warm ones",
       {{31, 0xEB160B}, {8, 0x2474EE}, {27, 0xE7254C}, {8, 0x19D5DC}, {13, 0xEDDE35}},
       {0x19D5DC, 0x2474EE, 0xE7254C, 0xEB160B, 0xEDDE35}},
      {"an end, a step, a bridge, a step and an end",
       {{47, 0x1A6CA8},
        {41, 0xFC7724},
        {23, 0x25F351},
        {19, 0x4783DF},
        {33, 0xF78887},
        {60, 0xF4D528}},
       {0xF4D528, 0xFC7724, 0x25F351, 0x1A6CA8, 0x4783DF}},
      {"deep blues are lifted",
       {{47, 0x6A1CDA}, {13, 0xD40922}, {56, 0xD7E43C}, {15, 0x2964D9}, {14, 0x26E2E9}},
       {0x8B5DFA, 0xD40922, 0xD2DE34, 0x2AE4EB, 0x3976EF}},
      {"the accent takes no other hue",
       {{10, 0xD63340}, {43, 0x5E38D8}, {13, 0xE6C735}, {50, 0x2AEC82}, {53, 0xEB5522}},
       {0x2AEC82, 0x7D67FA, 0xEC5624, 0xD73441, 0xE6C735}},
      {"an orange accent grows warmer",
       {{12, 0x5421F9}, {46, 0xDC253C}, {3, 0x42E099}, {12, 0xD3BA2F}, {7, 0xD9511C}},
       {0x716EFA, 0x43E099, 0xE02A3F, 0xE5551A, 0xD3BA2F}},
      {"no searched palette stands on this picture",
       {{2, 0x589DED}, {8, 0x7DC952}, {24, 0x475D8F}, {21, 0x92CB52}, {17, 0xD6BA91}},
       {0x5798E4, 0x83A4EE, 0xD6BA91, 0x7DC952, 0x92CB52}},
      {"pinks get bright ends",
       {{23, 0xC620BB}, {23, 0x9E1995}, {45, 0xBE3698}, {28, 0x956A80}, {28, 0x785567}},
       {0xEB5AA7, 0xC620BB, 0xBE3698, 0xE084BC, 0xF09AC9}},
      {"yellow-greens are graded",
       {{42, 0xD2E19F},
        {7, 0xD5EA40},
        {20, 0xDCEB23},
        {11, 0xD6E2A1},
        {4, 0xD4FE70},
        {27, 0x729D28},
        {59, 0xADA235},
        {52, 0x7DA133},
        {2, 0xDFEE5E}},
       {0xD4FE70, 0xDCEB23, 0xDCEB23, 0xD6E2A1, 0xD2E19F}},
      {"greens do not crowd out the yellow",
       {{33, 0x05E867},
        {32, 0x83BB78},
        {32, 0x699560},
        {32, 0x3BD03D},
        {40, 0x084D22},
        {41, 0xE1F355},
        {41, 0xB4C344},
        {16, 0xD5F2DA}},
       {0x3BD03D, 0x05E867, 0x084D22, 0x82BA78, 0xD5E650}},
  };
  const Environment set{{"HUE_NATIVE_WRAPPER_MODE", "full_local"}};
  for (const auto& c : cases) {
    const HuePaletteResult result = Extract(Paint(c.picture).Request(5));
    // Ends the test when it fails, because the loop below reads five entries.
    ASSERT_EQ(result.count, 5) << c.what;
    for (int i = 0; i < 5; ++i) {
      // One step of a byte is allowed, as the expected colours are rounded to whole bytes and the
      // results are not.
      EXPECT_LE(Difference(result.entries[i], c.palette[i]), 1) << c.what << ", colour " << i;
    }
  }
}

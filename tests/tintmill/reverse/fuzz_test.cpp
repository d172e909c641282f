/*
 * Throws random pictures, sizes, colours and numbers at the exported palette and conversion
 * functions and checks the status and the range of what comes back. Each test hands Fuzz a round
 * count and a lambda that draws its own input from the generator. For picture extraction AnyTuning
 * also draws environment variables, which have to be set before the call. Palettes returned by
 * extraction and extension go through ExpectPalette.
 */
#include "../fuzz.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "../environment.h"
#include "../random_input.h"
#include "tintmill.h"

// Whatever comes in, no export may crash, hang or touch what is not its own: run this under the
// sanitizers.
namespace {

// The mode full_local stands three times among eight entries, so an even draw picks it more often
// than the others. The remaining variables are drawn independently of it, so a round may set the
// mode alone or up to five variables.
Environment::Variables AnyTuning(std::mt19937& random) {
  const char* modes[] = {
      "",           "ios_process", "strict_so", "selection_only", "postsort_only",
      "full_local", "full_local",  "full_local"};
  const char* switches[] = {
      "HUE_NATIVE_REVERSE_CLUSTER_DIMS",  "HUE_NATIVE_REVERSE_CLUSTER_FLATTEN",
      "HUE_NATIVE_DISABLE_BRIDGE_REFINE", "HUE_NATIVE_DISABLE_PATH_SELECTION",
      "HUE_NATIVE_DISABLE_LIGHT_REMAP",   "HUE_NATIVE_REVERSE_BBL_ROBERTSON"};
  const char* numbers[] = {"HUE_NATIVE_DIFF_HUE_SCALE",
                           "HUE_NATIVE_DIFF_HUE_EXP",
                           "HUE_NATIVE_DIFF_SV_EXP",
                           "HUE_NATIVE_DIFF_SAT_WEIGHT",
                           "HUE_NATIVE_DIFF_VAL_WEIGHT",
                           "HUE_NATIVE_OCCURRENCE_EXP",
                           "HUE_NATIVE_BRIGHT_ANCHOR_LIGHT_MIN",
                           "HUE_NATIVE_BRIGHT_ANCHOR_BRIGHTNESS_EXP",
                           "HUE_NATIVE_LIGHT_REMAP_SCENE_SCALE",
                           "HUE_NATIVE_LIGHT_REMAP_COMPACT_READY_SCALE"};
  Environment::Variables variables = {{"HUE_NATIVE_WRAPPER_MODE", OneOf(random, modes)}};
  if (Below(random, 3) == 0) variables.push_back({OneOf(random, switches), "1"});
  if (Below(random, 3) == 0) variables.push_back({"HUE_NATIVE_REVERSE_CLUSTER_GATE", "sat"});
  if (Below(random, 3) == 0) variables.push_back({"HUE_NATIVE_REVERSE_CLUSTER_AXIS_MODE", "shv"});
  if (Below(random, 3) == 0) {
    // These are all finite, but 1e308 overflows as soon as it is multiplied by ten and 1e-300
    // squared underflows to zero. Such tuning must still lead to a palette in range.
    const char* values[] = {"0", "-1", "-1e308", "1e308", "1e-300", "0.5", "7"};
    variables.push_back({OneOf(random, numbers), OneOf(random, values)});
  }
  return variables;
}

// The count is asserted before the loop because it bounds the reads from entries. A NaN channel
// fails as well, since no comparison with it holds.
void ExpectPalette(const HuePaletteResult& result, int32_t atMost) {
  ASSERT_GE(result.count, 0);
  ASSERT_LE(result.count, atMost);
  for (int i = 0; i < result.count; ++i) {
    const HueWeightedRgb& color = result.entries[i];
    for (const double channel : {color.red, color.green, color.blue}) {
      EXPECT_GE(channel, 0) << "colour " << i;
      EXPECT_LE(channel, 1) << "colour " << i;
    }
  }
}

}  // namespace

TEST(ExportsFuzz, ExtractPaletteReadsOnlyItsPicture) {
  Fuzz(120, [](std::mt19937& random) {
    const Environment set(AnyTuning(random));
    const int32_t format = Below(random, 4);
    const int32_t paletteSize = Below(random, 3) == 0 ? 1 + Below(random, 16) : 5;
    // Formats 0 and 1 go with 3, formats 2 and 3 with 4. The request borrows the picture's pixels,
    // so the picture has to outlive the call.
    const AnyPicture picture(random, format < 2 ? 3 : 4);
    const HueExtractPaletteRequest request = {picture.pixels.data(), picture.width, picture.height,
                                              picture.stride,        format,        paletteSize};
    HuePaletteResult result = {};
    ASSERT_EQ(hue_extract_palette(&request, &result), picture.IsReadable() ? 0 : -1);
    if (!picture.IsReadable()) return;
    ExpectPalette(result, paletteSize);
    EXPECT_GE(result.kelvin, 2199);
    EXPECT_LE(result.kelvin, 6501);
  });
}

TEST(ExportsFuzz, WrongSizesAreRefused) {
  Fuzz(2000, [](std::mt19937& random) {
    // The smallest int32_t is written as a subtraction because 0x80000000 does not fit an int. The
    // large sizes provoke overflow: 0x3fffffff times 3 is 3221225469, more than an int32_t holds.
    const int32_t sizes[] = {-1, 0, 1, 2, 3, 16, 17, 0x3fffffff, 0x7fffffff, -0x7fffffff - 1};
    const std::vector<uint8_t> pixels(64, 200);
    HueExtractPaletteRequest request = {pixels.data(),        OneOf(random, sizes),
                                        OneOf(random, sizes), OneOf(random, sizes),
                                        OneOf(random, sizes), OneOf(random, sizes)};
    // The caller answers for a buffer that is as long as the request says.
    if (request.stride > 0 && request.height > 0 && int64_t{request.stride} * request.height > 64) {
      // Stride 17 with height 16 would claim 272 bytes, so it becomes one row of 17. Zero and
      // negative sizes pass through unchanged.
      request.height = 1;
      request.stride = std::min(request.stride, 64);
    }
    HuePaletteResult result = {};
    const int32_t status = hue_extract_palette(&request, &result);
    EXPECT_TRUE(status == 0 || status == -1 || status == -2);
  });
}

TEST(ExportsFuzz, ExtendPaletteTakesAnyColors) {
  Fuzz(5000, [](std::mt19937& random) {
    std::vector<HueWeightedRgb> colors(1 + Below(random, 16));
    for (HueWeightedRgb& color : colors) {
      // Braces evaluate their items from left to right, which keeps the draws in a fixed order.
      // Function arguments would not promise that.
      color = {AnyNumber(random), AnyNumber(random), AnyNumber(random), AnyNumber(random)};
    }
    // The target is independent of the input's length, so palettes are asked to shrink as well as
    // to grow.
    const int32_t target = 1 + Below(random, 16);
    HuePaletteResult result = {};
    ASSERT_EQ(
        hue_extend_palette(colors.data(), static_cast<int32_t>(colors.size()), target, &result), 0);
    ExpectPalette(result, target);
  });
}

TEST(ExportsFuzz, ConversionsTakeAnyNumbers) {
  Fuzz(20000, [](std::mt19937& random) {
    const HueWeightedRgb color = {AnyNumber(random), AnyNumber(random), AnyNumber(random), 0};
    HueXy xy = {};
    double brightness = 0;
    EXPECT_EQ(hue_rgb_to_xyb_2021(&color, &xy, &brightness), 0);
    EXPECT_TRUE(std::isfinite(xy.x) && std::isfinite(xy.y));
    EXPECT_EQ(hue_rgb_to_xyb_legacy(&color, &xy, &brightness), 0);
    EXPECT_TRUE(std::isfinite(xy.x) && std::isfinite(xy.y));

    const HueXy any = {AnyNumber(random), AnyNumber(random)};
    HueWeightedRgb back = {};
    // The way back may refuse its input, and then there is no colour to check.
    if (hue_xyb_to_rgb_2021(&any, AnyNumber(random), &back) != 0) return;
    for (const double channel : {back.red, back.green, back.blue}) {
      EXPECT_TRUE(channel >= 0 && channel <= 1) << channel;
    }
  });
}

#include "../fuzz.h"

#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "../environment.h"
#include "tintmill.h"

// Whatever comes in, no export may crash, hang or touch what is not its own: run this under the
// sanitizers.
namespace {

int Below(std::mt19937& random, int end) { return static_cast<int>(random() % unsigned(end)); }

template <typename List>
auto OneOf(std::mt19937& random, const List& list) {
  return list[random() % std::size(list)];
}

double AnyNumber(std::mt19937& random) {
  constexpr double kInfinity = std::numeric_limits<double>::infinity();
  const double odd[] = {0,  -0.0,  1,         1.0 + 1e-16, -1,
                        -5, 1e300, kInfinity, -kInfinity,  std::nan("")};
  return Below(random, 3) == 0 ? OneOf(random, odd) : random() / 4294967296.0;
}

// A few flat colours with a little noise are closer to a photo than noise alone, and reach the
// later stages.
std::vector<uint8_t> AnyPixels(std::mt19937& random, size_t size, int bytes) {
  const int noise = OneOf(random, std::array{1, 12, 256});
  std::vector<std::array<uint8_t, 4>> colors(1 + Below(random, 12));
  for (auto& color : colors) {
    for (uint8_t& channel : color) channel = static_cast<uint8_t>(random());
  }
  std::vector<uint8_t> pixels(size);
  for (size_t i = 0; i < size; ++i) {
    const auto& color = colors[i * colors.size() / size];
    pixels[i] = static_cast<uint8_t>(color[i % bytes] + Below(random, noise));
  }
  return pixels;
}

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
    const char* values[] = {"0", "-1", "-1e308", "1e308", "1e-300", "0.5", "7"};
    variables.push_back({OneOf(random, numbers), OneOf(random, values)});
  }
  return variables;
}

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
    HueExtractPaletteRequest request = {};
    request.width = 1 + Below(random, 40);
    request.height = 1 + Below(random, 40);
    request.pixelFormat = Below(random, 4);
    request.paletteSize = Below(random, 3) == 0 ? 1 + Below(random, 16) : 5;
    const int bytes = request.pixelFormat < 2 ? 3 : 4;
    request.stride = request.width * bytes + Below(random, 5);
    const std::vector<uint8_t> pixels =
        AnyPixels(random, size_t(request.stride) * request.height, bytes);
    request.pixels = pixels.data();

    HuePaletteResult result = {};
    ASSERT_EQ(hue_extract_palette(&request, &result), 0);
    ExpectPalette(result, request.paletteSize);
    EXPECT_GE(result.kelvin, 2199);
    EXPECT_LE(result.kelvin, 6501);
  });
}

TEST(ExportsFuzz, WrongSizesAreRefused) {
  Fuzz(2000, [](std::mt19937& random) {
    const int32_t sizes[] = {-1, 0, 1, 2, 3, 16, 17, 0x3fffffff, 0x7fffffff, -0x7fffffff - 1};
    const std::vector<uint8_t> pixels(64, 200);
    HueExtractPaletteRequest request = {pixels.data(),        OneOf(random, sizes),
                                        OneOf(random, sizes), OneOf(random, sizes),
                                        OneOf(random, sizes), OneOf(random, sizes)};
    // The caller answers for a buffer that is as long as the request says.
    if (request.stride > 0 && request.height > 0 && int64_t{request.stride} * request.height > 64) {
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
      color = {AnyNumber(random), AnyNumber(random), AnyNumber(random), AnyNumber(random)};
    }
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
    if (hue_xyb_to_rgb_2021(&any, AnyNumber(random), &back) != 0) return;
    for (const double channel : {back.red, back.green, back.blue}) {
      EXPECT_TRUE(channel >= 0 && channel <= 1) << channel;
    }
  });
}

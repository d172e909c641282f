/*
 * Feeds randomly built pictures and requests to hue_recovered_process_image and checks that it
 * either refuses them or returns a palette within its limits. Both tests draw everything from the
 * generator that Fuzz hands to the lambda. One predicts from the format and the picture whether
 * the call succeeds, and then checks the whole palette. The other first sets random environment
 * variables, which must be in place before the call and last until the end of the round, and
 * checks only the number of colours.
 */
#include "../environment.h"
#include "../fuzz.h"
#include "../random_input.h"
#include "tintmill.h"

namespace {

constexpr const char* kSwitches[] = {
    "USE_REVERSE_CLUSTER_LAYOUT",
    "USE_RAW_HUE_BIN_AVERAGE",
    "USE_NATIVE_BIN_FLATTEN_ORDER",
    "USE_NATIVE_DIMENSION_GUESS",
    "USE_NATIVE_BIN_COUNT_GUESS",
    "USE_VALUE_CLUSTER_GATE",
    "DISABLE_DARK_GATE",
    "ENABLE_CONTINUITY_WEIGHTING",
    "ENABLE_REGION_GROWING_BINS",
    "ENABLE_SPLIT_PRESSURE_V1",
    "ENABLE_COMPONENT_STRUCTURE_V1",
    "ENABLE_PATH_OWNERSHIP_V1",
    "ENABLE_PATH_OWNERSHIP_V1",
    "ENABLE_COLOR_AWARE_PATH_OWNERSHIP_V1",
    "ENABLE_JUMP_CONTINUITY_MERGE_PERMISSION",
    "ENABLE_JUMP_CONTINUITY_STRUCTURED_BONUS",
    "ENABLE_SPATIAL_WEIGHT_REDISTRIBUTION",
    "ENABLE_HIGH_CONTRAST_BLUE_FORCE_RETENTION",
    "ENABLE_SELECTION_BIAS",
    "ENABLE_REMAP_PREDICTIVE_PICKING",
    "ENABLE_STRUCTURED_HARD_CONSTRAINTS",
    "ENABLE_HEAD_REPLACEABLE_FILTER",
    "ENABLE_BASE_KEEP_STRUCTURE_RESERVE",
    "ENABLE_WARM_OVERDENSE_COOL_INJECTION",
    "USE_COVERAGE_PRESERVING_CANDIDATE_POOL",
    "USE_FAMILY_COVERAGE_SELECTION",
    "DISABLE_CANDIDATE_POOL",
    "DISABLE_STRUCTURED_SELECTION",
    "PICK_DIAGNOSTICS",
    "ENTRYPOINT",
};
constexpr const char* kNumbers[] = {
    "OCCURRENCE_EXP",
    "IMPORTANCE_SAT_EXP",
    "IMPORTANCE_VAL_BIAS",
    "DIFF_HUE_EXP",
    "DIFF_SAT_WEIGHT",
    "DIFF_SV_EXP",
    "HUE_BINS_OVERRIDE",
    "CANDIDATE_POOL_LIMIT",
    "CANDIDATE_MIN_HUE_DISTANCE",
    "BLACKBODY_MAX_PENALTY",
    "REGION_GROWING_MERGE_THRESHOLD",
    "BLACKBODY_DISTANCE_LIMIT",
};

Environment::Variables AnyTuning(std::mt19937& random) {
  Environment::Variables variables;
  const auto set = [&](const std::string& name, const char* value) {
    variables.push_back({"HUE_RECOVERED_" + name, value});
  };
  // Strict mode refuses formats 0 and 3, so most rounds turn it off to get further into the
  // extraction.
  if (Below(random, 4) != 0) set("STRICT_EXTRACTOR", "0");
  for (int i = Below(random, 8); i > 0; --i) set(OneOf(random, kSwitches), "1");
  const char* values[] = {"0", "-1", "1e308", "-1e308", "nan", "inf", "0.5", "3", "200"};
  // Draws can repeat, so the list may hold one name twice with different values. The values
  // include negative, huge and non-finite numbers.
  for (int i = Below(random, 3); i > 0; --i) set(OneOf(random, kNumbers), OneOf(random, values));
  return variables;
}

void ExpectPalette(const ProcessImageResult& palette) {
  // These two have to be ASSERTs: they leave the function before a bad count can index the arrays
  // below.
  ASSERT_GE(palette.count, 0);
  ASSERT_LE(palette.count, 16);
  EXPECT_GE(palette.whiteKelvin, 2199);
  EXPECT_LE(palette.whiteKelvin, 6501);
  for (int i = 0; i < palette.count; ++i) {
    const HueWeightedRgb& color = palette.colors[i];
    for (const double share : {color.red, color.green, color.blue, color.weight, palette.xyb[i].x,
                               palette.xyb[i].y, palette.xyb[i].brightness}) {
      // A NaN fails both comparisons, so this pair also catches channels and coordinates that are
      // not numbers.
      EXPECT_GE(share, 0);
      EXPECT_LE(share, 1);
    }
  }
}

}  // namespace

// Nothing that comes in may crash, hang or be read beyond its end: run this under the sanitizers.
TEST(PhotoFuzz, AnyPhotoGivesAPaletteOrIsRefused) {
  Fuzz(600, [](std::mt19937& random) {
    const int32_t format = Below(random, 3);
    const AnyPicture picture(random, format == 1 ? 3 : 4);
    // The palette size runs from -1 to 18. The expected status below does not depend on it, so a
    // size of zero or less, or one above 16, must not cause a refusal.
    const ProcessImageRequest request{picture.pixels.data(), picture.width, picture.height,
                                      picture.stride,        format,        Below(random, 20) - 1};
    ProcessImageResult palette{};
    // Format 0 is refused in strict mode however good the picture is, and this test leaves the
    // mode as it finds it.
    const bool isReadable = format != 0 && picture.IsReadable();
    ASSERT_EQ(hue_recovered_process_image(&request, &palette) == 0, isReadable);
    if (isReadable) ExpectPalette(palette);
  });
}

TEST(PhotoFuzz, NoTuningBreaksIt) {
  Fuzz(400, [](std::mt19937& random) {
    const Environment set(AnyTuning(random));
    const int32_t format = Below(random, 4);
    const AnyPicture picture(random, format < 2 ? 3 : 4);
    const ProcessImageRequest request{picture.pixels.data(), picture.width, picture.height,
                                      picture.stride,        format,        Below(random, 8)};
    ProcessImageResult palette{};
    // A refusal is a fair answer here and ends only this round, because the return leaves just the
    // lambda.
    if (hue_recovered_process_image(&request, &palette) != 0) return;
    EXPECT_GE(palette.count, 0);
    EXPECT_LE(palette.count, 16);
  });
}

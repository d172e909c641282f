/*
 * Shows that each listed environment variable reaches the palette. Shows extracts the same picture
 * twice, first with a base set of variables and then with one more, and Differ compares the
 * channels. The pictures come from Generated, which makes the same bands from the same number, so
 * the numbers in the table hold only while its draws stay as they are. Both extractions run in one
 * process, so a variable has to take effect after the library has already been used.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <string>
#include <vector>

#include "../environment.h"
#include "color/rgb.h"
#include "test_picture.h"

// Each environment variable is set for a picture on which it shows.
namespace {

Pixel PixelOf(double degrees, double s, double v) {
  const hue_recovered::Rgb color = hue_recovered::HsvToRgb({degrees / 360, s, v});
  // Rounds to the nearest byte, where a bare cast would darken most channels by up to one step.
  const auto byte = [](double channel) { return static_cast<uint8_t>(std::lround(channel * 255)); };
  return {byte(color.red), byte(color.green), byte(color.blue)};
}

// Some colours of the whole circle, or of a narrow part of it, each with a darker shade. The same
// number always gives the same picture.
std::vector<Band> Generated(unsigned number) {
  // The standard fixes the sequence of mt19937 but not what its distributions return, so the
  // remainder is taken by hand and the pictures are the same everywhere. Another draw, or another
  // order of them, would change the pictures behind the numbers in the table.
  std::mt19937 random(number);
  const auto below = [&](unsigned end) { return static_cast<int>(random() % end); };
  // 3 to 8 hues, which makes 6 to 16 bands.
  const int count = 3 + below(6);
  const int firstHue = below(360);
  // One picture in three or so keeps to 50 degrees, for the switches that need hues close
  // together.
  const int range = below(3) == 0 ? 50 : 360;
  std::vector<Band> bands;
  for (int i = 0; i < count; ++i) {
    const int width = 2 + below(10);
    // Wraps past red: a first hue of 350 and a draw of 30 give 380, which is 20.
    const int hue = (firstHue + below(range)) % 360;
    const double saturation = (20 + below(80)) / 100.0;
    // From 0.35 to 1, so the darker shade below lies between 0.28 and 0.8.
    const double value = (35 + below(66)) / 100.0;
    bands.push_back({width, PixelOf(hue, saturation, value)});
    bands.push_back({width, PixelOf(hue, saturation, value * 0.8)});
  }
  return bands;
}

// The colours of a split tail, beside stronger ones.
const std::vector<Band> kSplitTail = {{30, PixelOf(130, 0.9, 0.9)}, {30, PixelOf(290, 0.9, 0.9)},
                                      {9, PixelOf(210, 0.9, 0.7)},  {9, PixelOf(212, 0.6, 0.95)},
                                      {9, PixelOf(5, 0.5, 0.9)},    {9, PixelOf(20, 0.9, 0.95)},
                                      {9, PixelOf(55, 0.8, 0.9)}};

std::vector<double> ChannelsOf(const std::vector<Band>& bands) {
  // The picture is a temporary that the request points into. It lives until the end of this
  // statement, after the extraction.
  const HuePaletteResult result = Extract(Bands(bands).Request(5));
  std::vector<double> channels;
  for (int i = 0; i < result.count; ++i) {
    const HueWeightedRgb& color = result.entries[i];
    channels.insert(channels.end(), {color.red, color.green, color.blue});
  }
  return channels;
}

bool Differ(const std::vector<double>& a, const std::vector<double>& b) {
  // With both ends given, palettes of unequal length count as different. The limit of 0.005 is
  // about 1.3 steps of a byte, so a change by a single step does not count.
  return !std::equal(a.begin(), a.end(), b.begin(), b.end(),
                     [](double x, double y) { return std::abs(x - y) < 0.005; });
}

// Whether the variable changes the palette, while the others are set.
bool Shows(const char* variable, const char* value, const Environment::Variables& others,
           const std::vector<Band>& picture) {
  const Environment set(others);
  // Has to be taken before the next line sets the variable under test.
  const std::vector<double> before = ChannelsOf(picture);
  const Environment tuned{{variable, value}};
  return Differ(before, ChannelsOf(picture));
}

}  // namespace

TEST(Switches, AllShowInThePalette) {
  const Environment::Variables usual;
  const Environment::Variables full = {{"HUE_NATIVE_WRAPPER_MODE", "full_local"}};
  const Environment::Variables fullOnOldAxis = {{"HUE_NATIVE_WRAPPER_MODE", "full_local"},
                                                {"HUE_NATIVE_REVERSE_CLUSTER_AXIS_MODE", "shv"}};
  const struct {
    const char* variable;
    const char* value;
    // A reference to one of the three sets above, which outlive the table.
    const Environment::Variables& others;
    // The number for Generated, of a picture on which this variable changes something in the
    // presence of the others.
    unsigned picture;
  } cases[] = {
      {"HUE_NATIVE_WRAPPER_MODE", "ios_process", usual, 0},
      {"HUE_NATIVE_STRICT_SO_LOGIC", "1", full, 0},
      {"HUE_NATIVE_REVERSE_CLUSTER_DIMS", "1", fullOnOldAxis, 9},
      {"HUE_NATIVE_REVERSE_CLUSTER_FLATTEN", "1", full, 19},
      {"HUE_NATIVE_REVERSE_CLUSTER_AXIS_MODE", "shv", usual, 9},
      {"HUE_NATIVE_REVERSE_CLUSTER_GATE", "sat", usual, 0},
      {"HUE_NATIVE_DISABLE_DOMINANT_FAMILY_REP", "1", full, 58},
      {"HUE_NATIVE_DISABLE_SPLIT_TAIL_REORDER", "1", full, 5},
      {"HUE_NATIVE_DISABLE_ROLE_SOURCE_REP", "1", full, 4201},
      {"HUE_NATIVE_DISABLE_CORRIDOR_COMPLETION", "1", full, 47},
      {"HUE_NATIVE_DISABLE_LIGHT_REMAP", "1", full, 2},
      {"HUE_NATIVE_DISABLE_PATH_SELECTION", "1", full, 12},
      {"HUE_NATIVE_DISABLE_STRUCTURED_SELECTION", "1", full, 3},
      {"HUE_NATIVE_DISABLE_BRIDGE_REFINE", "1", full, 1007},
      {"HUE_NATIVE_DIFF_HUE_SCALE", "0.5", usual, 4},
      {"HUE_NATIVE_DIFF_HUE_EXP", "0.5", usual, 1},
      {"HUE_NATIVE_DIFF_SV_EXP", "3", usual, 1},
      {"HUE_NATIVE_DIFF_SAT_WEIGHT", "3", usual, 5},
      {"HUE_NATIVE_DIFF_VAL_WEIGHT", "3", usual, 0},
      {"HUE_NATIVE_OCCURRENCE_EXP", "2", usual, 3},
      {"HUE_NATIVE_REVERSE_BBL_ROBERTSON", "0", usual, 38},
      {"HUE_NATIVE_BRIGHT_ANCHOR_LIGHT_MIN", "0.1", full, 4},
      {"HUE_NATIVE_BRIGHT_ANCHOR_LIGHT_WEIGHT", "0", full, 18},
      {"HUE_NATIVE_BRIGHT_ANCHOR_BRIGHTNESS_EXP", "0.5", full, 3},
      {"HUE_NATIVE_LIGHT_REMAP_SCENE_SCALE", "0", full, 5},
      {"HUE_NATIVE_LIGHT_REMAP_LOW_ENDPOINT_SCALE", "0", full, 17},
      {"HUE_NATIVE_LIGHT_REMAP_MUDDY_SCALE", "0", full, 9},
      {"HUE_NATIVE_LIGHT_REMAP_ALREADY_LIGHT_SOURCE_SCALE", "5", full, 9},
      {"HUE_NATIVE_LIGHT_REMAP_COMPACT_BRIGHT_SCALE", "999", full, 752},
      {"HUE_NATIVE_LIGHT_REMAP_COMPACT_READY_SCALE", "9", full, 752},
      {"HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_ENDPOINTS", "1", full, 2},
      {"HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_STEPS", "1", full, 2},
      {"HUE_NATIVE_LIGHT_REMAP_ONLY_RIGHT_ENDPOINT", "1", full, 2},
  };
  for (const auto& c : cases) {
    EXPECT_TRUE(Shows(c.variable, c.value, c.others, Generated(c.picture))) << c.variable;
  }
  // This one has a picture of its own: two bands of 30 and five of 9, so each of the five fills
  // about 9 percent.
  EXPECT_TRUE(Shows("HUE_NATIVE_DISABLE_SPLIT_SOURCE_SELECTION", "1", full, kSplitTail));
  // The counter-check: a name that means nothing changes nothing, so the differences above do not
  // come from one run to the next.
  EXPECT_FALSE(Shows("HUE_NATIVE_NO_SUCH_SWITCH", "1", full, Generated(0)));
}

/*
 * Proves that the environment variables in a long table have an effect: for each row, the
 * explanations of ten photos must differ from those made without that variable. The photos are
 * painted once from fixed seeds and shapes, so a difference can come only from the environment.
 * Some variables matter only when another one is set, so each row names the settings it starts
 * from. ExplainAll sets the variables, explains the photos and joins the texts, and a change in
 * one photo is enough.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <random>

#include "../environment.h"
#include "color/rgb.h"
#include "explain_photo.h"

namespace {

using hue_recovered::Hsv;

TestPhoto::Color Byte(const Hsv& hsv) {
  const hue_recovered::Rgb color = hue_recovered::HsvToRgb(hsv);
  // Rounds to the nearest byte. A plain cast would cut off and darken some channels by one.
  const auto byte = [](double channel) { return static_cast<uint8_t>(std::lround(channel * 255)); };
  return {byte(color.red), byte(color.green), byte(color.blue)};
}

// A heap of coloured boxes with strokes and dust on them. Some heaps are mostly red, some have
// holes.
TestPhoto Bazaar(unsigned seed) {
  // The standard fixes the numbers of this engine but not how its distributions use them, so the
  // sharing is done by hand to paint the same heap everywhere. Each draw moves the generator on:
  // adding, dropping or reordering one repaints all the heaps, and rows of the table may then stop
  // showing a difference.
  std::mt19937 random(seed);
  // Dividing by 2 to the power of 32 gives a number from 0 up to, but without, 1.
  const auto share = [&] { return random() / 4294967296.0; };
  const auto between = [&](double low, double high) { return low + (high - low) * share(); };
  const double hueRange = between(0.05, 1), firstHue = share();
  // About half of the seeds give no holes. The others leave out about 30 percent of the pixels of
  // each box, which lets the boxes below show through.
  const double grain = between(0, 0.03), holes = share() < 0.5 ? 0 : 0.3;

  TestPhoto photo(90, 60);
  for (int box = 0; box < 40; ++box) {
    const Hsv color{firstHue + hueRange * share(), between(0.15, 1), between(0.1, 1)};
    const int left = static_cast<int>(between(-10, 85)), top = static_cast<int>(between(-10, 55));
    // The first 30 boxes are up to 29 columns wide. The last ten are strokes of one or two
    // columns, painted last so that no box covers them.
    const int width = static_cast<int>(box < 30 ? between(2, 30) : between(1, 3));
    const int height = static_cast<int>(between(1, 25));
    // Boxes may start up to 10 pixels outside the photo and may reach beyond its far edges, and
    // Set does not check its coordinates, so the loops are clipped on all four sides.
    for (int y = std::max(top, 0); y < std::min(top + height, photo.Height()); ++y) {
      for (int x = std::max(left, 0); x < std::min(left + width, photo.Width()); ++x) {
        if (share() < holes) continue;
        const double hue = color.h + grain * (share() - 0.5);
        // The hue can pass 1 or fall below 0, and taking off the floor wraps it round the circle:
        // 1.3 becomes 0.3 and -0.01 becomes 0.99.
        photo.Set(x, y, Byte({hue - std::floor(hue), color.s + grain * (share() - 0.5), color.v}));
      }
    }
  }
  return photo;
}

// A path of colours over black with gaps in its middle.
TestPhoto Kite() {
  TestPhoto photo(120, 60);
  for (int x = 4; x < 110; ++x) {
    // Leaves out columns 52, 54, 56 and 58, so single columns stand between black ones and the
    // path is broken there but not ended.
    if (x > 50 && x < 60 && x % 2 == 0) continue;
    // The path is two rows high and drops one row every three columns, from row 11 to row 46. The
    // hue grows with the square of x, from 0.001 to about 0.74, so neighbouring colours differ
    // little on the left and more on the right.
    photo.Fill(x, 10 + x / 3, x + 1, 12 + x / 3, Byte({x * x / 16000.0, 0.9, 0.95}));
  }
  return photo;
}

// Few colours, two of them red, one so dull that hardly anybody would pick it.
TestPhoto Poster() {
  return TestPhoto::OfBands({{30, {220, 40, 30}},
                             {2, {90, 84, 82}},
                             {20, {240, 180, 40}},
                             {20, {60, 170, 80}},
                             {20, {40, 80, 210}}});
}

// Reds wherever one looks, and a little blue.
TestPhoto Sunset() {
  // The blue takes 3 of 183 columns. The nine red bands lie on both sides of hue 0, since 0.97 is
  // just below a full circle.
  std::vector<TestPhoto::Band> bands{{3, Byte({0.62, 0.6, 0.6})}};
  for (const double hue : {0.01, 0.07, 0.97}) {
    for (const double saturation : {0.9, 0.7, 0.5})
      bands.push_back({20, Byte({hue, saturation, 1})});
  }
  return TestPhoto::OfBands(bands);
}

// The dark half has 20 of 255 as its largest channel but a saturation of 0.5, so it is dark
// without being grey.
TestPhoto Dusk() { return TestPhoto::OfBands({{50, {20, 10, 10}}, {50, {220, 40, 30}}}); }

// Between them they have something for every switch.
std::string ExplainAll(const Environment::Variables& variables) {
  // Static, so the photos are painted on the first call and shared by all later ones. Which seeds
  // are listed matters: a switch may show its effect on one photo only, so before replacing one,
  // make sure that every row still passes.
  static const TestPhoto photos[] = {Bazaar(87), Bazaar(23), Bazaar(8), Bazaar(1), Bazaar(43),
                                     Bazaar(62), Kite(),     Poster(),  Sunset(),  Dusk()};
  // Has to exist before the first Explain and stay until the last, hence a named object and not a
  // temporary.
  const Environment set(variables);
  std::string explanations;
  for (const TestPhoto& photo : photos) explanations += Explain(photo);
  return explanations;
}

}  // namespace

TEST(Switches, EachOneMakesADifference) {
  using Variables = Environment::Variables;
  const Variables plain;
  // Diagnostics are on in every starting point but plain, so that a variable can show itself in
  // the explanation even when the palette stays the same. Plain exists to test the diagnostics
  // switch itself.
  const Variables usual{{"HUE_RECOVERED_PICK_DIAGNOSTICS", "1"}};
  const Variables relaxed{{"HUE_RECOVERED_PICK_DIAGNOSTICS", "1"},
                          {"HUE_RECOVERED_STRICT_EXTRACTOR", "0"}};
  // Takes the first list by value and appends to that copy, so the shared starting points stay as
  // they are.
  const auto plus = [](Variables variables, const Variables& more) {
    variables.insert(variables.end(), more.begin(), more.end());
    return variables;
  };
  const auto relaxedWith = [&](const std::string& name) {
    return plus(relaxed, {{"HUE_RECOVERED_" + name, "1"}});
  };
  // From here on, each starting point turns on a feature whose finer settings are tested below.
  // Without it, such a row would compare two equal texts and fail.
  const Variables paths = relaxedWith("ENABLE_PATH_OWNERSHIP_V1");
  const Variables split = relaxedWith("ENABLE_SPLIT_PRESSURE_V1");
  const Variables components = relaxedWith("ENABLE_COMPONENT_STRUCTURE_V1");
  const Variables continuity = relaxedWith("ENABLE_CONTINUITY_WEIGHTING");
  const Variables regions = relaxedWith("ENABLE_REGION_GROWING_BINS");
  const Variables hard = relaxedWith("ENABLE_STRUCTURED_HARD_CONSTRAINTS");
  const Variables predictive = relaxedWith("ENABLE_REMAP_PREDICTIVE_PICKING");
  // The weight is set to 1 here so that the margin, tested on top of it, has a penalty to act on.
  const Variables replacement = relaxedWith("STRUCTURED_FAMILY_REPLACEMENT_PENALTY_WEIGHT");
  const Variables openPool = relaxedWith("DISABLE_CANDIDATE_POOL");

  const struct {
    // A reference, because its address is the key under which the text for this starting point is
    // kept. A copy in each row would have its own address and be explained anew.
    const Variables& before;
    const char* variable;
    // Must differ in effect from what the program does without the variable, or the row fails.
    // That is why some rows use 0 and others use extreme values such as 9 or 100.
    const char* value;
  } switches[] = {
      {usual, "STRICT_EXTRACTOR", "0"},
      {usual, "ENTRYPOINT", "remap"},
      {plain, "PICK_DIAGNOSTICS", "1"},
      {usual, "IMPORTANCE_VAL_EXP", "0.5"},
      {usual, "IMPORTANCE_SAT_EXP", "2"},
      {usual, "IMPORTANCE_VAL_BIAS", "0.5"},
      {usual, "IMPORTANCE_SAT_BIAS", "0.5"},
      {usual, "OCCURRENCE_EXP", "1"},
      {usual, "DIFF_HUE_SCALE", "1"},
      {usual, "DIFF_HUE_EXP", "0.5"},
      {usual, "DIFF_SV_EXP", "2"},
      {usual, "DIFF_SAT_WEIGHT", "2"},
      {usual, "BLACKBODY_MIN_PENALTY", "0.9"},
      {usual, "BLACKBODY_MAX_PENALTY", "2"},
      {usual, "BLACKBODY_DISTANCE_LIMIT", "0.5"},
      {usual, "BLACKBODY_DISTANCE_EXP", "3"},
      {usual, "USE_ANSI_BBL_CURVE", "1"},
      {usual, "HUE_BINS_OVERRIDE", "12"},
      {usual, "EDGE_GRADIENT_CONTACT_FLOOR", "0.1"},
      {usual, "SELECTIVE_SAT_GRADIENT_THRESHOLD", "0.05"},
      {usual, "ENABLE_SPLIT_PRESSURE_V1", "1"},
      {usual, "ENABLE_COMPONENT_STRUCTURE_V1", "1"},
      {usual, "ENABLE_PATH_OWNERSHIP_V1", "1"},

      {relaxed, "USE_REVERSE_CLUSTER_LAYOUT", "1"},
      {relaxed, "USE_CONSTRUCTOR_DIMENSIONS", "1"},
      {relaxed, "USE_NATIVE_DIMENSION_GUESS", "1"},
      {relaxed, "USE_NATIVE_BIN_COUNT_GUESS", "1"},
      {relaxed, "USE_NATIVE_BIN_FLATTEN_ORDER", "1"},
      {relaxed, "USE_RAW_HUE_BIN_AVERAGE", "1"},
      {relaxed, "USE_VALUE_CLUSTER_GATE", "1"},
      {relaxed, "DISABLE_DARK_GATE", "1"},
      {relaxed, "ENABLE_SELECTION_BIAS", "1"},
      {relaxed, "COOL_ANCHOR_OCCURRENCE_THRESHOLD_SCALE", "0.1"},
      {relaxed, "ENABLE_HIGH_CONTRAST_BLUE_FORCE_RETENTION", "1"},

      {relaxed, "ENABLE_CONTINUITY_WEIGHTING", "1"},
      {continuity, "CONTINUITY_WEIGHT_SCALE", "2"},
      {continuity, "CONTINUITY_HUE_DISTANCE", "0.001"},
      {continuity, "CONTINUITY_SAT_DISTANCE", "0.001"},
      {continuity, "CONTINUITY_VAL_DISTANCE", "0.001"},

      {relaxed, "ENABLE_REGION_GROWING_BINS", "1"},
      {regions, "REGION_GROWING_MERGE_THRESHOLD", "0.01"},
      {regions, "REGION_GROWING_DISABLE_FALLBACK_RERUN", "0"},

      {split, "SPLIT_PRESSURE_HUE_GATE", "0.01"},
      {split, "SPLIT_PRESSURE_EDGE_THRESHOLD", "0.01"},
      {split, "SPLIT_PRESSURE_EPSILON", "1"},
      {split, "SPLIT_PRESSURE_BROKEN_MIN_INDEX", "100"},
      {split, "SPLIT_PRESSURE_STABLE_MAX_INDEX", "50"},
      {split, "SPLIT_PRESSURE_STABLE_MIN_DIFF", "0.9"},
      {split, "SPLIT_PRESSURE_MID_MIN_DIFF", "0.9"},
      {split, "SPLIT_PRESSURE_BROKEN_MIN_DIFF", "0.9"},
      {components, "COMPONENT_STRUCTURE_COHERENT_SHARE", "0.1"},
      {components, "COMPONENT_STRUCTURE_MIXED_SHARE", "0.1"},
      {components, "COMPONENT_STRUCTURE_STABLE_MIN_DIFF", "0.9"},
      {components, "COMPONENT_STRUCTURE_MIXED_MIN_DIFF", "0.9"},
      {components, "COMPONENT_STRUCTURE_FRAGMENTED_MIN_DIFF", "0.9"},

      {paths, "ENABLE_COLOR_AWARE_PATH_OWNERSHIP_V1", "1"},
      {paths, "PATH_OWNERSHIP_SEAM_THRESHOLD", "0.02"},
      {paths, "ENABLE_JUMP_CONTINUITY_MERGE_PERMISSION", "1"},
      {paths, "ENABLE_SPATIAL_WEIGHT_REDISTRIBUTION", "1"},
      {paths, "ENABLE_JUMP_CONTINUITY_STRUCTURED_BONUS", "1"},

      {relaxed, "DISABLE_CANDIDATE_POOL", "1"},
      {relaxed, "CANDIDATE_POOL_LIMIT", "6"},
      {relaxed, "CANDIDATE_MIN_HUE_DISTANCE", "0.2"},
      {relaxed, "USE_COVERAGE_PRESERVING_CANDIDATE_POOL", "1"},
      {relaxed, "ENABLE_BASE_KEEP_STRUCTURE_RESERVE", "1"},
      {relaxed, "ENABLE_HEAD_REPLACEABLE_FILTER", "1"},
      {relaxed, "ENABLE_WARM_OVERDENSE_COOL_INJECTION", "1"},

      {relaxed, "DISABLE_STRUCTURED_SELECTION", "1"},
      {relaxed, "USE_FAMILY_COVERAGE_SELECTION", "1"},
      {relaxed, "ENABLE_REMAP_PREDICTIVE_PICKING", "1"},
      {predictive, "SELECTIVE_SAT_GRADIENT_SPAN", "1"},
      {predictive, "SELECTIVE_SAT_SHARE_THRESHOLD", "1"},
      {predictive, "SELECTIVE_SAT_SHARE_SPAN", "1"},
      {relaxed, "STRUCTURED_COVERAGE_BONUS_SCALE", "3"},
      {relaxed, "STRUCTURED_TAIL_COMPLETION_BONUS_SCALE", "3"},
      {openPool, "STRUCTURED_WARM_REDUNDANCY_PENALTY_SCALE", "0"},
      {openPool, "STRUCTURED_DUPLICATE_PENALTY_SCALE", "0"},
      {relaxed, "STRUCTURED_LOW_BASE_TAIL_PENALTY_WEIGHT", "1"},
      {relaxed, "STRUCTURED_PREFER_COOL_ANCHOR_BONUS_WEIGHT", "1"},
      {relaxed, "STRUCTURED_FAMILY_REPLACEMENT_PENALTY_WEIGHT", "1"},
      {replacement, "STRUCTURED_FAMILY_REPLACEMENT_PENALTY_MARGIN", "0"},
      {relaxed, "STRUCTURED_TAIL_SUBSTITUTE_PENALTY_WEIGHT", "9"},
      {relaxed, "STRUCTURED_TAIL_SUBSTITUTE_GAP_MARGIN", "0"},
      {relaxed, "STRUCTURED_COOL_ANCHOR_RETENTION_PENALTY_WEIGHT", "9"},
      {relaxed, "STRUCTURED_COOL_ANCHOR_RETENTION_GAP_MARGIN", "0"},
      {relaxed, "STRUCTURED_COOL_ANCHOR_RETENTION_BONUS_WEIGHT", "9"},
      {relaxed, "ENABLE_STRUCTURED_HARD_CONSTRAINTS", "1"},
      {hard, "STRUCTURED_HARD_MIN_COOL_ANCHOR_STRENGTH", "1"},
      {hard, "STRUCTURED_HARD_WARM_FAMILY_MAX_SEATS", "0"},
      {hard, "STRUCTURED_HARD_COOL_FAMILY_MIN_SEATS", "4"},
      {hard, "STRUCTURED_HARD_LOW_BASE_THRESHOLD", "9"},
      {hard, "STRUCTURED_HARD_LOW_BASE_MAX_SEATS", "0"},
  };
  std::map<const Variables*, std::string> before;
  for (const auto& s : switches) {
    // Each starting point is explained once, when its first row comes up, and reused by the other
    // rows. The rest of the cost is one run over all ten photos for each row.
    if (before[&s.before].empty()) before[&s.before] = ExplainAll(s.before);
    const Variables after = plus(s.before, {{std::string("HUE_RECOVERED_") + s.variable, s.value}});
    // EXPECT_TRUE and not EXPECT_NE, which would print both long texts on a failure. The name of
    // the variable is enough to find the row.
    EXPECT_TRUE(before[&s.before] != ExplainAll(after)) << s.variable;
  }
}

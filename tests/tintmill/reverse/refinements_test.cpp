/*
 * Runs the palette refinement passes on hand-made bins and compares the outcome mostly as hues in
 * whole degrees. PaletteOf turns bins into a picked palette with matching colours, a pass changes
 * the bins or palette in place, and HuesOf reads the result. Most tests walk a table that pairs
 * inputs which trigger a pass with near misses which must stay as they were. The light remap tests
 * compare colour channels instead, and some of them steer the pass through environment variables.
 */
#include "reverse/refinements.h"

#include <gtest/gtest.h>

#include <cmath>

#include "../environment.h"
#include "color/rgb.h"
#include "reverse/light_remap.h"
#include "test_bins.h"

using namespace hue_reverse;
using enum PaletteRole;

namespace {

// Bins and colours share their indices, and roles stay empty until a test or a pass fills them.
// The weight of 1 is a marker: the corridor tests tell from it whether a colour was rewritten,
// since that pass leaves 0.
PickedPalette PaletteOf(const Bins& bins) {
  PickedPalette palette;
  for (const Bin& bin : bins) {
    palette.colors.push_back(PaletteColorOf(bin.Color()));
    palette.colors.back().weight = 1;
  }
  palette.bins = bins;
  return palette;
}

// Hue is a fraction of a full turn. Rounding hides the small errors of a trip through RGB, but
// does not wrap: 0.999 gives 360, not 0.
int Degrees(double hue) { return static_cast<int>(std::lround(hue * 360)); }

std::vector<int> HuesOf(const Bins& bins) {
  std::vector<int> hues;
  for (const Bin& bin : bins) hues.push_back(Degrees(bin.h));
  return hues;
}

// Recomputes the hue from RGB, so a test can see whether the colours followed their bins.
std::vector<int> HuesOf(const Palette& palette) {
  std::vector<int> hues;
  for (const WeightedRgb& color : palette)
    hues.push_back(Degrees(hue_recovered::RgbToHsv(color).h));
  return hues;
}

}  // namespace

// In the first case yellow 60 takes slot 0 from red 2, while crimson 350 stays although it is
// vivid too: one colour is replaced and no slot moves. Reds with saturation 0.4 or 0.5 do not give
// way, a single blue is not enough company, and a yellow of 50 already in the selection makes the
// bridge needless.
TEST(YellowBridge, TakesThePlaceOfAVividRed) {
  const Bin yellow = MakeBin(60, 0.8, 0.9);
  const Bin blue = MakeBin(220, 0.8, 0.9), teal = MakeBin(180, 0.8, 0.9);
  const Bin red = MakeBin(2, 0.95, 0.9), crimson = MakeBin(350, 0.9, 0.8);
  const Bin pink = MakeBin(10, 0.4, 0.9), rose = MakeBin(5, 0.5, 0.8);
  const struct {
    const char* what;
    Bins selection;
    std::vector<int> hues;
  } cases[] = {
      {"the red goes", {red, blue, crimson, teal, pink}, {60, 220, 350, 180, 10}},
      {"soft reds stay", {rose, blue, pink, teal, MakeBin(300, 0.5, 0.5)}, {5, 220, 10, 180, 300}},
      {"one cool colour is no group", {red, crimson, pink, rose, blue}, {2, 350, 10, 5, 220}},
      {"there is a yellow", {red, blue, crimson, teal, MakeBin(50, 1, 1)}, {2, 220, 350, 180, 50}},
  };
  for (const auto& c : cases) {
    Bins selection = c.selection;
    InsertYellowBridge(selection, {red, blue, yellow});
    EXPECT_EQ(HuesOf(selection), c.hues) << c.what;
  }
  Bins selection = cases[0].selection;
  // The selection is the one that changed in the first case, so the yellow's small amount alone
  // decides here.
  InsertYellowBridge(selection, {red, blue, MakeBin(60, 0.8, 0.9, 0.03)});
  EXPECT_EQ(HuesOf(selection), HuesOf(cases[0].selection)) << "a trace of yellow is not enough";
}

TEST(ObservedBridge, StandsBetweenBluesAndYellowGreens) {
  const Bins selection = {MakeBin(215, 0.6, 0.9, 0.5), MakeBin(92, 0.6, 0.8, 0.5),
                          MakeBin(220, 0.6, 0.6, 0.5), MakeBin(98, 0.6, 0.8, 0.5),
                          MakeBin(104, 0.6, 0.8, 0.5)};
  Bins sources = selection;
  sources.push_back(MakeBin(40, 0.3, 0.9, 0.05));
  Bins refined = selection;
  RefineObservedBridge(refined, SourceSummary(sources));
  // The warm 40 takes the middle and 92 drops out. The blues move in front as 220, 215, and the
  // remaining yellow-greens follow as 98, 104.
  EXPECT_EQ(HuesOf(refined), (std::vector<int>{220, 215, 40, 98, 104}));

  sources.back().count = 7;  // A few stray pixels.
  refined = selection;
  RefineObservedBridge(refined, SourceSummary(sources));
  // Without a bridge the selection is not even sorted: 215 still comes before 220.
  EXPECT_EQ(HuesOf(refined), HuesOf(selection));
}

// The sources come in mixed order and leave in a fixed one: dark blue, light blue, soft red,
// orange, yellow. Blues 2 degrees apart belong together, 210 and 228 do not. The soft red may lie
// 15 degrees from the orange, but 3 degrees is too close.
TEST(SplitSources, NeedTwoBluesOfOneHueAndTheirWarmCounterparts) {
  const Bin dark = MakeBin(210, 0.9, 0.7), light = MakeBin(212, 0.6, 0.95);
  const Bin softRed = MakeBin(5, 0.5, 0.9), orange = MakeBin(20, 0.9, 0.95);
  const Bin yellow = MakeBin(55, 0.8, 0.9);
  // Five equal bins make an untouched selection easy to recognise: all its hues are 210.
  const Bins any(5, dark);
  const struct {
    const char* what;
    Bins sources;
    std::vector<int> hues;
  } cases[] = {
      {"all there", {yellow, orange, light, softRed, dark}, {210, 212, 5, 20, 55}},
      {"no yellow", {orange, light, softRed, dark}, HuesOf(any)},
      {"the blues differ", {yellow, orange, MakeBin(228, 0.6, 0.95), softRed, dark}, HuesOf(any)},
      {"the red is nearly the orange",
       {yellow, MakeBin(16, 0.9, 0.95), light, MakeBin(13, 0.5, 0.9), dark},
       HuesOf(any)},
  };
  for (const auto& c : cases) {
    Bins selection = any;
    // The expected return value follows from the hues: true exactly when the case expects a
    // changed selection.
    EXPECT_EQ(SelectSplitSources(selection, c.sources), c.hues != HuesOf(any)) << c.what;
    EXPECT_EQ(HuesOf(selection), c.hues) << c.what;
  }
}

TEST(CoolFirst, TurnsWarmWarmWarmCoolCoolRound) {
  const Bins bins = {MakeBin(50, 0.8, 0.9), MakeBin(350, 0.8, 0.9), MakeBin(20, 0.8, 0.9),
                     MakeBin(250, 0.8, 0.9), MakeBin(150, 0.8, 0.9)};
  PickedPalette palette = PaletteOf(bins);
  EXPECT_TRUE(ReorderStructuredCoolFirst(palette, SourceSummary(bins)));
  // The two cool bins come to the front in reverse, 150 before 250. Of the warm ones 350 now
  // leads, followed by 50 and 20, so this is more than a plain reversal.
  EXPECT_EQ(HuesOf(palette.bins), (std::vector<int>{150, 250, 350, 50, 20}));
  EXPECT_EQ(HuesOf(palette.colors), HuesOf(palette.bins)) << "colours move with their bins";
  EXPECT_FALSE(ReorderStructuredCoolFirst(palette, SourceSummary(bins))) << "it is cool first now";
}

TEST(SplitTail, SortsAndNamesItsColors) {
  const Bin blue = MakeBin(220, 0.9, 0.5), sky = MakeBin(200, 0.4, 0.9);
  const Bin softRed = MakeBin(10, 0.4, 0.9), orange = MakeBin(30, 0.9, 0.9);
  const Bin yellow = MakeBin(60, 0.9, 0.9), green = MakeBin(110, 0.9, 0.5);
  // The roles belong to positions, not to hues: whichever colour ends up fourth becomes the
  // accent, be it orange 30 or green 110.
  const PaletteRoles named = {FirstEnd, FirstStep, Middle, Accent, LastEnd};
  const struct {
    const char* what;
    Bins bins;
    std::vector<int> hues;  // Empty when nothing changes.
  } cases[] = {
      {"sorts", {yellow, orange, sky, softRed, blue}, {220, 200, 10, 30, 60}},
      {"another warm colour stands in",
       {yellow, green, sky, softRed, blue},
       {220, 200, 10, 110, 60}},
      {"two yellows leave a gap", {yellow, yellow, sky, orange, blue}, {}},
      {"three cool ones leave a gap", {yellow, sky, sky, softRed, blue}, {}},
  };
  for (const auto& c : cases) {
    PickedPalette palette = PaletteOf(c.bins);
    const bool sorted = ReorderSplitTail(palette);
    EXPECT_EQ(sorted, !c.hues.empty()) << c.what;
    // A refused palette must keep both its order and its empty roles, so a pass that gives up may
    // not leave half its work behind.
    EXPECT_EQ(HuesOf(palette.colors), sorted ? c.hues : HuesOf(c.bins)) << c.what;
    EXPECT_EQ(palette.roles, sorted ? named : PaletteRoles()) << c.what;
  }
}

TEST(RoleSource, MakesTheAccentAsVividAsThePictureIs) {
  const Bin dull = MakeBin(25, 0.5, 0.8);
  Bin withPeak = dull;
  // Peak hue is a fraction of a turn like the bin's own hue. The 22.0 matters: 22 / 360 in
  // integers would be 0.
  withPeak.peakH = 22.0 / 360, withPeak.peakS = 0.9, withPeak.peakV = 0.95;
  const struct {
    const char* what;
    Bin accent;
    Bins sources;
    // A range allows for the pass going part of the way: from 0.5 towards a peak of 0.9 it should
    // land between 0.65 and 0.8. Equal bounds demand that the saturation stays put.
    double minSaturation, maxSaturation;
  } cases[] = {
      {"towards its strongest pixel", withPeak, {}, 0.65, 0.8},
      {"towards a purer orange", dull, {MakeBin(28, 0.9, 0.9)}, 0.6, 0.75},
      {"not towards another hue", MakeBin(33, 0.5, 0.8), {MakeBin(14, 0.9, 0.9)}, 0.5, 0.5},
      {"it is vivid already", MakeBin(25, 0.7, 0.95), {MakeBin(28, 0.9, 0.99)}, 0.7, 0.7},
  };
  for (const auto& c : cases) {
    // Both colours come from the same bin, so their roles alone tell them apart. The first has
    // none and must keep its weight of 1.
    PickedPalette palette = PaletteOf({c.accent, c.accent});
    palette.roles = {None, Accent};
    RepresentRoleSource(palette, c.sources);
    const double saturation = hue_recovered::RgbToHsv(palette.colors[1]).s;
    EXPECT_GE(saturation, c.minSaturation - 1e-9) << c.what;
    EXPECT_LE(saturation, c.maxSaturation + 1e-9) << c.what;
    EXPECT_EQ(palette.colors[0].weight, 1) << c.what << ": the others stay";
  }
}

TEST(Corridor, SpreadsACrowdedPaletteOverItsFamily) {
  const Bins bins = {MakeBin(60, 0.7, 0.6), MakeBin(65, 0.7, 0.7), MakeBin(70, 0.7, 0.95),
                     MakeBin(75, 0.7, 0.7), MakeBin(80, 0.7, 0.6)};
  // These three fill the first three slots in this order. The last two slots keep hues 75 and 80
  // when no source fits, or take 66 and 79 from the paler sources when those exist.
  const Bin head = MakeBin(72, 0.6, 0.95), mid = MakeBin(61, 0.8, 0.95),
            core = MakeBin(62, 0.6, 0.9);
  const struct {
    const char* what;
    Bins sources;
    std::vector<int> binHues;
  } cases[] = {
      {"the last two are mixed", {head, mid, core}, {72, 61, 62, 75, 80}},
      {"or found",
       {head, mid, core, MakeBin(66, 0.3, 0.9), MakeBin(79, 0.2, 0.9)},
       {72, 61, 62, 66, 79}},
  };
  for (const auto& c : cases) {
    PickedPalette palette = PaletteOf(bins);
    CompletePickedCorridor(palette, c.sources);
    EXPECT_EQ(HuesOf(palette.bins), c.binHues) << c.what;
    for (const WeightedRgb& color : palette.colors) {
      // The picked ends had a brightness of 0.6, so reaching 0.87 shows that they were really
      // rebuilt. The weight of 0 shows it for the brighter middle too.
      EXPECT_GE(LargestChannel(color), 0.87) << c.what;
      EXPECT_EQ(color.weight, 0) << c.what;
    }
  }
}

// The palette that gets completed spans 20 degrees and is brightest in its middle. These have an
// even brightness, span just 9 degrees, or reach as far as 280.
TEST(Corridor, LeavesOtherPalettesAlone) {
  const struct {
    const char* what;
    Bins bins;
  } cases[] = {
      {"as bright at its ends",
       {MakeBin(60, 0.5, 0.9), MakeBin(65, 0.5, 0.9), MakeBin(70, 0.5, 0.9), MakeBin(75, 0.5, 0.9),
        MakeBin(80, 0.5, 0.9)}},
      {"too narrow",
       {MakeBin(60, 0.7, 0.6), MakeBin(62, 0.7, 0.7), MakeBin(64, 0.7, 0.95), MakeBin(66, 0.7, 0.7),
        MakeBin(69, 0.7, 0.6)}},
      {"not one family",
       {MakeBin(60, 0.7, 0.6), MakeBin(65, 0.7, 0.7), MakeBin(170, 0.7, 0.95),
        MakeBin(175, 0.7, 0.7), MakeBin(280, 0.7, 0.6)}},
  };
  for (const auto& c : cases) {
    PickedPalette palette = PaletteOf(c.bins);
    CompletePickedCorridor(palette, {MakeBin(72, 0.6, 0.95), MakeBin(61, 0.8, 0.95)});
    // PaletteOf gave each colour the weight 1, so finding it again means that the pass did not
    // rewrite the colour.
    for (const WeightedRgb& color : palette.colors) EXPECT_EQ(color.weight, 1) << c.what;
  }
}

// After blue and teal at the front, the three dim colours give way to cream, pale and lime. With a
// dim colour at both ends, the last slot alone changes, from 90 to 80. One pale source against
// three blues changes nothing.
TEST(DominantFamily, IsShownByTheEndOfThePalette) {
  const Bin blue = MakeBin(220, 0.8, 0.8), teal = MakeBin(180, 0.8, 0.8);
  const Bin cream = MakeBin(40, 0.2, 0.9), pale = MakeBin(80, 0.3, 0.9),
            lime = MakeBin(85, 0.7, 0.8);
  const Bin dim = MakeBin(90, 0.6, 0.4);
  const struct {
    const char* what;
    Bins picked, sources;
    std::vector<int> binHues;
  } cases[] = {
      {"after two cool colours",
       {blue, teal, dim, dim, dim},
       {cream, pale, lime},
       {220, 180, 40, 80, 85}},
      {"a dim end is brightened",
       {dim, blue, teal, blue, dim},
       {pale, lime, blue},
       {90, 220, 180, 220, 80}},
      {"only where it dominates",
       {dim, blue, teal, blue, dim},
       {pale, blue, blue, blue},
       {90, 220, 180, 220, 90}},
  };
  for (const auto& c : cases) {
    PickedPalette palette = PaletteOf(c.picked);
    RepresentDominantFamily(palette, c.sources);
    EXPECT_EQ(HuesOf(palette.bins), c.binHues) << c.what;
    // Bins and colours are both checked, because a replacement that updates one without the other
    // would leave the palette inconsistent for a later pass.
    EXPECT_EQ(HuesOf(palette.colors), c.binHues) << c.what;
  }
}

TEST(DominantFamily, IsGradedWhenThePaletteIsAllOfIt) {
  const Bins picked = {MakeBin(70, 0.6, 0.5), MakeBin(75, 0.6, 0.9), MakeBin(80, 0.6, 0.6),
                       MakeBin(85, 0.6, 0.6), MakeBin(90, 0.6, 0.5)};
  const Bins sources = {MakeBin(70, 0.9, 0.95), MakeBin(74, 0.8, 0.95), MakeBin(78, 0.7, 0.95),
                        MakeBin(76, 0.4, 0.95), MakeBin(92, 0.2, 0.95)};
  PickedPalette palette = PaletteOf(picked);
  RepresentDominantFamily(palette, sources);
  // The picked brightness ran from 0.5 to 0.9, so the 0.95 can only come from the sources.
  for (const Bin& bin : palette.bins) EXPECT_EQ(bin.v, 0.95) << "all bright now";
  // Saturation decides the order, not hue. Sorted by hue, 78 would be the fourth, but its
  // saturation is 0.7 while 76 has 0.4.
  EXPECT_EQ(Degrees(palette.bins[3].h), 76) << "the pale one is the fourth";
  EXPECT_EQ(Degrees(palette.bins[4].h), 92) << "the palest is the last";
}

namespace {

// How the brightest channels change.
std::vector<bool> Lifted(PickedPalette palette) {
  // The palette arrives by value, so the caller can reuse the same one for each case. The margin
  // of 0.05 ignores slight shifts: a channel at 0.3 counts as lifted above 0.35.
  const Palette before = palette.colors;
  ApplyLightRemap(palette);
  std::vector<bool> lifted;
  for (size_t i = 0; i < before.size(); ++i) {
    lifted.push_back(LargestChannel(palette.colors[i]) > LargestChannel(before[i]) + 0.05);
  }
  return lifted;
}

}  // namespace

TEST(LightRemap, LiftsDarkCoolColors) {
  PickedPalette dark =
      PaletteOf({MakeBin(220, 0.8, 0.3), MakeBin(200, 0.7, 0.3), MakeBin(30, 0.5, 0.4),
                 MakeBin(210, 0.7, 0.3), MakeBin(10, 0.7, 0.4)});
  // PaletteOf sets no roles, so they are given here. The cases show slots 0 and 4 as ends and 1
  // and 3 as steps. Slot 4 is warm, which is why asking for the last end alone lifts nothing.
  dark.roles = DefaultPaletteRoles(5);
  const struct {
    const char* what;
    Environment::Variables variables;
    std::vector<bool> lifted;
  } cases[] = {
      {"and the middle, but no warm end", {}, {true, true, true, true, false}},
      {"only ends",
       {{"HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_ENDPOINTS", "1"}},
       {true, false, false, false, false}},
      {"only steps",
       {{"HUE_NATIVE_LIGHT_REMAP_ONLY_COOL_STEPS", "1"}},
       {false, true, false, true, false}},
      {"only the last end",
       {{"HUE_NATIVE_LIGHT_REMAP_ONLY_RIGHT_ENDPOINT", "1"}},
       {false, false, false, false, false}},
      {"switched off by its scales",
       {{"HUE_NATIVE_LIGHT_REMAP_SCENE_SCALE", "0"},
        {"HUE_NATIVE_LIGHT_REMAP_LOW_ENDPOINT_SCALE", "0"},
        {"HUE_NATIVE_LIGHT_REMAP_MUDDY_SCALE", "0"}},
       {false, false, false, false, false}},
  };
  for (const auto& c : cases) {
    // ApplyLightRemap is handed no settings, so its variables have to be in place before Lifted
    // runs.
    const Environment set(c.variables);
    EXPECT_EQ(Lifted(dark), c.lifted) << c.what;
  }
}

TEST(LightRemap, LeavesLightPalettesAlone) {
  PickedPalette light =
      PaletteOf({MakeBin(200, 0.6, 1), MakeBin(180, 0.7, 1), MakeBin(60, 0.8, 1)});
  const Palette before = light.colors;
  ApplyLightRemap(light);
  for (size_t i = 0; i < before.size(); ++i) {
    EXPECT_EQ(light.colors[i].weight, 1);
    // The comparison is exact, with no margin as in Lifted. Red is the lowest channel of the first
    // two colours, so it would also reveal a change in saturation that leaves the brightest
    // channel at 1.
    EXPECT_EQ(light.colors[i].red, before[i].red);
  }
}

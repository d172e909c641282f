/*
 * Rebuilds a five-colour palette when yellow-greens hold at least 34% of the base score of all
 * source bins. Up to three ways are tried in turn: completing a cool start, grading the
 * yellow-greens, and replacing a dark last colour. The first two edit the palette in place and
 * decide that they cannot help before they write anything, so the next one still finds the palette
 * as it was picked. Searches give places in `sources`, and a negative place means that nothing
 * fitted.
 */
#include <algorithm>

#include "color/hue.h"
#include "reverse/corridor.h"
#include "reverse/hue_classes.h"
#include "reverse/refinements.h"

namespace hue_reverse {
namespace {

using hue_recovered::LerpTurn;

bool IsFullOfYellowGreens(const Bins& sources) {
  double total = 0;
  double family = 0;
  for (const Bin& bin : sources) {
    total += BaseBinScore(bin);
    if (IsYellowGreenFamilyHue(bin)) family += BaseBinScore(bin);
  }
  return total > 1e-12 && family / total >= 0.34;
}

// A slot lives in two lists, and both are written here so that the bin and its displayed colour
// stay together.
void Replace(PickedPalette& palette, int place, const Bin& bin) {
  palette.bins[place] = bin;
  palette.colors[place] = PaletteColorOf(bin.Color());
}

// Saturations of 0.6 for the vivid and 0.2 for the warm bin give 0.45 * 0.38 + 0.18 = 0.351,
// inside the limits that keep the mix pale. The value is at least 0.88 and brighter than both
// parents until the cap of 0.97 stops it.
Hsv MixPaleYellowGreen(const Bin& warm, const Bin& vivid) {
  return {LerpTurn(warm.h, vivid.h, 0.78),
          std::clamp(0.45 * (0.45 * vivid.s + 0.55 * warm.s) + 0.18, 0.18, 0.38),
          std::clamp(std::max({0.88, warm.v + 0.04, vivid.v + 0.10}), 0.88, 0.97)};
}

// Two cool colours are followed by a pale warm, a pale yellow-green and a vivid one. False when the
// picture lacks them.
bool CompleteCoolStart(PickedPalette& palette, const Bins& sources) {
  constexpr Taste kWarm = {
      .strong = 0.20, .bright = 0.42, .pale = 0.18, .near = 0.20, .hue = 32.0 / 360, .reach = 24};
  constexpr Taste kPale = {
      .strong = 0.16, .bright = 0.40, .pale = 0.16, .near = 0.28, .hue = 82.0 / 360, .reach = 26};
  constexpr Taste kVivid = {
      .strong = 0.18, .bright = 0.26, .pure = 0.28, .near = 0.28, .hue = 82.0 / 360, .reach = 24};
  if (IsWarmHue(palette.bins[0].h) || IsWarmHue(palette.bins[1].h)) return false;
  const int warm = ArgmaxUnusedBin(sources, IsCreamBin, kWarm);
  // Each search is told the earlier finds, so that one bin does not fill two slots. Only this one
  // may fail, since a pale colour can be mixed from the other two.
  const int pale = ArgmaxUnusedBin(sources, IsPaleYellowGreenBin, kPale, {warm});
  const int vivid = ArgmaxUnusedBin(sources, IsLimeBin, kVivid, {warm, pale});
  if (warm < 0 || vivid < 0) return false;

  Replace(palette, 2, sources[warm]);
  if (pale >= 0) {
    Replace(palette, 3, sources[pale]);
  } else {
    // The mix belongs to no source bin, so only the colour changes and bins[3] keeps the earlier
    // pick.
    palette.colors[3] = PaletteColorOf(MixPaleYellowGreen(sources[warm], sources[vivid]));
  }
  Replace(palette, 4, sources[vivid]);
  const Bin& tail = sources[vivid];
  // This overrides the colour that Replace has just stored, while the bin keeps its measured
  // values. A saturation of 0.30 and a value of 0.60 are shown as 0.40 and 0.78.
  palette.colors[4] = PaletteColorOf({tail.h, std::max(tail.s, 0.40), std::max(tail.v, 0.78)});
  return true;
}

// The yellow-greens of a palette that is nearly all of them, from the lowest to the highest hue.
struct PaletteFamily {
  int size = 0;
  // The limits start crossed so that the first bin sets both. Without bins they stay crossed and
  // the span is negative.
  double minHue = 1, maxHue = 0;
  double maxValue = 0;
};

PaletteFamily YellowGreensOf(const Bins& bins) {
  PaletteFamily family;
  for (const Bin& bin : bins) {
    if (!IsYellowGreenFamilyHue(bin)) continue;
    ++family.size;
    family.minHue = std::min(family.minHue, bin.h);
    family.maxHue = std::max(family.maxHue, bin.h);
    family.maxValue = std::max(family.maxValue, bin.v);
  }
  return family;
}

bool NeedsGrading(const PaletteFamily& family, const Bins& bins) {
  const double span = (family.maxHue - family.minHue) * 360;
  if (family.size < 4 || span < 12 || span > 34) return false;
  const bool weakHead =
      IsYellowGreenFamilyHue(bins.front()) && family.maxValue > bins.front().v + 0.12;
  const bool weakTail =
      !IsYellowGreenFamilyHue(bins.back()) || family.maxValue > bins.back().v + 0.22;
  return weakHead || weakTail;
}

// Five steps through the family. A first look finds five good colours; a second one, which knows
// the others, places the first three more exactly. False when the picture lacks them.
bool GradeFamily(PickedPalette& palette, const Bins& sources) {
  // Row i fills slot i of the palette, so the order of the rows is the order of the colours.
  constexpr CorridorStep kFirstLook[] = {
      {.dimmer = 0.16,
       .minValue = 0.78,
       .minSaturation = 0.26,
       .taste = {.strong = 0.18, .bright = 0.34, .pure = 0.24}},
      {.dimmer = 0.14,
       .minValue = 0.80,
       .minSaturation = 0.44,
       .taste = {.strong = 0.22, .bright = 0.28, .pure = 0.26}},
      {.dimmer = 0.10,
       .minValue = 0.82,
       .minSaturation = 0.58,
       .taste = {.strong = 0.24, .bright = 0.24, .pure = 0.28}},
      {.dimmer = 0.14,
       .minValue = 0.80,
       .minSaturation = 0.18,
       .maxSaturation = 0.62,
       .taste =
           {.strong = 0.16, .bright = 0.40, .pale = 0.18, .near = 0.26, .hue = 0.24, .reach = 16}},
      {.dimmer = 0.12,
       .minValue = 0.80,
       .minSaturation = 0.10,
       .maxSaturation = 0.44,
       .taste =
           {.strong = 0.12, .bright = 0.50, .pale = 0.16, .near = 0.22, .hue = 1.18, .reach = 18}},
  };
  // These rows belong to slots 0 to 2 and add the `near`, `hue` and `reach` that the first look
  // leaves out for them.
  constexpr CorridorStep kSecondLook[] = {
      {.dimmer = 0.10,
       .minValue = 0.82,
       .minSaturation = 0.38,
       .taste =
           {.strong = 0.18, .bright = 0.34, .pure = 0.22, .near = 0.26, .hue = 1.18, .reach = 16}},
      {.dimmer = 0.12,
       .minValue = 0.82,
       .minSaturation = 0.44,
       .taste =
           {.strong = 0.22, .bright = 0.28, .pure = 0.24, .near = 0.26, .hue = 0.32, .reach = 14}},
      {.dimmer = 0.08,
       .minValue = 0.84,
       .minSaturation = 0.58,
       .taste =
           {.strong = 0.24, .bright = 0.26, .pure = 0.24, .near = 0.26, .hue = 0.08, .reach = 12}},
  };
  const PaletteFamily family = YellowGreensOf(palette.bins);
  if (!NeedsGrading(family, palette.bins)) return false;

  const Corridor corridor(family.minHue, family.maxHue, family.maxValue);
  std::vector<int> picks;
  for (const CorridorStep& step : kFirstLook) {
    // `picks` is both the result and the list of bins already taken, so every step avoids those
    // before it.
    picks.push_back(corridor.Find(sources, step, picks));
    if (picks.back() < 0) return false;
  }
  // The slot's own first pick is left out of `used`, so it can win again. It also stays when the
  // stricter look finds nothing.
  const auto placeAgain = [&](int slot, const std::vector<int>& used) {
    const int found = corridor.Find(sources, kSecondLook[slot], used);
    return found < 0 ? picks[slot] : found;
  };
  const int first = placeAgain(0, {picks[1], picks[2], picks[3], picks[4]});
  const int second = placeAgain(1, {first, picks[2], picks[3], picks[4]});
  const int third = placeAgain(2, {first, picks[1], picks[3], picks[4]});
  const int steps[] = {first, second, third, picks[3], picks[4]};
  for (int i = 0; i < 5; ++i) Replace(palette, i, sources[steps[i]]);
  return true;
}

void BrightenTail(PickedPalette& palette, const Bins& sources) {
  constexpr Taste kTail = {
      .strong = 0.16, .bright = 0.46, .pale = 0.14, .near = 0.24, .hue = 84.0 / 360, .reach = 28};
  // Only a last colour darker than 0.55 is replaced, and it stays if the picture has no pale
  // yellow-green.
  if (palette.bins[4].v >= 0.55) return;
  const int tail = ArgmaxUnusedBin(sources, IsPaleYellowGreenBin, kTail);
  if (tail >= 0) Replace(palette, 4, sources[tail]);
}

}  // namespace

void RepresentDominantFamily(PickedPalette& palette, const Bins& sources) {
  // The steps below write to fixed slots 0 to 4, so a palette of another size is left alone.
  if (palette.colors.size() != 5 || !IsFullOfYellowGreens(sources)) return;
  if (CompleteCoolStart(palette, sources) || GradeFamily(palette, sources)) return;
  BrightenTail(palette, sources);
}

}  // namespace hue_reverse

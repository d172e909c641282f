/*
 * Gives the five places of a palette their roles and brings the colours into a matching order.
 * Both reorder functions work out the old place of each colour and leave the move to Arrange; when
 * they return false, the palette is unchanged. ReorderSplitTail also marks the fourth place as
 * Accent, and RepresentRoleSource later recolours that place from the bin behind it or from a
 * purer one nearby.
 */
#include <algorithm>
#include <array>
#include <optional>

#include "color/hue.h"
#include "color/rgb.h"
#include "palette/greedy_picker.h"
#include "reverse/hue_classes.h"
#include "reverse/refinements.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

// The old place of each of the five colours.
using Arrangement = std::array<int, 5>;

// order[i] is the old place of what goes to place i, hence the copy. Colours and bins move
// together; roles stay, as they belong to places.
void Arrange(PickedPalette& palette, const Arrangement& order) {
  const PickedPalette old = palette;
  for (size_t i = 0; i < order.size(); ++i) {
    palette.colors[i] = old.colors[order[i]];
    palette.bins[i] = old.bins[order[i]];
  }
}

}  // namespace

PaletteRoles DefaultPaletteRoles(size_t count) {
  using enum PaletteRole;
  if (count == 5) return {FirstEnd, FirstStep, Middle, LastStep, LastEnd};
  return PaletteRoles(count, None);
}

bool ReorderStructuredCoolFirst(PickedPalette& palette, const SourceSummary& sources) {
  const Bins& bins = palette.bins;
  if (bins.size() != 5) return false;
  for (int i = 0; i < 5; ++i) {
    if (IsWarmHue(bins[i].h) != (i < 3)) return false;
  }
  const SelectionSupport support = ComputeSelectionSupport(bins, sources);
  if (support.significant_regions < 3 || support.source_hue_span < 0.32 ||
      support.bridge_validity < 0.55) {
    return false;
  }

  std::array<int, 2> cool = {3, 4};
  std::array<int, 3> warm = {0, 1, 2};
  const auto warmKey = [&](int i) { return WarmHueKey(bins[i]); };
  std::stable_sort(cool.begin(), cool.end(), [&](int a, int b) { return bins[a].h < bins[b].h; });
  // The warm colour nearest to magenta is the bridge, then it goes back from yellow.
  std::stable_sort(warm.begin(), warm.end(), [&](int a, int b) { return warmKey(a) < warmKey(b); });
  // With warm keys 5, 9 and 2 at places 0, 1 and 2, the first sort gives 2, 0, 1. This one leaves
  // the bridge in front and turns the rest: 2, 1, 0.
  std::stable_sort(warm.begin() + 1, warm.end(),
                   [&](int a, int b) { return warmKey(a) > warmKey(b); });
  PrintExtractorTrace("structured-cool-first reorder cool=(%d,%d) bridge=%d warm=(%d,%d)", cool[0],
                      cool[1], warm[0], warm[1], warm[2]);
  Arrange(palette, {cool[0], cool[1], warm[0], warm[1], warm[2]});
  return true;
}

namespace {

// The places of the colours that a split tail is made of.
struct SplitTail {
  std::vector<int> cool;
  std::vector<int> otherWarm;
  std::optional<int> softRed, orange, yellow;
};

void Classify(const WeightedRgb& color, int place, SplitTail& tail) {
  const Hsv hsv = hue_recovered::RgbToHsv(color);
  const double hue = HueDegrees(hsv.h);
  // The order of the tests matters: at a warm hue of 18 degrees a saturation of 0.5 makes a soft
  // red, 0.7 an orange. A second yellow, soft red or orange replaces the first, which leaves
  // ReorderSplitTail one colour short.
  if (hue >= 45 && hue <= 95 && hsv.s >= 0.22 && hsv.v >= 0.35) {
    tail.yellow = place;
  } else if (!IsWarmHue(hsv.h)) {
    tail.cool.push_back(place);
  } else if (hue <= 18 && hsv.s >= 0.20 && hsv.s <= 0.62 && hsv.v >= 0.60) {
    tail.softRed = place;
  } else if (hue >= 18 && hue <= 38 && hsv.s >= 0.45) {
    tail.orange = place;
  } else {
    tail.otherWarm.push_back(place);
  }
}

// Lets the next of the other warm colours stand in for a missing one.
void FillIn(std::optional<int>& missing, std::vector<int>& otherWarm) {
  if (missing || otherWarm.empty()) return;
  missing = otherWarm.front();
  otherWarm.erase(otherWarm.begin());
}

double Depth(const WeightedRgb& color) {
  const Hsv hsv = hue_recovered::RgbToHsv(color);
  // Saturation counts most: 0.8 with value 0.6 gives 0.66, and 0.4 with value 0.9 gives 0.31,
  // before the small share of blue.
  return 0.22 * (1 - hsv.v) + 0.72 * hsv.s + 0.06 * color.blue;
}

}  // namespace

bool ReorderSplitTail(PickedPalette& palette) {
  const Palette& colors = palette.colors;
  if (colors.size() != 5) return false;
  SplitTail tail;
  for (int i = 0; i < 5; ++i) Classify(colors[i], i, tail);
  if (!tail.yellow || tail.cool.size() < 2) return false;
  std::stable_sort(tail.cool.begin(), tail.cool.end(),
                   [&](int a, int b) { return Depth(colors[a]) > Depth(colors[b]); });
  // Soft red is served first, so a single spare colour fills only that gap, and the palette is
  // refused if orange is missing too.
  FillIn(tail.softRed, tail.otherWarm);
  FillIn(tail.orange, tail.otherWarm);
  if (!tail.softRed || !tail.orange) return false;

  // Five different places are filled from five colours, so there are exactly two cool ones here
  // and none is lost.
  Arrange(palette, {tail.cool[0], tail.cool[1], *tail.softRed, *tail.orange, *tail.yellow});
  using enum PaletteRole;
  palette.roles = {FirstEnd, FirstStep, Middle, Accent, LastEnd};
  return true;
}

namespace {

using hue_palette::HueDistance;

// Some of the way from a colour to a more vivid one.
Hsv Towards(const Hsv& from, const Hsv& to, double t) {
  return {hue_recovered::LerpTurn(from.h, to.h, t), (1 - t) * from.s + t * to.s,
          (1 - t) * from.v + t * to.v};
}

bool IsVividOrange(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  return hue >= 16 && hue <= 34 && bin.s >= 0.68 && bin.v >= 0.9;
}

bool HasMoreVividPeak(const Bin& bin) {
  const double hue = HueDegrees(bin.peakH);
  return hue >= 14 && hue <= 32 && bin.peakS >= bin.s + 0.03 && bin.peakV >= bin.v - 0.01;
}

// A purer orange of the picture close to the accent; -1 without one.
int FindPurerOrange(const Bin& accent, const Bins& sources) {
  // The floor keeps the limit above 0, so a bin with a score of 0 can't qualify.
  const double enough = 0.18 * std::max(BaseBinScore(accent), 1e-12);
  return ArgmaxUnusedBin(
      sources,
      [&](const Bin& bin) {
        const double hue = HueDegrees(bin.h);
        return hue >= 14 && hue <= 34 && HueDistance(bin.h, accent.h) <= 0.05 &&
               accent.s <= bin.s + 0.01 && accent.v <= bin.v + 0.03 && BaseBinScore(bin) >= enough;
      },
      [&](const Bin& bin) {
        return 0.55 * BaseBinScore(bin) + 0.26 * bin.s + 0.14 * bin.v -
               0.6 * HueDistance(bin.h, accent.h);
      });
}

Hsv MostVividAccent(const Bin& accent, const Bins& sources) {
  if (IsVividOrange(accent)) return accent.Color();
  if (HasMoreVividPeak(accent)) {
    // A peak purer by 0.1 and brighter by 0.2 gives 0.42 + 0.08 + 0.09 = 0.59 of the way. The
    // upper limit keeps some of the accent's own colour.
    const double t =
        0.42 + 0.8 * (accent.peakS - accent.s) + 0.45 * std::max(0.0, accent.peakV - accent.v);
    return Towards(accent.Color(), {accent.peakH, accent.peakS, accent.peakV},
                   std::clamp(t, 0.38, 0.72));
  }
  const int purer = FindPurerOrange(accent, sources);
  if (purer < 0) return accent.Color();
  const Bin& source = sources[purer];
  // Another bin pulls less than the accent's own peak may, at most 0.58. Purer by 0.2 and brighter
  // by 0.1 gives 0.44.
  const double t =
      0.3 + 0.55 * std::max(0.0, source.s - accent.s) + 0.3 * std::max(0.0, source.v - accent.v);
  return Towards(accent.Color(), source.Color(), std::clamp(t, 0.28, 0.58));
}

}  // namespace

void RepresentRoleSource(PickedPalette& palette, const Bins& sources) {
  for (size_t i = 0; i < palette.roles.size(); ++i) {
    if (palette.roles[i] != PaletteRole::Accent) continue;
    palette.colors[i] = PaletteColorOf(MostVividAccent(palette.bins[i], sources));
  }
}

}  // namespace hue_reverse

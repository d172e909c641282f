/*
 * Rebuilds a palette of five colours when nearly all of them belong to one family of hues. The
 * family sets the limits of a corridor in which head, mid, core, bridge and tail are looked for in
 * turn among the sources, each search leaving out the bins already taken. Without a head three
 * colours are mixed from the palette itself; without a mid or core the palette stays as it was; a
 * missing bridge or tail is mixed from the bins that were found.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "color/hue.h"
#include "color/rgb.h"
#include "reverse/corridor.h"
#include "reverse/refinements.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

using hue_recovered::LerpTurn;
using hue_recovered::SignedTurnDelta;
using hue_recovered::WrapUnit;

// The colours of a palette whose hues lie within 24 degrees of one of them.
struct HueFamily {
  int size = 0;
  double minHue = 0, maxHue = 0;
  double spanDegrees = 0;
  double maxValue = 0;
  double meanSaturation = 0, meanValue = 0;
};

// The hue must be that of a palette colour: it then counts itself, so the size is at least 1 and
// the means never divide by 0.
HueFamily FamilyAround(double hue, const std::array<Hsv, 5>& palette) {
  HueFamily family;
  double first = 0;
  double last = 0;
  for (const Hsv& color : palette) {
    // Signed, so that the family can reach to both sides. Each member lies within 24 degrees of
    // the hue, yet the two ends can be 48 apart.
    const double distance = SignedTurnDelta(hue, color.h);
    if (std::abs(distance) > 1.0 / 15) continue;
    ++family.size;
    first = std::min(first, distance);
    last = std::max(last, distance);
    family.maxValue = std::max(family.maxValue, color.v);
    family.meanSaturation += color.s;
    family.meanValue += color.v;
  }
  family.meanSaturation /= family.size;
  family.meanValue /= family.size;
  // Wrapping can put the minimum above the maximum: hues of 350 and 10 degrees around 0 give 0.972
  // and 0.028, with a span of 20.
  family.minHue = WrapUnit(hue + first);
  family.maxHue = WrapUnit(hue + last);
  family.spanDegrees = (last - first) * 360;
  return family;
}

// The larger one; then the narrower one; then the one with the brightest colour.
bool IsBetter(const HueFamily& a, const HueFamily& b) {
  // Spans this close are taken for equal, so that rounding does not decide before the brightness
  // is asked.
  constexpr double kEqual = 1e-6;
  if (a.size != b.size) return a.size > b.size;
  const double narrower = b.spanDegrees - a.spanDegrees;
  return narrower > kEqual || (std::abs(narrower) <= kEqual && a.maxValue > b.maxValue);
}

HueFamily LargestFamily(const std::array<Hsv, 5>& palette) {
  // Starts with size 0, so the first real family always replaces it. Later ones must be better; on
  // a full tie the family of the earlier colour stays.
  HueFamily best;
  for (const Hsv& color : palette) {
    const HueFamily family = FamilyAround(color.h, palette);
    if (IsBetter(family, best)) best = family;
  }
  return best;
}

// Nearly all of the palette is one family, whose brightest colour outshines the ends.
bool NeedsCompletion(const HueFamily& family, const std::array<Hsv, 5>& palette) {
  if (family.size < 4 || family.spanDegrees < 10 || family.spanDegrees > 48 ||
      family.meanSaturation < 0.24 || family.meanValue < 0.58) {
    return false;
  }
  // The places matter here: 0 is the head, 3 the bridge and 4 the tail. With a brightest value of
  // 0.95 a head of 0.84 is weak, one of 0.86 is not.
  const bool weakHead = family.maxValue > palette[0].v + 0.10;
  const bool weakTail = family.maxValue > palette[4].v + 0.10;
  const bool weakBridge = family.maxValue > palette[3].v + 0.08 && palette[3].s > 0.55;
  // A weak bridge is reason enough by itself, while a weak head and a weak tail count only
  // together.
  if (!weakBridge && !(weakHead && weakTail)) return false;
  PrintExtractorTrace(
      "picked-corridor trigger family=%d weak_head=%d weak_bridge=%d weak_tail=%d "
      "structural_gap=%d min_h=%.1f max_h=%.1f max_v=%.3f span=%.1f avg_s=%.3f avg_v=%.3f",
      family.size, weakHead, weakBridge, weakTail, 1, family.minHue * 360, family.maxHue * 360,
      family.maxValue, family.spanDegrees, family.meanSaturation, family.meanValue);
  return true;
}

// The five steps through a family. The head may also be any bright colour of it.
constexpr CorridorStep kHead = {
    .from = 0.34,
    .dimmer = 0.14,
    .minValue = 0.80,
    .minSaturation = 0.34,
    .maxSaturation = 0.72,
    .taste = {
        .strong = 0.10, .bright = 0.28, .pure = 0.28, .near = 0.34, .hue = 0.44, .reach = 14}};
// Drops the hue limit and the upper saturation limit of kHead and asks for less saturation. The
// weights of this taste add up to 1, as they do in the other steps.
constexpr CorridorStep kAnyHead = {
    .dimmer = 0.14,
    .minValue = 0.80,
    .minSaturation = 0.26,
    .taste = {
        .strong = 0.16, .bright = 0.34, .pure = 0.22, .near = 0.28, .hue = 0.44, .reach = 18}};
// In a corridor from 0.10 to 0.20 this looks no higher than hue 0.124 and likes 0.11 best.
constexpr CorridorStep kMid = {
    .to = 0.24,
    .dimmer = 0.08,
    .minValue = 0.84,
    .minSaturation = 0.58,
    .taste = {
        .strong = 0.16, .bright = 0.34, .pure = 0.22, .near = 0.28, .hue = 0.10, .reach = 12}};
// Each limit is looser than in kMid, so a bin fit for the mid would fit here as well. The mid is
// therefore taken first and kept out of this search.
constexpr CorridorStep kCore = {
    .to = 0.30,
    .dimmer = 0.12,
    .minValue = 0.78,
    .minSaturation = 0.46,
    .taste = {
        .strong = 0.16, .bright = 0.20, .pure = 0.28, .near = 0.36, .hue = 0.02, .reach = 12}};
// From here on paleness counts instead of purity, and saturation has an upper limit.
constexpr CorridorStep kBridge = {
    .from = 0.10,
    .to = 0.42,
    .dimmer = 0.12,
    .minValue = 0.82,
    .minSaturation = 0.18,
    .maxSaturation = 0.58,
    .taste = {
        .strong = 0.14, .bright = 0.42, .pale = 0.18, .near = 0.26, .hue = 0.22, .reach = 14}};
// The favourite hue is the far end of the corridor, and the lower part of it is left out.
constexpr CorridorStep kTail = {
    .from = 0.52,
    .dimmer = 0.12,
    .minValue = 0.80,
    .minSaturation = 0.10,
    .maxSaturation = 0.40,
    .taste = {.strong = 0.10, .bright = 0.38, .pale = 0.22, .near = 0.30, .hue = 1.0, .reach = 16}};

// Without a head in the picture the ends are mixed from the palette's own colours.
void MixEnds(PickedPalette& palette, const std::array<Hsv, 5>& p) {
  // Reads the old colours from `p`, never from the palette that is being changed. With saturations
  // of 0.20 in the last colour and 0.70 in the third, the head gets max(0.50, 0.60) = 0.60.
  const Hsv head = {LerpTurn(p[4].h, p[2].h, 0.10),
                    std::clamp(std::max(p[4].s + 0.30, p[2].s - 0.10), 0.58, 0.78),
                    std::clamp(std::max(p[4].v + 0.12, p[2].v + 0.02), 0.92, 0.98)};
  const Hsv bridge = {LerpTurn(p[2].h, p[4].h, 0.56),
                      std::clamp(0.42 * p[2].s + 0.58 * p[4].s - 0.06, 0.34, 0.62),
                      std::clamp(std::max(p[4].v + 0.08, p[1].v + 0.05), 0.88, 0.98)};
  // Built from the head and bridge just mixed, so it has to come after them. Saturations of 0.50
  // and 0.60 give 0.424, which is cut to 0.42.
  const Hsv tail = {LerpTurn(bridge.h, head.h, 0.72),
                    std::clamp(0.76 * bridge.s + 0.24 * head.s - 0.10, 0.22, 0.42),
                    std::clamp(std::max(head.v + 0.01, bridge.v + 0.06), 0.92, 0.98)};
  // Colours 1 and 2 stay, and so do all the bins of the palette.
  palette.colors[0] = PaletteColorOf(head);
  palette.colors[3] = PaletteColorOf(bridge);
  palette.colors[4] = PaletteColorOf(tail);
  PrintExtractorTrace(
      "picked-corridor palette-fallback synthetic_head=1 synthetic_bridge=1 synthetic_tail=1");
}

Hsv MixBridge(const Bin& head, const Bin& mid, const Bin& core) {
  // The hue lies about halfway from core to head. Saturations of 0.60 in the core and 0.70 in the
  // mid give 0.288 + 0.364 - 0.16 = 0.492.
  return {LerpTurn(core.h, head.h, 0.52),
          std::clamp(0.48 * core.s + 0.52 * mid.s - 0.16, 0.24, 0.58),
          std::clamp(std::max({mid.v + 0.05, core.v + 0.02, 0.88}), 0.86, 0.98)};
}

// Takes the bridge as a colour, not a bin, because it may itself be a mixture.
Hsv MixTail(const Bin& head, const Hsv& bridge) {
  return {LerpTurn(bridge.h, head.h, 0.82),
          std::clamp(0.70 * bridge.s + 0.30 * head.s - 0.10, 0.18, 0.42),
          std::clamp(std::max({bridge.v + 0.10, head.v + 0.02, 0.92}), 0.90, 0.98)};
}

// The bins of the five steps: those of the last two may be missing.
struct Steps {
  int head = -1, mid = -1, core = -1, bridge = -1, tail = -1;
};

// False when the corridor cannot be built.
bool FindSteps(const Corridor& corridor, const Bins& sources, Steps& found) {
  // The head must have been found by the caller; it is the first bin kept out of the searches.
  found.mid = corridor.Find(sources, kMid, {found.head});
  if (found.mid < 0) {
    PrintExtractorTrace("picked-corridor mid-miss head=%d mid_h=%.1f", found.head,
                        corridor.At(kMid.taste.hue) * 360);
    return false;
  }
  found.core = corridor.Find(sources, kCore, {found.head, found.mid});
  if (found.core < 0) {
    PrintExtractorTrace("picked-corridor core-miss head=%d mid=%d core_h=%.1f", found.head,
                        found.mid, corridor.At(kCore.taste.hue) * 360);
    return false;
  }
  found.bridge = corridor.Find(sources, kBridge, {found.head, found.mid, found.core});
  // Only traced: Complete mixes a bridge, and likewise a tail, when the place is -1.
  if (found.bridge < 0) {
    PrintExtractorTrace("picked-corridor bridge-miss head=%d mid=%d core=%d pale_h=%.1f",
                        found.head, found.mid, found.core, corridor.At(kBridge.taste.hue) * 360);
  }
  // A missing bridge adds -1 to the list, which is no bin's place and so keeps none out.
  found.tail = corridor.Find(sources, kTail, {found.head, found.mid, found.core, found.bridge});
  if (found.tail < 0) {
    PrintExtractorTrace("picked-corridor tail-miss head=%d mid=%d core=%d bridge=%d high_h=%.1f",
                        found.head, found.mid, found.core, found.bridge,
                        corridor.At(kTail.taste.hue) * 360);
  }
  return true;
}

// Head, mid and core must be real places. Mid and core go into the palette as they are; the other
// three colours are shaped from all five steps.
void Complete(PickedPalette& palette, const Steps& found, const Bins& sources) {
  const Bin& head = sources[found.head];
  const Bin& mid = sources[found.mid];
  const Bin& core = sources[found.core];
  // The bridge has to be settled before the tail, which may be mixed from it.
  const Hsv bridge = found.bridge >= 0 ? sources[found.bridge].Color() : MixBridge(head, mid, core);
  const Hsv tail = found.tail >= 0 ? sources[found.tail].Color() : MixTail(head, bridge);

  // Takes the strongest claim, then cuts it to the range. Saturations of 0.40 in the head, 0.70 in
  // the mid and 0.25 in the tail claim 0.50, 0.64 and 0.43, so 0.64 is used.
  const Hsv first = {LerpTurn(head.h, tail.h, 0.34),
                     std::clamp(std::max({head.s + 0.10, mid.s - 0.06, tail.s + 0.18}), 0.46, 0.74),
                     std::clamp(std::max({head.v + 0.07, mid.v, bridge.v + 0.03}), 0.87, 0.96)};
  // For saturations of 0.30 in the bridge, 0.20 in the tail and 0.60 in the core, the claims are
  // 0.42 and 0.3 * 0.46 + 0.34 = 0.478; the second one wins.
  const Hsv fourth = {
      LerpTurn(bridge.h, core.h, 0.26),
      std::clamp(std::max(bridge.s + 0.12, 0.3 * (0.35 * tail.s + 0.65 * core.s) + 0.34), 0.34,
                 0.52),
      std::clamp(std::max({bridge.v + 0.09, tail.v + 0.03, 0.89}), 0.89, 0.97)};
  const Hsv last = {
      LerpTurn(tail.h, head.h, 0.22),
      std::clamp(std::max({tail.s + 0.10, bridge.s - 0.02, 0.28}), 0.28, 0.42),
      std::clamp(std::max({tail.v + 0.11, bridge.v + 0.08, head.v + 0.05}), 0.90, 0.98)};
  PrintExtractorTrace(
      "picked-corridor picks head=%d mid=%d core=%d bridge=%d tail=%d synthetic_bridge=%d "
      "synthetic_tail=%d",
      found.head, found.mid, found.core, found.bridge, found.tail, found.bridge < 0,
      found.tail < 0);

  palette.colors = {PaletteColorOf(first), PaletteColorOf(mid.Color()),
                    PaletteColorOf(core.Color()), PaletteColorOf(fourth), PaletteColorOf(last)};
  // The bins record the sources as found, so at places 0, 3 and 4 they can differ from the shaped
  // colours. Where a bridge or tail was mixed, the earlier bin stays.
  palette.bins[0] = head;
  palette.bins[1] = mid;
  palette.bins[2] = core;
  if (found.bridge >= 0) palette.bins[3] = sources[found.bridge];
  if (found.tail >= 0) palette.bins[4] = sources[found.tail];
}

}  // namespace

void CompletePickedCorridor(PickedPalette& palette, const Bins& sources) {
  if (palette.colors.size() != 5) return;
  std::array<Hsv, 5> colors;
  // A copy in HSV, which keeps the old colours readable while the palette is rewritten.
  std::transform(palette.colors.begin(), palette.colors.end(), colors.begin(),
                 [](const WeightedRgb& color) { return hue_recovered::RgbToHsv(color); });
  const HueFamily family = LargestFamily(colors);
  if (!NeedsCompletion(family, colors)) return;

  const Corridor corridor(family.minHue, family.maxHue, family.maxValue);
  Steps found;
  found.head = corridor.Find(sources, kHead, {});
  // The wider search runs only after the strict one has failed, so a head that fits kHead wins
  // even if another bin would score higher under kAnyHead.
  if (found.head < 0) found.head = corridor.Find(sources, kAnyHead, {});
  if (found.head < 0) {
    PrintExtractorTrace("picked-corridor head-miss corridor min_h=%.1f max_h=%.1f high_h=%.1f",
                        family.minHue * 360, family.maxHue * 360,
                        corridor.At(kHead.taste.hue) * 360);
    // A family that straddles red ends up here as well, since its corridor finds no head.
    MixEnds(palette, colors);
  } else if (FindSteps(corridor, sources, found)) {
    Complete(palette, found, sources);
  }
}

}  // namespace hue_reverse

/*
 * Repairs selections of exactly five bins that jump between distant hues. One function overwrites
 * a vivid red with a yellow source when reds and cool colours meet without a yellow; the other
 * rebuilds the selection as two blues, a pale warm source and two greens. Both check all their
 * conditions before they write, so a selection is either left as it was or still has five bins.
 */
#include <algorithm>
#include <cmath>

#include "palette/greedy_picker.h"
#include "reverse/hue_classes.h"
#include "reverse/refinements.h"
#include "reverse/trace.h"

namespace hue_reverse {
namespace {

using hue_palette::HueDistance;

// Red lies on both sides of 0 degrees, hence the two ends: 350 and 20 are red, 36 is not.
bool IsRed(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  return hue <= 35 || hue >= 340;
}

// A vivid red. Soft reds and oranges stay.
bool MayGiveWayToYellow(const Bin& bin) {
  const double hue = HueDegrees(bin.h);
  // At hue 10 and value 0.7, a saturation of 0.5 makes a soft red that stays, while 0.8 may give
  // way. Hues from 340 up are never soft here.
  const bool softRed = hue <= 18 && bin.s >= 0.28 && bin.s <= 0.62 && bin.v >= 0.65;
  const bool orange = hue >= 18 && hue <= 38 && bin.s >= 0.45;
  return (hue <= 18 || hue >= 340) && !softRed && !orange;
}

}  // namespace

void InsertYellowBridge(Bins& selection, const Bins& sources) {
  if (selection.size() != 5) return;
  if (std::any_of(selection.begin(), selection.end(), IsYellowBin)) return;
  const auto cool = std::count_if(selection.begin(), selection.end(),
                                  [](const Bin& bin) { return !IsWarmHue(bin.h); });
  const auto red = std::count_if(selection.begin(), selection.end(), IsRed);
  if (cool < 2 || red < 2) return;

  const double enough = 0.14 * LargestBaseScore(sources);
  const int yellow = ArgmaxUnusedBin(
      sources,
      [&](const Bin& bin) {
        // If every source scores 0, `enough` is 0 too and the first comparison would let any
        // yellow through; the second one stops that.
        return IsYellowBin(bin) && BaseBinScore(bin) >= enough && BaseBinScore(bin) > 0;
      },
      BaseBinScore);
  // Reds just above 0 degrees go before those just below 360.
  const int target = ArgmaxUnusedBin(selection, MayGiveWayToYellow, [](const Bin& bin) {
    // The last term gives 0.294 for a hue of 0.02 but 0.009 for 0.97.
    return 0.45 * bin.v + 0.75 * bin.s + 0.30 * std::max(1 - bin.h, 0.0);
  });
  // Two reds do not guarantee a target: soft reds count as red above, yet they may not give way.
  if (yellow >= 0 && target >= 0) selection[target] = sources[yellow];
}

namespace {

double NearestHue(const Bins& group, const Bin& bin) {
  // An empty group leaves this at 1.
  double nearest = 1;
  for (const Bin& other : group) nearest = std::min(nearest, HueDistance(other.h, bin.h));
  return nearest;
}

// The orders below take near things for equal, which std::sort does not allow.
template <typename GoesBefore>
void SortByInsertion(Bins& bins, GoesBefore goesBefore) {
  for (size_t i = 1; i < bins.size(); ++i) {
    size_t place = i;
    // Testing the front first is what keeps the loop below inside the list: if the bin does not go
    // before the front, the loop stops at place 1 at the latest.
    if (goesBefore(bins[i], bins.front())) {
      place = 0;
    } else {
      while (goesBefore(bins[i], bins[place - 1])) --place;
    }
    std::rotate(bins.begin() + place, bins.begin() + i, bins.begin() + i + 1);
  }
}

// The darker blue first; of equally dark ones the purer.
bool IsDeeperBlue(const Bin& a, const Bin& b) {
  // Values of 0.500, 0.515 and 0.530 show why this is no strict order: each neighbour pair counts
  // as equal, the outer pair does not.
  return std::abs(a.v - b.v) > 0.02 ? a.v < b.v : a.s > b.s;
}

// The place of a pale warm source between the groups; -1 without one.
int FindObservedBridge(const Bins& blues, const Bins& greens, const Bins& sources) {
  const double largest = LargestBaseScore(sources);
  // With no score to compare against, 0.035 of it would be no threshold at all.
  if (largest <= 1e-12) return -1;
  return ArgmaxUnusedBin(
      sources,
      [&](const Bin& bin) {
        return IsPaleWarmBin(bin) && BaseBinScore(bin) >= 0.035 * largest && bin.count >= 8 &&
               NearestHue(blues, bin) >= 0.18 && NearestHue(greens, bin) >= 0.04;
      },
      [&](const Bin& bin) {
        // The base score is nudged by small extras. Saturation counts most at 0.28, and the hue
        // distances add at most 0.018 and 0.004, so being farther away than 0.30 or 0.10 gains
        // nothing.
        return BaseBinScore(bin) + 0.03 * bin.v + 0.02 * (1 - std::abs(bin.s - 0.28)) +
               0.06 * std::min(NearestHue(blues, bin), 0.30) +
               0.04 * std::min(NearestHue(greens, bin), 0.10);
      });
}

bool LacksBridge(const SelectionSupport& support) {
  return support.significant_regions == 2 && support.source_hue_span >= 0.28 &&
         support.endpoint_validity >= 0.75 && support.bridge_validity < 0.10;
}

}  // namespace

void RefineObservedBridge(Bins& selection, const SourceSummary& sources) {
  if (selection.size() != 5 || ContainsPaleWarmBin(selection)) return;
  const SelectionSupport support = ComputeSelectionSupport(selection, sources);
  if (!LacksBridge(support)) return;

  Bins blues;
  Bins greens;
  for (const Bin& bin : selection) {
    // Blue is asked first, so a bin that passed both tests would count as blue.
    if (IsCoolBlueBin(bin)) {
      blues.push_back(bin);
    } else if (IsYellowGreenBin(bin)) {
      greens.push_back(bin);
    }
  }
  // Of five bins this lets through exactly two blues and three greens; a single bin of another
  // kind ends the attempt.
  if (blues.size() < 2 || greens.size() < 3) return;
  const int found = FindObservedBridge(blues, greens, sources.AllBins());
  if (found < 0) return;

  const Bin& bridge = sources.AllBins()[found];
  SortByInsertion(blues, IsDeeperBlue);
  // Puts the green farthest from the bridge first; hue distances within 0.01 of each other are
  // settled by the higher base score.
  SortByInsertion(greens, [&](const Bin& a, const Bin& b) {
    const double farther = HueDistance(a.h, bridge.h) - HueDistance(b.h, bridge.h);
    return std::abs(farther) > 0.01 ? farther > 0 : BaseBinScore(a) > BaseBinScore(b);
  });
  PrintExtractorTrace(
      "observed-bridge chosen index=%d hsv=(%.1f, %.3f, %.3f) base=%.6f endpoint=%.6f bridge=%.6f",
      found, HueDegrees(bridge.h), bridge.s, bridge.v, BaseBinScore(bridge),
      support.endpoint_validity, support.bridge_validity);
  // The greens go in backwards, so that the hues move away from the bridge towards the end. The
  // third green, last in that order, is dropped to make room.
  selection = {blues[0], blues[1], bridge, greens[1], greens[0]};
}

}  // namespace hue_reverse

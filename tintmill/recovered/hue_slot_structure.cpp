/*
 * Describes how the pixels of each hue are spread over saturation and value.
 * FindComponentStructure flood-fills the plane of one hue after another through SlotPlane, keeps
 * the share of the largest patch and turns it into a regime. ClassifySplitPressure stands apart:
 * it takes slots whose scores have already been summed and judges the ratio of those scores.
 */
#include "recovered/hue_slot_structure.h"

#include <cstdint>

namespace hue_recovered {
namespace {

// One patch of neighbouring bins.
struct Patch {
  int32_t bins = 0;
  int64_t pixels = 0;
};

// Serves one call of Patches, as visited_ is not cleared afterwards.
class SlotPlane {
 public:
  SlotPlane(const Bins& bins, const HistogramGrid& grid, int32_t hue)
      : bins_(bins),
        grid_(grid),
        hue_(hue),
        visited_(size_t(grid.saturationBins) * grid.valueBins) {}

  std::vector<Patch> Patches() {
    std::vector<Patch> patches;
    for (int32_t value = 0; value < grid_.valueBins; ++value) {
      for (int32_t saturation = 0; saturation < grid_.saturationBins; ++saturation) {
        Patch patch;
        // Empty and already visited cells leave the patch at zero bins, and it is dropped.
        Grow(saturation, value, patch);
        if (patch.bins > 0) patches.push_back(patch);
      }
    }
    return patches;
  }

 private:
  void Grow(int32_t saturation, int32_t value, Patch& patch) {
    // A list in place of recursion, so a large patch does not deepen the call stack. Cells are
    // checked when they come off, so neighbours may go on out of range or twice. Diagonal contact
    // does not join patches.
    std::vector<std::pair<int32_t, int32_t>> open{{saturation, value}};
    while (!open.empty()) {
      const auto [s, v] = open.back();
      open.pop_back();
      if (s < 0 || v < 0 || s >= grid_.saturationBins || v >= grid_.valueBins) continue;
      const int32_t count = bins_[grid_.Cell(hue_, s, v)].count;
      const size_t place = size_t(v) * grid_.saturationBins + s;
      if (count == 0 || visited_[place]) continue;
      visited_[place] = true;
      ++patch.bins;
      patch.pixels += count;
      open.insert(open.end(), {{s - 1, v}, {s + 1, v}, {s, v - 1}, {s, v + 1}});
    }
  }

  const Bins& bins_;
  const HistogramGrid& grid_;
  const int32_t hue_;
  std::vector<bool> visited_;
};

ComponentRegime RegimeOf(const ComponentStructureSlot& slot, const BinSettings& settings) {
  // A hue without pixels lands here too, although its share is 0.
  if (slot.componentCount < 2 || slot.largestComponentShare >= settings.coherentShare) {
    return ComponentRegime::kCoherent;
  }
  return slot.largestComponentShare >= settings.mixedShare ? ComponentRegime::kMixed
                                                           : ComponentRegime::kFragmented;
}

}  // namespace

std::vector<ComponentStructureSlot> FindComponentStructure(const Bins& bins,
                                                           const BinSettings& settings) {
  std::vector<ComponentStructureSlot> slots(settings.grid.hueBins);
  for (int32_t hue = 0; hue < settings.grid.hueBins; ++hue) {
    ComponentStructureSlot& slot = slots[hue];
    int64_t pixels = 0;
    Patch largest;
    for (const Patch& patch : SlotPlane(bins, settings.grid, hue).Patches()) {
      ++slot.componentCount;
      slot.occupiedSubBins += patch.bins;
      pixels += patch.pixels;
      if (patch.pixels > largest.pixels) largest = patch;
    }
    slot.largestComponentBins = largest.bins;
    // Patches of 60, 30 and 10 pixels give 0.6, which leaves 0.4 for fragmentedShare.
    slot.largestComponentShare = pixels == 0 ? 0 : double(largest.pixels) / pixels;
    slot.fragmentedShare = 1 - slot.largestComponentShare;
    slot.regime = RegimeOf(slot, settings);
  }
  return slots;
}

void ClassifySplitPressure(std::vector<SplitPressureSlot>& slots, const BinSettings& settings) {
  for (SplitPressureSlot& slot : slots) {
    // A positive epsilon keeps the quotient finite when there is no variation. With 0.5, a
    // boundary score of 3 and a variation score of 1 give 2.
    slot.slotPressureIndex =
        slot.rawBoundaryScore / (settings.splitPressureEpsilon + slot.rawVariationScore);
    slot.regime = slot.slotPressureIndex >= settings.brokenMinIndex   ? SplitRegime::kBroken
                  : slot.slotPressureIndex >= settings.stableMaxIndex ? SplitRegime::kMid
                                                                      : SplitRegime::kStable;
  }
}

}  // namespace hue_recovered

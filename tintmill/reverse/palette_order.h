#pragma once

#include <cstdint>

#include "palette/path_sorter.h"
#include "reverse/records.h"
#include "reverse/refinements.h"

// The order of a palette: neighbours look alike, no step cuts across the whites, and the end with
// the heavier colours comes first.
namespace hue_reverse {

constexpr hue_palette::PathOptions kPathOptions = {.closeLoop = true, .fullIntensity = true};

// A path with what is told about it in traces and in the debug file.
struct PaletteOrder {
  hue_palette::PathOrder path;
  double totalCost = 0;
  double maxEdgeCost = 0;
  double minEdgeCost = 0;
  double endpointCost = 0;  // Between both ends.
  bool directionReversed = false;
  int32_t warmCount = 0;
  int32_t coolCount = 0;
  bool hasYellowGreenBridge = false;
  bool frontWarm = false;
  bool backWarm = false;
  bool warmCoolReversed = false;
  std::vector<int> finalPath;
};

// With `warmCoolTailCheck` a mostly warm palette doesn't begin with its few cool colours.
PaletteOrder OrderPalette(const Palette& colors, bool warmCoolTailCheck = false);

// Puts the colours and their bins into the order.
void ApplyPaletteSort(PickedPalette& palette);

// One colour for each bin, weighted by how often it occurs.
Palette BinsToPaletteColors(const Bins& bins, const ExtractorParams& params);

// High when both ends of the best path lie far apart, compared with its steps.
double PathLoopScore(const Bins& bins, const ExtractorParams& params, int paletteSize);

}  // namespace hue_reverse

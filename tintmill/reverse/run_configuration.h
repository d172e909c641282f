#pragma once

#include <string>

#include "reverse/records.h"

namespace hue_reverse {

// Which stages one extraction runs.
struct WrapperSettings {
  std::string mode;
  // The short road: greedy picks and nothing that refines them.
  bool strictSo = false;
  bool disableDominantFamilyRep = false;
  bool disableSplitTailReorder = false;
  bool disableRoleSourceRep = false;
  bool disableCorridorCompletion = false;
  bool disableLightRemap = false;
  bool disablePathSelection = false;
  bool disableStructuredSelection = false;
  bool disableBridgeRefine = false;
  bool disableSplitSourceSelection = false;
  // Every colour at full brightness.
  bool normaliseToWhite = false;
  // Look for the strong pixels of a cell and for its bright part.
  bool salient = false;
  bool flatten = false;
  bool shvAxis = false;
  // Leave out pale pixels instead of dark ones.
  bool saturationGate = false;
};

// Reads the environment and sets the numbers that it overrides in `params`.
WrapperSettings ReadWrapperSettings(ExtractorParams& params);

}  // namespace hue_reverse

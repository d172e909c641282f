/*
 * Gathers the extractor's parameters and environment switches into one BinSettings, so that later
 * stages can read plain fields. FromEnvironment reads the strict switch first because layout,
 * growth and bias depend on it, then the remaining switches, then the numbers with their limits.
 * Gate is used afterwards to turn a threshold into the test that pixels have to pass.
 */
#include "recovered/bin_settings.h"

#include <algorithm>

#include "recovered/environment.h"

namespace hue_recovered {
namespace {

// The first layout that applies wins: the fixed one, the two guesses, then the parameters, raised
// to at least one bin each way. A hue override of 1 or more replaces the number of hues in any of
// them, so the fixed grid with an override of 32 becomes 32, 10, 4.
HistogramGrid GridFor(const ExtractorParams& params, bool fixedLayout, bool strict) {
  const bool dimensionGuess = !strict && IsSwitchedOn("HUE_RECOVERED_USE_NATIVE_DIMENSION_GUESS");
  const bool countGuess = IsSwitchedOn("HUE_RECOVERED_USE_NATIVE_BIN_COUNT_GUESS");
  HistogramGrid grid;
  if (fixedLayout) {
    grid = {64, 10, 4};
  } else if (dimensionGuess) {
    grid = {4, 10, 4};
  } else if (countGuess) {
    grid = {10, 4, 4};
  } else {
    grid = {std::max(params.hueBins, 1), std::max(params.satBins, 1), std::max(params.valBins, 1)};
  }
  if (params.hueBinsOverride >= 1) grid.hueBins = params.hueBinsOverride;
  return grid;
}

// The fallbacks fall with disorder: an orderly hue asks more of its bins than a scattered one.
ThresholdByRegime Thresholds(const char* orderly, const char* between, const char* disorderly) {
  return {PositiveNumberOr(orderly, 0.12), PositiveNumberOr(between, 0.08),
          PositiveNumberOr(disorderly, 0.03)};
}

// A share cannot exceed the whole, so 1.5 becomes 1.
double ShareOr(const char* variable, double fallback) {
  return std::min(PositiveNumberOr(variable, fallback), 1.0);
}

}  // namespace

BinSettings BinSettings::FromEnvironment(const ExtractorParams& params) {
  BinSettings s;
  s.strict = IsOnUnlessZero("HUE_RECOVERED_STRICT_EXTRACTOR");
  s.pickDiagnostics = IsSwitchedOn("HUE_RECOVERED_PICK_DIAGNOSTICS");

  const bool reverseLayout = IsSwitchedOn("HUE_RECOVERED_USE_REVERSE_CLUSTER_LAYOUT");
  // The reverse switch brings the strict layout, averaging and single gate, but leaves the other
  // non-strict stages available.
  const bool strictLayout = s.strict || reverseLayout;
  s.rawHueAverage = strictLayout || IsSwitchedOn("HUE_RECOVERED_USE_RAW_HUE_BIN_AVERAGE");
  s.grid = GridFor(params, strictLayout || IsSwitchedOn("HUE_RECOVERED_USE_CONSTRUCTOR_DIMENSIONS"),
                   s.strict);
  s.grid.hueFirst = strictLayout || IsSwitchedOn("HUE_RECOVERED_USE_NATIVE_BIN_FLATTEN_ORDER");
  s.singleGate = strictLayout || IsSwitchedOn("HUE_RECOVERED_USE_VALUE_CLUSTER_GATE");
  s.darkGate = !IsSwitchedOn("HUE_RECOVERED_DISABLE_DARK_GATE");

  // Strict overrules the parameters here.
  s.continuity = !s.strict && params.continuity;
  s.regionGrowing = !s.strict && params.regionGrowing;
  // These switches are kept as read even when strict is on, so code for which that matters tests
  // strict as well, as OccurrenceThreshold does.
  s.splitPressure = IsSwitchedOn("HUE_RECOVERED_ENABLE_SPLIT_PRESSURE_V1");
  s.componentStructure = IsSwitchedOn("HUE_RECOVERED_ENABLE_COMPONENT_STRUCTURE_V1");
  s.pathOwnership = IsSwitchedOn("HUE_RECOVERED_ENABLE_PATH_OWNERSHIP_V1");
  s.colorAwarePaths = IsSwitchedOn("HUE_RECOVERED_ENABLE_COLOR_AWARE_PATH_OWNERSHIP_V1");
  s.jumpMergePermission = IsSwitchedOn("HUE_RECOVERED_ENABLE_JUMP_CONTINUITY_MERGE_PERMISSION");
  s.retainHighContrastBlues =
      IsSwitchedOn("HUE_RECOVERED_ENABLE_HIGH_CONTRAST_BLUE_FORCE_RETENTION");
  s.selectionBias = !s.strict && IsSwitchedOn("HUE_RECOVERED_ENABLE_SELECTION_BIAS");
  s.ansiLocus = IsSwitchedOn("HUE_RECOVERED_USE_ANSI_BBL_CURVE");

  s.edgeContactFloor = PositiveNumberOr("HUE_RECOVERED_EDGE_GRADIENT_CONTACT_FLOOR", 0.02);
  s.lowGradient = PositiveNumberOr("HUE_RECOVERED_SELECTIVE_SAT_GRADIENT_THRESHOLD", 0.11);
  s.splitPressureHueGate = PositiveNumberOr("HUE_RECOVERED_SPLIT_PRESSURE_HUE_GATE", 0.05);
  s.splitPressureEdge = PositiveNumberOr("HUE_RECOVERED_SPLIT_PRESSURE_EDGE_THRESHOLD", 0.16);
  // Zero and negative numbers are raised to 1e-9, so the value stays positive.
  s.splitPressureEpsilon = std::max(1e-9, NumberOr("HUE_RECOVERED_SPLIT_PRESSURE_EPSILON", 0.0001));
  s.brokenMinIndex = PositiveNumberOr("HUE_RECOVERED_SPLIT_PRESSURE_BROKEN_MIN_INDEX", 1.0);
  s.stableMaxIndex = PositiveNumberOr("HUE_RECOVERED_SPLIT_PRESSURE_STABLE_MAX_INDEX", 0.3);
  s.pathSeam = PositiveNumberOr("HUE_RECOVERED_PATH_OWNERSHIP_SEAM_THRESHOLD", 0.16);
  s.coherentShare = ShareOr("HUE_RECOVERED_COMPONENT_STRUCTURE_COHERENT_SHARE", 0.92);
  s.mixedShare = ShareOr("HUE_RECOVERED_COMPONENT_STRUCTURE_MIXED_SHARE", 0.78);
  if (!s.strict) {
    // Held between 0.1 and 2: 0.05 becomes 0.1 and 3 becomes 2. The strict way keeps the default
    // of 1, which leaves thresholds alone.
    s.coolAnchorScale = std::min(
        std::max(0.1, NumberOr("HUE_RECOVERED_COOL_ANCHOR_OCCURRENCE_THRESHOLD_SCALE", 1.0)), 2.0);
  }
  s.componentThresholds = Thresholds("HUE_RECOVERED_COMPONENT_STRUCTURE_STABLE_MIN_DIFF",
                                     "HUE_RECOVERED_COMPONENT_STRUCTURE_MIXED_MIN_DIFF",
                                     "HUE_RECOVERED_COMPONENT_STRUCTURE_FRAGMENTED_MIN_DIFF");
  s.splitThresholds = Thresholds("HUE_RECOVERED_SPLIT_PRESSURE_STABLE_MIN_DIFF",
                                 "HUE_RECOVERED_SPLIT_PRESSURE_MID_MIN_DIFF",
                                 "HUE_RECOVERED_SPLIT_PRESSURE_BROKEN_MIN_DIFF");
  return s;
}

PixelGate BinSettings::Gate(double threshold, const ExtractorParams& params) const {
  // The same threshold means two things. With the single gate, 0.2 is the least brightness;
  // otherwise it is the least saturation, and the brightness limit comes from the parameters or is
  // 0 when the dark gate is off.
  if (singleGate) return {.minValue = threshold};
  return {.minValue = darkGate ? params.valueGate : 0, .minSaturation = threshold};
}

}  // namespace hue_recovered

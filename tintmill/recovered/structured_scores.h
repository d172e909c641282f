#pragma once

#include <array>

#include "recovered/extractor_records.h"

// Patterns that the pick of five colours as a whole looks out for.
namespace hue_recovered {

using FiveBins = std::array<const Bin*, 5>;

// When a soft blue is so smooth and dull that it is likely sky or haze.
struct DampenerSettings {
  double gradientSpan = 0.05;
  double gradientThreshold = 0.11;
  double shareThreshold = 0.58;
  double shareSpan = 0.18;

  static DampenerSettings FromEnvironment();
};

// How much such a blue still counts, 0.18 to 1; 1 for every other colour.
double SelectiveSaturationDampener(const Bin& bin, const PathOwnership& paths,
                                   const DampenerSettings& settings);

// What a blue will gain when it is made fit for lights.
double RemapPredictiveBlue(const Bin& bin);

// The factor of that gain, 0.22 to 1: low when blues crowd beside an orange and a cyan.
double RemapPredictiveFactor(const FiveBins& bins);

// Pale blues beside a ladder of bright ones add nothing.
double CoolLadderRedundancyPenalty(const FiveBins& bins);

// Dusty blues and cyans beside bright cool colours look dirty.
struct ComboShape {
  double maxBridge, avgMinNeighbor, maxPair;
};
double DustyBridgePenalty(const FiveBins& bins, const PathOwnership& paths,
                          const ComboShape& shape);

}  // namespace hue_recovered

#pragma once

#include <cstdint>
#include <vector>

#include "color/values.h"

// What the stages of the palette extractor hand to one another. Hues are fractions of a turn.
namespace hue_reverse {

using hue_recovered::Hsv;
using hue_recovered::WeightedRgb;
using Palette = std::vector<WeightedRgb>;

// One cell of the histogram, or its bright part. The names are also the keys of the debug file.
struct Bin {
  // The cell's place in the clustering; a bright part shares it with its cell.
  int32_t rawIndex = -1;
  // The colour that every later stage uses.
  double h = 0, s = 0, v = 0;
  double meanH = 0, meanS = 0, meanV = 0;
  // The pixel with the largest weight.
  double peakH = 0, peakS = 0, peakV = 0;
  // The mean of the pixels by weight.
  double anchorH = 0, anchorS = 0, anchorV = 0;
  // The strong pixel nearest to the anchor.
  double exemplarH = 0, exemplarS = 0, exemplarV = 0;
  // Direction of the colour in CIELUV.
  double luvHue = 0;
  uint32_t count = 0;
  bool brightSplitTriggered = false;
  // `count` as a share of the fullest cell's.
  double occurrence = 0;
  double salientOccurrence = 0;
  double importance = 0, importanceSatTerm = 0, importanceValueTerm = 0;
  double salientImportance = 0, salientImportanceSatTerm = 0, salientImportanceValueTerm = 0;
  double weightedOccurrence = 0;
  // Small for tints of white, 1 for real colours.
  double penalty = 1;
  double anchorPresence = 0;
  // How far the colour was pulled from the mean to the anchor.
  double anchorMix = 0;
  // How much brighter and purer the exemplar is than the mean.
  double brightnessGain = 0, saturationGain = 0, hueShift = 0;
  double splitSignal = 0, splitFraction = 0, splitGateVGap = 0;

  Hsv Color() const { return {h, s, v}; }
};

using Bins = std::vector<Bin>;

struct ExtractorParams {
  int32_t hueBins = 64;
  int32_t saturationBins = 10;
  int32_t valueBins = 4;
  // Darker pixels are left out.
  double darkThreshold = 0.3;
  // Rarer bins are dropped.
  double minOccurrenceThreshold = 0.002;
  double saturationExponent = 0.8;
  double valueExponent = 1.5;
  double saturationBias = 0.001;
  double valueBias = 0.0001;
  double occurrenceExponent = 0.3;
  double diffHueScale = 3.0;
  double diffHueExponent = 2.0;
  double diffSaturationExponent = 1.0;
  double diffSaturationWeight = 0.5;
  double diffValueWeight = 0.0;
  // Kelvin.
  double penaltyCctMin = 2400;
  double penaltyCctMax = 6500;
  double penaltyNearLocus = 0.1;
  double penaltyFarFromLocus = 1.0;
  // In xy.
  double penaltyDistance = 0.05;
  double penaltyExponent = 0.8;
  double weightExponent = 0.4;
};

// How far a bin is from the nearest colour picked before it.
struct DifferenceDebug {
  double score = 1.0;
  int32_t closestPickIndex = -1;
  double hueDistance = 0;
  double satDelta = 0;
  double hueTerm = 0;
  double satTerm = 0;
  double dupFactor = 1.0;
  double valueDelta = 0;
};

struct CandidateDebug {
  int32_t index = -1;
  double score = 0;
  double diff = 0;
  double familyMass = 0;
  double familyBoost = 1.0;
  double warmChainPenalty = 1.0;
  DifferenceDebug difference;
};

// One greedy pick with its best candidates, best first.
struct PickStepDebug {
  int32_t pickNumber = 0;
  int32_t bestIndex = -1;
  double bestScore = 0;
  std::vector<CandidateDebug> topCandidates;
};

// For sorting: the higher number first. What is no number comes last.
inline bool RanksBefore(double a, double b) { return a > b || (a == a && b != b); }

// What a bin weighs wherever bins are ordered by score.
double BaseBinScore(const Bin& bin);
double LargestBaseScore(const Bins& bins);

// Of weight 0.
WeightedRgb PaletteColorOf(const Hsv& color);

// The same colours from the same number of pixels, place by place.
bool SameBinSelection(const Bins& a, const Bins& b);

}  // namespace hue_reverse

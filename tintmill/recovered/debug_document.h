#pragma once

#include <string>
#include <vector>

#include "color/white_mapping.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// How a photo became a palette, step by step.
struct PhotoReport {
  ExtractionDebug extraction;
  double extractorMetric = 0;
  Palette picked;  // As the extractor left it.
  Palette afterSetMax;
  Palette afterSort;
  Palette afterRemap;
  std::vector<WeightedXyb> xybPalette;
  WhiteResult white;
};

// One line of JSON.
std::string ToJson(const PhotoReport& report);

// The gain that a blue will have from being made fit for lights.
struct RemapPrediction {
  double coolLiftWeight, targetMax, targetGain, proxyScore;
};
RemapPrediction PredictRemap(const Bin& bin);

}  // namespace hue_recovered

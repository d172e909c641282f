#pragma once

#include "palette/histogram_pass.h"
#include "recovered/extractor_params.h"

namespace hue_recovered {

using hue_palette::HistogramGrid;
using hue_palette::PixelGate;

// The lowest share of the heaviest bin that a bin needs, by how orderly its hue is.
struct ThresholdByRegime {
  double orderly, between, disorderly;
};

// How the colours of a picture are collected. The usual way, strict, leaves out most of what can be
// switched on here.
struct BinSettings {
  bool strict = true;
  bool pickDiagnostics = false;
  // Whether a bin's hue is the plain mean of its pixels; else it is their mean on the circle.
  bool rawHueAverage = true;
  HistogramGrid grid;
  bool singleGate = true;  // By brightness only.
  bool darkGate = true;

  bool continuity = false;
  bool regionGrowing = false;
  bool splitPressure = false;
  bool componentStructure = false;
  bool pathOwnership = false;
  bool colorAwarePaths = false;
  bool jumpMergePermission = false;
  bool retainHighContrastBlues = false;
  bool selectionBias = false;
  bool ansiLocus = false;

  double edgeContactFloor = 0.02;
  double lowGradient = 0.11;
  double splitPressureHueGate = 0.05;
  double splitPressureEdge = 0.16;
  double splitPressureEpsilon = 0.0001;
  double brokenMinIndex = 1.0;
  double stableMaxIndex = 0.3;
  double pathSeam = 0.16;
  double coherentShare = 0.92;
  double mixedShare = 0.78;
  double coolAnchorScale = 1.0;
  ThresholdByRegime componentThresholds{0.12, 0.08, 0.03};
  ThresholdByRegime splitThresholds{0.12, 0.08, 0.03};

  static BinSettings FromEnvironment(const ExtractorParams& params);

  // `threshold` is the one that the picture has to pass; the fallback lets everything through.
  PixelGate Gate(double threshold, const ExtractorParams& params) const;
  bool NeedsPixelMap() const { return regionGrowing || pathOwnership; }
};

}  // namespace hue_recovered

#pragma once

#include "reverse/selection_support.h"

// How good a selection is, whichever way it was found. A selection is an ordered list of bins, one
// for each colour of a palette.
namespace hue_reverse {

struct SelectionScore {
  double dominance = 0;
  double coverage = 0;
  double transition = 0;
  double endpoint_layer = 0;
  double source_support = 0;
  double missing_support = 0;
  double redundancy = 0;
  double structure = 0;
  double total = 0;
};

double HueOctantCoverage(const Bins& selection);
double EndpointLayerBonus(const Bins& selection);
double SelectionRedundancy(const Bins& selection, const SelectionSupport& support);
double SelectionTransition(const Bins& selection, const SelectionSupport& support,
                           const ExtractorParams& params, int paletteSize);

// An empty selection has terms of 0 and a total of minus infinity.
SelectionScore ScoreSelection(const Bins& selection, const SourceSummary& sources,
                              const ExtractorParams& params, int paletteSize, double structure);

// How much five colours look like an end with its step, a bridge, and a step with its end.
double FiveColorStructure(const Bins& selection);

}  // namespace hue_reverse

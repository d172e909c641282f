#pragma once

#include <cstdint>
#include <vector>

#include "palette/greedy_picker.h"
#include "reverse/records.h"
#include "tintmill.h"

// Picks colour after colour: the one that is strongest and most unlike those before it.
namespace hue_reverse {

hue_palette::Candidate CandidateOf(const Bin& bin);
hue_palette::DifferenceTuning TuningOf(const ExtractorParams& params);

// How unlike the nearest of the picked colours a colour is; 1 when none is picked.
double ColorDifferenceScore(const Bin& bin, const Bins& picked, const ExtractorParams& params);

struct GreedySelection {
  Bins bins;
  std::vector<PickStepDebug> steps;
};

// At most `count` bins; fewer when those left are no different from the picked ones.
GreedySelection PickGreedily(const Bins& sources, const ExtractorParams& params, int32_t count);

// One step for callers that keep their own picks: the place of the next bin, or -1. `step` may be
// null.
TINTMILL_API int32_t PickColorFromHistogram(const Bins& sources, const Bins& picked,
                                            const ExtractorParams& params, int32_t pickNumber,
                                            PickStepDebug* step);

}  // namespace hue_reverse

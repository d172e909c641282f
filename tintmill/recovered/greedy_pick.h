#pragma once

#include "recovered/extractor_params.h"
#include "recovered/extractor_records.h"
#include "recovered/structured_scores.h"

namespace hue_recovered {

// Picks up to `count` colours, one after the other, each strong and unlike those before it. Fewer
// when nothing else is left. `steps` may be null; only they need the paths and the dampener.
Bins GreedyPick(const Bins& candidates, size_t count, const ExtractorParams& params,
                const PathOwnership& paths, const DampenerSettings& dampener,
                std::vector<PickStepDebug>* steps);

}  // namespace hue_recovered

#pragma once

#include <vector>

#include "reverse/selection_score.h"

// What the log tells about the bins of a picture and about the palettes that were tried.
namespace hue_reverse {

// `byScore` holds the places of the bins, the strongest first.
void TraceSources(const Bins& sources, const std::vector<int>& byScore);

void TraceSelection(const char* label, const Bins& selection, const SourceSummary& sources,
                    const SelectionScore& score);

}  // namespace hue_reverse

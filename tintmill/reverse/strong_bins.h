#pragma once

#include <vector>

#include "reverse/selection_support.h"

namespace hue_reverse {

// The places of the bins, the strongest first; of equal ones the earlier first.
std::vector<int> BinsByScore(const Bins& bins);

// The places of at most `limit` strong source bins, from which whole palettes are tried. The pool
// of a picture of one hue also holds its brightest, palest and darkest shades.
std::vector<int> BuildCandidatePool(const SourceSummary& sources, int limit);

}  // namespace hue_reverse

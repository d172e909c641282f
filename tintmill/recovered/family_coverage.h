#pragma once

#include <vector>

#include "recovered/extractor_records.h"

namespace hue_recovered {

// Many warm, pink and violet colours without any cyan, and no path through them: such a picture is
// best picked colour by colour.
bool IsWarmSpectrumBypass(const Bins& candidates, const PathOwnership& paths);

// Five colours: first a warm and a cool one, then the strongest with hues of their own, then simply
// the strongest. Nothing for any other count. `decisions` may be null.
Selection SelectByFamilyCoverage(const Bins& candidates, int32_t count,
                                 std::vector<FamilyCoveragePickDebug>* decisions);

// The strongest first; of equal ones the more frequent.
std::vector<int32_t> OrderByBaseScore(const Bins& candidates);

}  // namespace hue_recovered

#pragma once

#include <vector>

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// Whether the shades of each hue form one patch of saturations and values, or several.
std::vector<ComponentStructureSlot> FindComponentStructure(const Bins& bins,
                                                           const BinSettings& settings);

// Judges what the neighbours of each hue have added up to.
void ClassifySplitPressure(std::vector<SplitPressureSlot>& slots, const BinSettings& settings);

}  // namespace hue_recovered

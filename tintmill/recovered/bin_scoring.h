#pragma once

#include <vector>

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// How the bins spread over the hues of the histogram.
struct HueSlots {
  std::vector<int32_t> ofBin;         // The hue slot of each bin.
  std::vector<int32_t> nonEmptyBins;  // Of each hue slot.
};

// Turns every bin with pixels into a scored colour: all of them go to `result.rawBins`, those that
// are frequent enough to `result.filteredBins`. The colour of a region's bin is already known.
void ScoreBins(Bins& bins, const HueSlots& slots, const ExtractorParams& params,
               const BinSettings& settings, bool mayDropRareBins, BinsResult& result);

}  // namespace hue_recovered

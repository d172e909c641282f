#pragma once

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// Reads every pixel of a readable picture and returns its colours, scored. Darker or greyer pixels
// than `gateThreshold` do not count. Without `details` nothing is worked out that the usual way
// does not need to pick a palette.
BinsResult BuildExtractorBins(const ImageView& image, const ExtractorParams& params,
                              const BinSettings& settings, double gateThreshold, bool details);

}  // namespace hue_recovered

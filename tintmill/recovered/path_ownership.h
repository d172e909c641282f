#pragma once

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"
#include "recovered/pixel_map.h"

namespace hue_recovered {

// How the counted pixels hang together when gaps of one pixel are jumped.
PixelComponents FindJumpComponents(const PixelMap& map, const BinSettings& settings);

// Finds out whether the colours of a picture lie along a path, such as a gradient or a stroke.
// Keeps the counters that others have written into the record.
void AnalysePathOwnership(const PixelMap& map, const BinSettings& settings, PathOwnership& record);

}  // namespace hue_recovered

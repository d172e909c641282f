#pragma once

#include "recovered/bin_settings.h"
#include "recovered/extractor_records.h"

namespace hue_recovered {

// The mean of a bin's pixels.
Hsv MeanColor(const Bin& bin, bool rawHueAverage);

// Folds the bins of a few stray pixels into their neighbours, so that they do not end as colours of
// their own. Returns how many were folded as parts of a small cluster.
int32_t MergeSmallBins(Bins& bins, const BinSettings& settings, bool mayMergeClusters);

}  // namespace hue_recovered

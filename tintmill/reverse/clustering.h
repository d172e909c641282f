#pragma once

#include <cstdint>

#include "palette/image_view.h"
#include "reverse/records.h"
#include "reverse/run_configuration.h"

namespace hue_reverse {

struct ClusterResult {
  Bins bins;
  int32_t nonEmptyBins = 0;
  uint64_t acceptedPixels = 0;
  // Mean value of all pixels, accepted or not.
  double avgV = 0;
};

// Reads every pixel once and makes a bin of each cell that got any. A cell whose strongest pixels
// are clearly brighter than the rest gives a second, bright bin. `withDetails` is about the strict
// road, which needs no strong pixels: only the debug file shows them.
ClusterResult ClusterImageToBins(const hue_palette::ImageView& image, const ExtractorParams& params,
                                 double darkThreshold, const WrapperSettings& settings,
                                 bool withDetails);

}  // namespace hue_reverse

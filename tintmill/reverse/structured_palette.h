#pragma once

#include "reverse/selection_support.h"

namespace hue_reverse {

// Five colours of a fixed shape: an end, a step beside it, a bridge, a step and the other end. The
// ends lie far apart in hue. Empty when the picture has no such colours.
Bins SelectStructuredPalette(const SourceSummary& sources, const ExtractorParams& params,
                             int paletteSize);

}  // namespace hue_reverse

#pragma once

#include "reverse/selection_support.h"

namespace hue_reverse {

// Searches whole palettes: keeps the dozen best beginnings and lengthens them colour by colour. The
// result is shorter than `paletteSize` when the picture has no more colours to offer.
Bins SelectPathPalette(const SourceSummary& sources, const ExtractorParams& params,
                       int paletteSize);

}  // namespace hue_reverse

#pragma once

#include <cstdint>

#include "palette/image_view.h"
#include "reverse/records.h"

namespace hue_reverse {

// The colours of a picture that a person would name, in an order that looks good: at most
// `paletteSize` of them, and fewer when the picture has fewer. The environment decides how much
// work is done for it. Throws std::invalid_argument for a view that cannot be read.
Palette ExtractHueLikePalette(const hue_palette::ImageView& image, int32_t paletteSize,
                              ExtractorParams params);

}  // namespace hue_reverse

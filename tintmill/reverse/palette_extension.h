#pragma once

#include <cstdint>

#include "reverse/records.h"

namespace hue_reverse {

// Brings a palette to `targetCount` colours that still belong together: close ones are merged, gaps
// are filled, and then the palette grows at its ends. A palette of whites grows along the whites;
// beside real colours whites are dropped. All colours get the same brightness. The result may have
// fewer colours than asked for, never more.
Palette ExtendHueLikePalette(const Palette& palette, int32_t targetCount);

}  // namespace hue_reverse

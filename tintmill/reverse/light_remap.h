#pragma once

#include "reverse/refinements.h"

namespace hue_reverse {

// Colours of a photo are often darker and muddier than a light should show them. This lifts them,
// mostly the cool ones and the middle; a palette that is light already stays as it is.
void ApplyLightRemap(PickedPalette& palette);

}  // namespace hue_reverse

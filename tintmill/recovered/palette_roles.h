#pragma once

#include "recovered/extractor_records.h"

namespace hue_recovered {

// Gives five colours their parts: a warm and a cool end, a bridge between them, and two more. Any
// other number of colours gives nothing.
Selection AssignPaletteRoles(Bins bins);

}  // namespace hue_recovered

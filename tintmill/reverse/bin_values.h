#pragma once

#include "reverse/records.h"
#include "tintmill.h"

namespace hue_reverse {

// Works out what every bin weighs: how often, how vivid and bright its colour is, and how far it is
// from white. `salient` also rates the strongest pixel of each.
void CalcBinValues(Bins& bins, const ExtractorParams& params, bool salient);

// How much the saturation and the value of a colour count.
TINTMILL_API double ColorImportance(const Bin& bin, const ExtractorParams& params);

}  // namespace hue_reverse

#pragma once

#include "color/values.h"

// Plain sRGB and its chromaticities, as special wheels use them. The colours of the standard wheel
// go through a mapper instead (mapper.h), which gives other chromaticities.
namespace hue_recovered {

// Does not clamp the channels. Black is D65.
Xy SrgbToXy(const Rgb& color);
// The way back, at a luminance of 0 to 1 and as bright as sRGB can show it.
Rgb XyToSrgb(const Xy& xy, double luminance);

// The colour that a light of the lights' gamut shows, to be drawn on a screen.
Rgb XyToDisplayRgb(const Xy& xy, double luminance);

}  // namespace hue_recovered

#pragma once

namespace hue_recovered {

// The hue at a place on the rim of the wheel, and the place of a hue, all in turns. Warm colours
// have more room there than on a plain circle of hues. The places are half a turn away from the
// directions in which they lie.
double WheelHueAt(double position);
double WheelPositionOf(double hue);

}  // namespace hue_recovered

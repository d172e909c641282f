#pragma once

namespace hue_recovered {

// The hue at a place on the rim of the wheel, and the place of a hue, all in turns. Warm colours
// have more room there than on a plain circle of hues. The places are half a turn away from the
// directions in which they lie.
double WheelHueAt(double position);
double WheelPositionOf(double hue);

// The same for pictures of the wheel, and for palettes that have no wheel of their own. They differ
// in seven places.
double DisplayHueAt(double position);
double DisplayPositionOf(double hue);

}  // namespace hue_recovered

#pragma once

#include "color/values.h"

namespace hue_recovered {

// Björn Ottosson's Oklab, in which equal distances look equally far apart.
struct Oklab {
  double L = 0, a = 0, b = 0;

  double chroma() const;
  double hue() const;   // In radians, 0 to 2 pi.
  double turn() const;  // The same in turns.
};

Oklab OklabFromPolar(double lightness, double chroma, double radians);
Oklab Lerp(const Oklab& from, const Oklab& to, double t);

Oklab LinearToOklab(const Rgb& linear);
Oklab SrgbToOklab(const Rgb& color);
Rgb OklabToSrgb(const Oklab& color);  // Clamped to what sRGB can show.
// Channels outside 0..1 belong to colours that sRGB cannot show.
Rgb OklabToLinear(const Oklab& color);

}  // namespace hue_recovered

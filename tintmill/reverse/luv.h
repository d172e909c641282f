#pragma once

#include "color/values.h"

namespace hue_reverse {

// CIELUV, in which neighbouring colours lie as far apart as they look.
struct Luv {
  double L = 0, u = 0, v = 0;

  double Chroma() const;
  double Hue() const;  // In turns.
};

Luv RgbToLuv(const hue_recovered::Rgb& color);
// Colours that sRGB cannot show come back as bright as it can.
hue_recovered::Rgb LchUvToRgb(double lightness, double chroma, double hue);

double LuvDistance(const Luv& a, const Luv& b);

}  // namespace hue_reverse

#pragma once

namespace hue_recovered {

// sRGB-encoded channels, nominally 0..1.
struct Rgb {
  double red = 0, green = 0, blue = 0;
};

// A colour of a palette and its share in the picture, 0..1.
struct WeightedRgb : Rgb {
  double weight = 0;
};

// Hue in turns: 0 is red, 1/3 green, 2/3 blue.
struct Hsv {
  double h = 0, s = 0, v = 0;
};

// CIE 1931 chromaticity.
struct Xy {
  double x = 0, y = 0;
};

// A chromaticity and the brightness that belongs to it, 0..1. Not the perceptual space XYB.
struct Xyb {
  double x = 0, y = 0, brightness = 0;
};

struct WeightedXyb {
  double x = 0, y = 0, b = 0, weight = 0;
};

// A point of the plane, mostly of a wheel's unit disc.
struct Point2d {
  double x = 0, y = 0;
};

constexpr Xy kD65{0.3127, 0.3290};

}  // namespace hue_recovered

/*
 * Holds the colour arithmetic on single RGB values: clamping, the sRGB curve, scaling to a
 * brightness, and HSV both ways. Channels are encoded unless a name says linear, and hue is in
 * turns, not degrees.
 */
#include "color/rgb.h"

#include <algorithm>
#include <cmath>

namespace hue_recovered {

double Clamp01(double value) {
  // Written so that NaN fails the first comparison.
  return value > 0.0 ? std::min(value, 1.0) : 0.0;
}

Rgb Clamp01(const Rgb& color) {
  return {Clamp01(color.red), Clamp01(color.green), Clamp01(color.blue)};
}

double LargestChannel(const Rgb& color) { return std::max({color.red, color.green, color.blue}); }

double SrgbDecode(double value) {
  const double v = Clamp01(value);
  return v <= 0.04045 ? v / 12.92 : std::pow((v + 0.055) / 1.055, 2.4);
}

double SrgbEncode(double value) {
  const double v = Clamp01(value);
  return v <= 0.0031308 ? 12.92 * v : 1.055 * std::pow(v, 1.0 / 2.4) - 0.055;
}

Rgb SrgbDecode(const Rgb& color) {
  return {SrgbDecode(color.red), SrgbDecode(color.green), SrgbDecode(color.blue)};
}

Rgb SrgbEncode(const Rgb& linear) {
  return {SrgbEncode(linear.red), SrgbEncode(linear.green), SrgbEncode(linear.blue)};
}

// Scaling happens between decoding and encoding, so the ratios of light stay the same: (0.2, 0.1,
// 0) at brightness 1 becomes about (1, 0.586, 0), not (1, 0.5, 0).
Rgb RescaleToBrightness(const Rgb& color, double brightness) {
  const Rgb linear = SrgbDecode(color);
  const double target = SrgbDecode(brightness);
  const double largest = LargestChannel(linear);
  // Without light there is no ratio to keep, and dividing by `largest` would blow up.
  if (largest <= 1e-12) return SrgbEncode(Rgb{target, target, target});
  const double scale = target / largest;
  return SrgbEncode(Rgb{linear.red * scale, linear.green * scale, linear.blue * scale});
}

Hsv RgbToHsv(const Rgb& color) {
  const double largest = LargestChannel(color);
  const double delta = largest - std::min({color.red, color.green, color.blue});
  double sector = 0.0;
  if (delta > 1e-12) {
    // `largest` is a copy of one channel, so exact comparison is fine. On a tie the first match
    // wins with the same hue: yellow gives sector 1 by red and by green alike.
    if (largest == color.red) {
      sector = std::fmod((color.green - color.blue) / delta, 6.0);
    } else if (largest == color.green) {
      sector = (color.blue - color.red) / delta + 2.0;
    } else {
      sector = (color.red - color.green) / delta + 4.0;
    }
  }
  const double hue = sector / 6.0;
  // Reds that lean towards blue come out negative and are moved up by one turn: (1, 0, 0.5) has
  // sector -0.5 and hue 0.917.
  return {hue < 0.0 ? hue + 1.0 : hue, largest <= 1e-12 ? 0.0 : delta / largest, largest};
}

Rgb HsvToRgb(const Hsv& color) {
  const double s = Clamp01(color.s);
  const double v = Clamp01(color.v);
  const double sector = 6.0 * color.h;
  const double c = v * s;
  const double x = c * (1.0 - std::fabs(std::fmod(sector, 2.0) - 1.0));
  const double rest = v - c;
  const auto rgb = [&](double red, double green, double blue) {
    return Clamp01(Rgb{red + rest, green + rest, blue + rest});
  };
  // The hue should lie in 0..1. Exactly 1 gives sector 6, which falls through to the last case
  // with x = 0 and is red again, like 0.
  if (sector >= 0.0 && sector < 1.0) return rgb(c, x, 0);
  if (sector < 2.0) return rgb(x, c, 0);
  if (sector < 3.0) return rgb(0, c, x);
  if (sector < 4.0) return rgb(0, x, c);
  if (sector < 5.0) return rgb(x, 0, c);
  return rgb(c, 0, x);
}

}  // namespace hue_recovered

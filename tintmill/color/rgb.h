#pragma once

#include "color/values.h"

namespace hue_recovered {

double Clamp01(double value);  // NaN becomes 0.
Rgb Clamp01(const Rgb& color);
double LargestChannel(const Rgb& color);

// The sRGB transfer curve, both ways; what lies outside 0..1 is clamped.
double SrgbDecode(double value);
double SrgbEncode(double value);
Rgb SrgbDecode(const Rgb& color);
Rgb SrgbEncode(const Rgb& linear);

// The same chromaticity with its largest channel at `brightness`, scaled in linear light. Black,
// which has no chromaticity, becomes a grey.
Rgb RescaleToBrightness(const Rgb& color, double brightness);

// The hexcone model. Neither function clamps or wraps a hue; a grey has hue 0.
Hsv RgbToHsv(const Rgb& color);
Rgb HsvToRgb(const Hsv& color);

}  // namespace hue_recovered

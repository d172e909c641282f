/*
 * Maps colour temperatures to positions on a wheel and to colours. The wheel's own colours come
 * from a painted gradient, sampled once into a table, while the colour of a light is computed from
 * its chromaticity. The two paths share only the scale of positions.
 */
#include "picker/temperature_display.h"

#include <algorithm>
#include <array>

#include "color/chromaticity.h"
#include "color/oklab.h"
#include "color/rgb.h"
#include "color/temperature.h"

namespace hue_recovered {
namespace {

constexpr double kMinKelvin = 1000.0, kMaxKelvin = 20000.0;
// The same limits as in kelvin, since mired is 1000000 / K. Both pairs must change together.
constexpr double kMinMired = 50.0, kMaxMired = 1000.0;

struct GradientStop {
  double position;
  Rgb color;
};
// On the mired scale the inner stops lie at 500 and 200 mired, which is 2000 K and 5000 K.
constexpr GradientStop kGradient[] = {{0.0, {255 / 255.0, 80 / 255.0, 0 / 255.0}},
                                      {0.5263, {255 / 255.0, 184 / 255.0, 102 / 255.0}},
                                      {0.8421, {248 / 255.0, 245 / 255.0, 234 / 255.0}},
                                      {1.0, {140 / 255.0, 195 / 255.0, 255 / 255.0}}};

// The position must not exceed 1, because only the last stop ends the search.
Rgb GradientColor(double position) {
  size_t i = 1;
  while (position > kGradient[i].position) ++i;
  const GradientStop &from = kGradient[i - 1], &to = kGradient[i];
  const double t = (position - from.position) / (to.position - from.position);
  if (t <= 0.0) return from.color;
  if (t >= 1.0) return to.color;
  // The easing flattens the change at each stop, so the segments join without a kink: t = 0.25
  // becomes about 0.156.
  return OklabToSrgb(Lerp(SrgbToOklab(from.color), SrgbToOklab(to.color), t * t * (3.0 - 2.0 * t)));
}

}  // namespace

double TemperatureDisplay::NormalizedToKelvin(double position) {
  return ColorTemperature::MiredToTemperature(kMaxMired -
                                              Clamp01(position) * (kMaxMired - kMinMired));
}

double TemperatureDisplay::KelvinToNormalized(double kelvin) {
  // Zero, negative values and NaN all fail the comparison and become 1000 K before the conversion
  // to mired.
  const double on_wheel = kelvin > kMinKelvin ? std::min(kelvin, kMaxKelvin) : kMinKelvin;
  return Clamp01((kMaxMired - ColorTemperature::TemperatureToMired(on_wheel)) /
                 (kMaxMired - kMinMired));
}

Rgb TemperatureDisplay::NormalizedToWheelRgb(double position) {
  static const std::array<Rgb, 256> colors = [] {
    std::array<Rgb, 256> made;
    for (size_t i = 0; i < made.size(); ++i)
      made[i] = GradientColor(static_cast<double>(i) / 255.0);
    return made;
  }();
  const double x = Clamp01(position) * 255.0;
  const size_t i = static_cast<size_t>(x);
  // At position 1 the index is 255 already, so the upper neighbour is held there. Position 0.5
  // gives 127.5, the middle between entries 127 and 128.
  const Rgb &from = colors[i], &to = colors[std::min<size_t>(i + 1, 255)];
  const double t = x - static_cast<double>(i);
  return {from.red + (to.red - from.red) * t, from.green + (to.green - from.green) * t,
          from.blue + (to.blue - from.blue) * t};
}

// The temperature is passed on without the wheel's limits; NormalizedToLightRgb stays within them
// because its position is clamped first.
Rgb TemperatureDisplay::KelvinToLightRgb(double kelvin, double brightness) {
  return XyToDisplayRgb(ColorTemperature::BblAnsiXyFromTemperature(kelvin), brightness);
}

Rgb TemperatureDisplay::NormalizedToLightRgb(double position, double brightness) {
  return KelvinToLightRgb(NormalizedToKelvin(position), brightness);
}

}  // namespace hue_recovered

/*
 * Offers the temperature colours as C functions that return 0 after filling the output and 1 when
 * a pointer is null. Wheel colours all end in the gradient, and light colours in the chromaticity
 * of the temperature.
 */
#include "color/guarded.h"
#include "picker/c_records.h"
#include "picker/color_wheel.h"
#include "picker/temperature_display.h"
#include "tintmill.h"

using namespace hue_recovered;

int32_t hue_recovered_temperature_kelvin_to_rgb(double kelvin, HueRgb* out) {
  // The null check is left to the called function. Temperatures beyond the wheel take the colour
  // of its nearer end.
  return hue_recovered_temperature_normalized_to_rgb(TemperatureDisplay::KelvinToNormalized(kelvin),
                                                     out);
}

int32_t hue_recovered_temperature_normalized_to_rgb(double normalized, HueRgb* out) {
  return Guarded(1, [&] {
    if (out == nullptr) return 1;
    *out = ToRecord(TemperatureDisplay::NormalizedToWheelRgb(normalized));
    return 0;
  });
}

int32_t hue_recovered_temperature_point_to_rgb(const HuePoint* point, int32_t invert_y,
                                               HueRgb* out) {
  return Guarded(1, [&] {
    if (point == nullptr || out == nullptr) return 1;
    // Only the height selects the colour; x matters just for moving the point into the disc.
    // Heights from -1 to 1 become positions 0 to 1, so the centre is 525 mired, about 1905 K.
    const double y = MoveIntoDisc({point->x, invert_y != 0 ? -point->y : point->y}).y;
    *out = ToRecord(TemperatureDisplay::NormalizedToWheelRgb((y + 1.0) * 0.5));
    return 0;
  });
}

int32_t hue_recovered_temperature_kelvin_to_light_rgb(double kelvin, HueRgb* out) {
  return Guarded(1, [&] {
    if (out == nullptr) return 1;
    *out = ToRecord(TemperatureDisplay::KelvinToLightRgb(kelvin, 1.0));
    return 0;
  });
}

int32_t hue_recovered_temperature_normalized_to_light_rgb(double normalized, HueRgb* out) {
  return hue_recovered_temperature_kelvin_to_light_rgb(
      TemperatureDisplay::NormalizedToKelvin(normalized), out);
}

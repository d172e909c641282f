/*
 * Compiles the public header as C and returns -1 when the call fails.
 */
#include "c_caller.h"

#include "tintmill.h"

double RedOfKelvinInC(double kelvin) {
  HueRgb color;
  return hue_recovered_temperature_kelvin_to_rgb(kelvin, &color) == 0 ? color.red : -1.0;
}

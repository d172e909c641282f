#include "temperature_colors.h"

#include "color_maths.h"

TemperatureFunctionBindings::TemperatureFunctionBindings(ColorLibrary& library)
    : kelvinToRgb_(library, {"hue_recovered_temperature_kelvin_to_rgb"}),
      pointToRgb_(library, {"hue_recovered_temperature_point_to_rgb"}) {}

QColor TemperatureFunctionBindings::kelvinToDisplayColor(int kelvin) {
  HueRgb color{};
  kelvinToRgb_.call(kelvin, &color);
  return toColor(color);
}

QColor TemperatureFunctionBindings::temperaturePointToRgb(QPointF point) {
  const HuePoint request{point.x(), point.y()};
  HueRgb color{};
  pointToRgb_.call(&request, 0, &color);
  return toColor(color);
}

QColor TemperatureFunctionBindings::displayColorOrFallback(QPointF point) {
  try {
    return temperaturePointToRgb(point);
  } catch (const std::exception&) {
    return fallbackTemperaturePointToColor(point);
  }
}

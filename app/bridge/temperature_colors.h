#pragma once

#include <QColor>
#include <QPointF>

#include "color_library.h"

// What whites look like on the screen. Throws where the colour library has no answer.
class TemperatureFunctionBindings {
 public:
  explicit TemperatureFunctionBindings(ColorLibrary& library);

  QColor kelvinToDisplayColor(int kelvin);
  // Of a point on the temperature wheel, warm at the top (y = -1) and cold at the bottom.
  QColor temperaturePointToRgb(QPointF point);
  // Near enough where the library has no answer, and never throws.
  QColor displayColorOrFallback(QPointF point);

 private:
  LibraryFunction<decltype(hue_recovered_temperature_kelvin_to_rgb)> kelvinToRgb_;
  LibraryFunction<decltype(hue_recovered_temperature_point_to_rgb)> pointToRgb_;
};

#pragma once

#include <QColor>
#include <QPointF>

#include "color_values.h"

// Channels from 0 to 1, sRGB-encoded as on a screen.
struct RgbColor {
  double red = 0;
  double green = 0;
  double blue = 0;

  static RgbColor of(const QColor& color);  // In 8-bit steps, as a light gets it.
  QColor toColor() const;                   // Opaque, in 8-bit steps.
  bool operator==(const RgbColor&) const = default;
};

double srgbToLinear(double channel);

// What the lights are told of a colour of the screen. Black counts as daylight.
XyPoint rgbToXy(const RgbColor& color);
// What the screen shows of a colour of the lights. The luminance suits a wheel on a dark page.
RgbColor xyToRgb(XyPoint xy, double luminance = 0.835);
QColor xyToColor(XyPoint xy, double luminance = 0.835);
// Daylight of a colour temperature, 1000 to 25000 K. Below 4000 K there is none: the answer turns
// green, and then blue.
XyPoint kelvinToXy(int kelvin);
// How a light shines that is told this white: the warm ones glow like a candle.
XyPoint whiteToXy(int kelvin);

// The nearest colour that the lights can show.
XyPoint clampToGamutTriangle(XyPoint xy);

// Hues and directions are circles measured in turns.
double wrapTurn(double turn);
// The shorter way of a difference: above -0.5 and up to 0.5.
double shortestHueDelta(double difference);
double lerpHueWrapped(double from, double to, double t);

// The chromaticity under a point of the wheel, near enough to colour a pin when the colour
// library is missing.
XyPoint fallbackDisplayPointToXy(QPointF displayPoint);
QColor fallbackDisplayPointToColor(QPointF displayPoint);
// The same for the wheel of whites.
QColor fallbackTemperaturePointToColor(QPointF displayPoint);

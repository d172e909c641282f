/*
 * Converts between screen colours, the chromaticities that lights use, colour temperatures and
 * points of the wheel, without asking ColorLibrary. Screen channels are decoded to linear light
 * before they are mixed into x, y and z, and results return to QColor through 8-bit rounding. The
 * fallback functions at the end build on these conversions to colour a point of either wheel.
 */
#include "color_maths.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "color/chromaticity.h"
#include "color/hue.h"
#include "color/rgb.h"
#include "color/temperature.h"
#include "color/wheel_hue.h"

namespace {

hue_recovered::Xy toXy(XyPoint point) { return {point.x, point.y}; }

double cross(XyPoint a, XyPoint b) { return a.x * b.y - a.y * b.x; }

double eightBit(double channel) { return std::round(std::clamp(channel, 0.0, 1.0) * 255) / 255; }

}  // namespace

RgbColor RgbColor::of(const QColor& color) {
  return {eightBit(color.redF()), eightBit(color.greenF()), eightBit(color.blueF())};
}

QColor RgbColor::toColor() const {
  // Dividing by 255 and multiplying again may land a hair below a whole number, so this rounds; a
  // plain cast could lose a step.
  const auto byte = [](double channel) { return int(std::lround(eightBit(channel) * 255)); };
  return {byte(red), byte(green), byte(blue)};
}

double srgbToLinear(double channel) { return hue_recovered::SrgbDecode(channel); }

XyPoint rgbToXy(const RgbColor& color) {
  const double red = srgbToLinear(color.red);
  const double green = srgbToLinear(color.green);
  const double blue = srgbToLinear(color.blue);
  // The wide gamut of the lights, not that of a screen.
  const double x = 0.664511595 * red + 0.154323718 * green + 0.16202841 * blue;
  const double y = 0.283881605 * red + 0.668433604 * green + 0.04768557 * blue;
  const double z = 8.8103e-5 * red + 0.072309505 * green + 0.986039303 * blue;
  const double sum = x + y + z;
  // Black has a sum of 0 and would divide by zero. Linear channels of 1, 1, 1 come to about
  // (0.3227, 0.3290).
  return sum == 0 ? whiteD65 : XyPoint{x / sum, y / sum};
}

RgbColor xyToRgb(XyPoint xy, double luminance) {
  const auto [red, green, blue] = hue_recovered::XyToDisplayRgb(toXy(xy), luminance);
  return {red, green, blue};
}

QColor xyToColor(XyPoint xy, double luminance) { return xyToRgb(xy, luminance).toColor(); }

XyPoint clampToGamutTriangle(XyPoint point) {
  // Red, green, blue: anticlockwise, so what is inside lies to the left of every edge.
  constexpr XyPoint corners[]{{0.6915, 0.3038}, {0.17, 0.7}, {0.1532, 0.0475}};
  XyPoint nearest = point;
  double shortest = std::numeric_limits<double>::infinity();
  bool isInside = true;
  for (int j = 0; j < 3; ++j) {
    const XyPoint from = corners[j];
    const XyPoint edge = corners[(j + 1) % 3] - from;
    const XyPoint way = point - from;
    if (cross(edge, way) < 0) isInside = false;
    // How far along the edge the closest spot lies, as a share of its length. Clamping keeps it
    // between the corners: for (0.8, 0.3) the first edge gives a share below 0, so the red corner
    // (0.6915, 0.3038) is the result.
    const double along = (way.x * edge.x + way.y * edge.y) / (edge.x * edge.x + edge.y * edge.y);
    const XyPoint onEdge = from + edge * std::clamp(along, 0.0, 1.0);
    const double distance = std::hypot(point.x - onEdge.x, point.y - onEdge.y);
    if (distance < shortest) shortest = distance, nearest = onEdge;
  }
  return isInside ? point : nearest;
}

XyPoint kelvinToXy(int kelvin) {
  // Input out of range takes the nearer limit. For example 6500 K gives about (0.3128, 0.3292).
  const double t = std::clamp(kelvin, 1000, 25000);
  const double x = t <= 7000 ? ((-4.607e9 / t + 2.9678e6) / t + 99.11) / t + 0.244063
                             : ((-2.0064e9 / t + 1.9018e6) / t + 247.48) / t + 0.23704;
  return {std::clamp(x, 0.0, 1.0), std::clamp((-3 * x + 2.87) * x - 0.275, 0.001, 1.0)};
}

// The formulas for a glowing body are Krystek's, in the coordinates of 1960.
XyPoint whiteToXy(int kelvin) {
  if (kelvin >= 4000) return kelvinToXy(kelvin);
  const double t = std::max(kelvin, 1000);
  const double u = (0.860117757 + t * (1.54118254e-4 + t * 1.28641212e-7)) /
                   (1 + t * (8.42420235e-4 + t * 7.08145163e-7));
  const double v = (0.317398726 + t * (4.22806245e-5 + t * 4.20481691e-8)) /
                   (1 + t * (-2.89741816e-5 + t * 1.61456053e-7));
  // From u and v to x and y: 2700 K has u 0.2624 and v 0.3517, which makes about (0.460, 0.411).
  const double divisor = 2 * u - 8 * v + 4;
  return {3 * u / divisor, 2 * v / divisor};
}

double wrapTurn(double turn) { return hue_recovered::WrapUnit(turn); }

double shortestHueDelta(double difference) { return hue_recovered::SignedTurnDelta(0, difference); }

double lerpHueWrapped(double from, double to, double t) {
  return hue_recovered::LerpTurn(from, to, t);
}

XyPoint fallbackDisplayPointToXy(QPointF point) {
  const double turn = hue_recovered::TurnOf(point.x(), -point.y());
  const double radius = std::clamp(std::hypot(point.x(), point.y()), 0.0, 1.0);
  const hue_recovered::Rgb hue =
      hue_recovered::HsvToRgb({hue_recovered::WheelHueAt(turn + 0.5), 1, 1});
  const XyPoint rim = rgbToXy({eightBit(hue.red), eightBit(hue.green), eightBit(hue.blue)});
  // Only x moves with the distance from the centre; y stays that of the rim. At radius 0.5 it has
  // gone a quarter of the way, as the radius is squared.
  return {std::lerp(hue_recovered::LocusReferenceX(toXy(rim)), rim.x, radius * radius), rim.y};
}

QColor fallbackDisplayPointToColor(QPointF displayPoint) {
  return xyToColor(fallbackDisplayPointToXy(displayPoint));
}

QColor fallbackTemperaturePointToColor(QPointF displayPoint) {
  // From a candle to a blue sky.
  constexpr RgbColor whites[] = {
      {1, 0.31, 0}, {1, 0.52, 0.24}, {1, 0.72, 0.4}, {0.98, 0.91, 0.82}, {0.55, 0.76, 1}};
  const double place = 4 * std::clamp((displayPoint.y() + 1) / 2, 0.0, 1.0);
  // At y = 1 the place is 4, and without the limit `before + 1` would read past the last white.
  // With 3 the share t becomes 1, which is exactly that white.
  const int before = std::min(int(place), 3);
  const RgbColor& from = whites[before];
  const RgbColor& to = whites[before + 1];
  const double t = place - before;
  return RgbColor{std::lerp(from.red, to.red, t), std::lerp(from.green, to.green, t),
                  std::lerp(from.blue, to.blue, t)}
      .toColor();
}

#include "color_maths.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

using WheelRing = std::array<RingPoint, 19>;

// The hue at each angle of the wheel, which gives warm colours more room than the plain hue circle.
constexpr WheelRing hues{{{0.02, 0.796078431372549},
                          {0.08, 0.756862745098039},
                          {0.13, 0.728104575163399},
                          {0.18, 0.607843137254902},
                          {0.23, 0.567320261437909},
                          {0.28, 0.541994750656168},
                          {0.35, 0.457300275482094},
                          {0.38, 0.399346405228758},
                          {0.43, 0.291503267973856},
                          {0.49, 0.209150326797386},
                          {0.54, 0.159240924092409},
                          {0.58, 0.152705061082024},
                          {0.63, 0.137254901960784},
                          {0.69, 0.098039215686275},
                          {0.75, 0.047058823529412},
                          {0.82, 0.0},
                          {0.87, 0.937908496732026},
                          {0.91, 0.895424836601307},
                          {0.96, 0.874509803921569}}};

// The same ring, asked the other way round.
constexpr WheelRing positions = [] {
  WheelRing ring{};
  for (size_t j = 0; j < ring.size(); ++j) {
    const RingPoint& stop = hues[ring.size() - 1 - j];
    ring[j] = {stop.value, stop.place};
  }
  return ring;
}();

// A place on the line of whites, from daylight to candle light, with a ray to either side. Between
// the rays of two neighbours lie the colours that belong to the whites between them.
struct WhiteWedge {
  XyPoint centre;
  XyPoint rayA;
  XyPoint rayB;
};
constexpr std::array<WhiteWedge, 7> whiteWedges{
    {{{0.3127, 0.329}, {0.036195, 0.3399}, {0.25, 0}},
     {{0.3216915187594558, 0.33779835859277285}, {0.01387, 0.750186}, {0.575, 0}},
     {{0.3390297960766767, 0.351739612036929}, {0.301604, 0.692308}, {0.73469, 0.26531}},
     {{0.36208854183813444, 0.37086977868404647}, {0.444062, 0.554714}, {0.691504, 0.308342}},
     {{0.4053418612244898, 0.39085160823717474}, {0.464986, 0.53393}, {0.680079, 0.319747}},
     {{0.43657898148148144, 0.4041745241092054}, {0.492405, 0.506615}, {0.665764, 0.334011}},
     {{0.45969329615225535, 0.4103653534462065}, {0.512486, 0.486591}, {0.648233, 0.351395}}}};

struct WedgePlace {
  const WhiteWedge& first;
  const WhiteWedge& second;
  bool sideA;
};

double cross(XyPoint a, XyPoint b) { return a.x * b.y - a.y * b.x; }

XyPoint rayEnd(const WhiteWedge& wedge, bool sideA) { return sideA ? wedge.rayA : wedge.rayB; }

WedgePlace findWhiteWedge(XyPoint point) {
  const WhiteWedge& daylight = whiteWedges.front();
  const bool sideOfDaylight = cross(XyPoint{} - daylight.centre, point - daylight.centre) <= 0;
  const XyPoint daylightRay = rayEnd(daylight, sideOfDaylight) - daylight.centre;
  if (sideOfDaylight == (cross(daylightRay, point - daylight.centre) >= 0)) {
    return {daylight, daylight, sideOfDaylight};
  }
  for (size_t j = 1; j < whiteWedges.size(); ++j) {
    const WhiteWedge& wedge = whiteWedges[j];
    const WhiteWedge& before = whiteWedges[j - 1];
    const bool sideA = cross(before.centre - wedge.centre, point - wedge.centre) <= 0;
    const XyPoint ray = rayEnd(wedge, sideA) - wedge.centre;
    if (sideA != (cross(ray, point - wedge.centre) < 0)) return {before, wedge, sideA};
  }
  return {whiteWedges.back(), whiteWedges.back(), true};
}

double distanceToRay(XyPoint origin, XyPoint end, XyPoint point) {
  const XyPoint ray = end - origin;
  const double length = std::hypot(ray.x, ray.y);
  return length <= 1e-12 ? 0 : std::abs(cross(ray, point - origin)) / length;
}

// The white that a colour fades to, by its x.
double whiteXOnLocus(XyPoint point) {
  const auto [first, second, sideA] = findWhiteWedge(point);
  const double toFirst = distanceToRay(first.centre, rayEnd(first, sideA), point);
  const double toSecond = distanceToRay(second.centre, rayEnd(second, sideA), point);
  const double sum = toFirst + toSecond;
  return std::lerp(second.centre.x, first.centre.x, sum >= 1e-6 ? toSecond / sum : 0.5);
}

double eightBit(double channel) { return std::round(std::clamp(channel, 0.0, 1.0) * 255) / 255; }

RgbColor pureHue(double hue) {
  const double sixth = hue * 6;
  return {eightBit(std::abs(sixth - 3) - 1), eightBit(2 - std::abs(sixth - 2)),
          eightBit(2 - std::abs(sixth - 4))};
}

}  // namespace

RgbColor RgbColor::of(const QColor& color) {
  return {eightBit(color.redF()), eightBit(color.greenF()), eightBit(color.blueF())};
}

QColor RgbColor::toColor() const {
  const auto byte = [](double channel) { return int(std::lround(eightBit(channel) * 255)); };
  return {byte(red), byte(green), byte(blue)};
}

double srgbToLinear(double channel) {
  return channel <= 0.04045 ? channel / 12.92 : std::pow((channel + 0.055) / 1.055, 2.4);
}

double linearToSrgb(double channel) {
  return channel <= 0.0031308 ? 12.92 * channel : 1.055 * std::pow(channel, 1 / 2.4) - 0.055;
}

XyPoint rgbToXy(const RgbColor& color) {
  const double red = srgbToLinear(color.red);
  const double green = srgbToLinear(color.green);
  const double blue = srgbToLinear(color.blue);
  // The wide gamut of the lights, not that of a screen.
  const double x = 0.664511595 * red + 0.154323718 * green + 0.16202841 * blue;
  const double y = 0.283881605 * red + 0.668433604 * green + 0.04768557 * blue;
  const double z = 8.8103e-5 * red + 0.072309505 * green + 0.986039303 * blue;
  const double sum = x + y + z;
  return sum == 0 ? whiteD65 : XyPoint{x / sum, y / sum};
}

RgbColor xyToRgb(XyPoint xy, double luminance) {
  if (!(xy.y > 0)) return {};
  const double x = xy.x / xy.y * luminance;
  const double z = (1 - xy.x - xy.y) / xy.y * luminance;
  double red = std::max(0.0, 1.656492 * x - 0.354851 * luminance - 0.255038 * z);
  double green = std::max(0.0, -0.707196 * x + 1.655397 * luminance + 0.036152 * z);
  double blue = std::max(0.0, 0.051713 * x - 0.121364 * luminance + 1.01153 * z);
  const double brightest = std::max({red, green, blue, 1.0});
  const auto encode = [&](double channel) {
    return std::clamp(linearToSrgb(channel / brightest), 0.0, 1.0);
  };
  return {encode(red), encode(green), encode(blue)};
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
    const double along = (way.x * edge.x + way.y * edge.y) / (edge.x * edge.x + edge.y * edge.y);
    const XyPoint onEdge = from + edge * std::clamp(along, 0.0, 1.0);
    const double distance = std::hypot(point.x - onEdge.x, point.y - onEdge.y);
    if (distance < shortest) shortest = distance, nearest = onEdge;
  }
  return isInside ? point : nearest;
}

XyPoint kelvinToXy(int kelvin) {
  const double t = std::clamp(kelvin, 1000, 25000);
  const double x = t <= 7000 ? ((-4.607e9 / t + 2.9678e6) / t + 99.11) / t + 0.244063
                             : ((-2.0064e9 / t + 1.9018e6) / t + 247.48) / t + 0.23704;
  return {std::clamp(x, 0.0, 1.0), std::clamp((-3 * x + 2.87) * x - 0.275, 0.001, 1.0)};
}

double wrapTurn(double turn) {
  const double wrapped = turn - std::floor(turn);
  return wrapped >= 1 ? 0 : wrapped;  // A tiny negative turn rounds up to 1.
}

double shortestHueDelta(double difference) {
  const double wrapped = wrapTurn(difference);
  return wrapped > 0.5 ? wrapped - 1 : wrapped;
}

double lerpHueWrapped(double from, double to, double t) {
  return wrapTurn(from + shortestHueDelta(to - from) * t);
}

double valueOnRing(std::span<const RingPoint> ring, double place) {
  for (size_t j = 0; j < ring.size(); ++j) {
    const RingPoint& from = ring[j];
    const RingPoint& to = ring[(j + 1) % ring.size()];
    const double gap = wrapTurn(to.place - from.place);
    const double step = wrapTurn(place - from.place);
    if (step < gap) return lerpHueWrapped(from.value, to.value, step / gap);
  }
  return ring.front().value;
}

double wheelHueAt(double position) { return valueOnRing(hues, position); }

double hueToWheelPosition(double hue) { return valueOnRing(positions, hue); }

XyPoint fallbackDisplayPointToXy(QPointF point) {
  constexpr double fullTurn = 2 * std::numbers::pi;
  const double angle = wrapTurn(std::atan2(-point.y(), point.x()) / fullTurn);
  const double radius = std::clamp(std::hypot(point.x(), point.y()), 0.0, 1.0);
  const XyPoint rim = rgbToXy(pureHue(wheelHueAt(angle + 0.5)));
  return {std::lerp(whiteXOnLocus(rim), rim.x, radius * radius), rim.y};
}

QColor fallbackDisplayPointToColor(QPointF displayPoint) {
  return xyToColor(fallbackDisplayPointToXy(displayPoint));
}

QColor fallbackTemperaturePointToColor(QPointF displayPoint) {
  // From a candle to a blue sky.
  constexpr RgbColor whites[] = {
      {1, 0.31, 0}, {1, 0.52, 0.24}, {1, 0.72, 0.4}, {0.98, 0.91, 0.82}, {0.55, 0.76, 1}};
  const double place = 4 * std::clamp((displayPoint.y() + 1) / 2, 0.0, 1.0);
  const int before = std::min(int(place), 3);
  const RgbColor& from = whites[before];
  const RgbColor& to = whites[before + 1];
  const double t = place - before;
  return RgbColor{std::lerp(from.red, to.red, t), std::lerp(from.green, to.green, t),
                  std::lerp(from.blue, to.blue, t)}
      .toColor();
}

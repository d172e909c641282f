#include "oklab.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "color_maths.h"

namespace {
constexpr double fullCircle = 2 * std::numbers::pi;
constexpr double grey = 0.005;  // Below this chroma a hue is noise.

double wrapAngle(double angle) { return angle - fullCircle * std::floor(angle / fullCircle); }
}  // namespace

OklabColor OklabColor::fromColor(const QColor& color) {
  // Not in 8-bit steps: an animation feeds its own small steps back in.
  const double red = srgbToLinear(color.redF());
  const double green = srgbToLinear(color.greenF());
  const double blue = srgbToLinear(color.blueF());
  const double l = std::cbrt(0.4122214708 * red + 0.5363325363 * green + 0.0514459929 * blue);
  const double m = std::cbrt(0.2119034982 * red + 0.6806995451 * green + 0.1073969566 * blue);
  const double s = std::cbrt(0.0883024619 * red + 0.2817188376 * green + 0.6299787005 * blue);
  return {0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
          1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
          0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s};
}

QColor OklabColor::toColor(double opacity) const {
  const double l = std::pow(lightness + 0.3963377774 * a + 0.2158037573 * b, 3);
  const double m = std::pow(lightness - 0.1055613458 * a - 0.0638541728 * b, 3);
  const double s = std::pow(lightness - 0.0894841775 * a - 1.291485548 * b, 3);
  const auto channel = [](double linear) {
    return float(std::clamp(linearToSrgb(std::clamp(linear, 0.0, 1.0)), 0.0, 1.0));
  };
  return QColor::fromRgbF(channel(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s),
                          channel(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s),
                          channel(-0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s),
                          float(std::clamp(opacity, 0.0, 1.0)));
}

double OklabColor::distanceTo(const OklabColor& other) const {
  return std::hypot(lightness - other.lightness, a - other.a, b - other.b);
}

OklabColor OklabColor::lerp(const OklabColor& from, const OklabColor& to, double t) {
  t = std::clamp(t, 0.0, 1.0);
  return {std::lerp(from.lightness, to.lightness, t), std::lerp(from.a, to.a, t),
          std::lerp(from.b, to.b, t)};
}

OklchColor OklchColor::fromColor(const QColor& color) {
  const OklabColor lab = OklabColor::fromColor(color);
  return {lab.lightness, std::hypot(lab.a, lab.b), wrapAngle(std::atan2(lab.b, lab.a))};
}

OklabColor OklchColor::toLab() const {
  return {lightness, chroma * std::cos(hue), chroma * std::sin(hue)};
}

QColor OklchColor::toColor(double opacity) const { return toLab().toColor(opacity); }

OklchColor OklchColor::lerp(const OklchColor& from, const OklchColor& to, double t) {
  t = std::clamp(t, 0.0, 1.0);
  double hue = wrapAngle(from.hue + std::remainder(to.hue - from.hue, fullCircle) * t);
  if (to.chroma < grey) hue = from.hue;
  if (from.chroma < grey) hue = to.hue;
  return {std::lerp(from.lightness, to.lightness, t), std::lerp(from.chroma, to.chroma, t), hue};
}

QColor blendColorsOklch(const QColor& from, const QColor& to, double t) {
  t = std::clamp(t, 0.0, 1.0);
  return OklchColor::lerp(OklchColor::fromColor(from), OklchColor::fromColor(to), t)
      .toColor(std::lerp(double(from.alphaF()), double(to.alphaF()), t));
}

QList<QColor> blendPaletteOklab(const QList<QColor>& colors, int count) {
  if (colors.size() < 2) {
    return QList<QColor>(count, colors.isEmpty() ? QColor(0x23, 0x8D, 0xFF) : colors.first());
  }
  if (count <= 1) return {colors.first()};
  QList<QColor> result;
  for (int j = 0; j < count; ++j) {
    const double place = double(j) / (count - 1) * double(colors.size() - 1);
    const int before = std::clamp(int(place), 0, int(colors.size()) - 2);
    const double soft = (1 - std::cos(std::numbers::pi * (place - before))) / 2;
    result.append(OklabColor::lerp(OklabColor::fromColor(colors[before]),
                                   OklabColor::fromColor(colors[before + 1]), soft)
                      .toColor());
  }
  return result;
}

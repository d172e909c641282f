/*
 * Converts screen colours to Oklab and its polar form, and blends them there. The polar
 * conversions go through the Lab ones, so both forms rest on the same colour maths. Neither form
 * holds opacity: a blend has to carry it separately, or its result is opaque.
 */
#include "oklab.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "color/oklab.h"

namespace {
constexpr double fullCircle = 2 * std::numbers::pi;
constexpr double grey = 0.005;  // Below this chroma a hue is noise.

// For -90 degrees the floor is -1, so a full circle is added and 270 remains.
double wrapAngle(double angle) { return angle - fullCircle * std::floor(angle / fullCircle); }
}  // namespace

OklabColor OklabColor::fromColor(const QColor& color) {
  // Not in 8-bit steps: an animation feeds its own small steps back in.
  const auto [L, a, b] = hue_recovered::SrgbToOklab({color.redF(), color.greenF(), color.blueF()});
  return {L, a, b};
}

QColor OklabColor::toColor(double opacity) const {
  const auto [red, green, blue] = hue_recovered::OklabToSrgb({lightness, a, b});
  // Qt answers an opacity outside 0 to 1 with an invalid colour, hence the clamp.
  return QColor::fromRgbF(float(red), float(green), float(blue),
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
  // The remainder is the short way round, at most half a circle: from 350 to 10 degrees it is +20,
  // so halfway lies 0 and not 180.
  double hue = wrapAngle(from.hue + std::remainder(to.hue - from.hue, fullCircle) * t);
  // A grey end takes the hue of the other. When both are grey, the second check decides for that
  // of `to`.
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
    // The last colour has no successor, so its place counts as the end of the segment before. With
    // 3 colours and 5 places, j = 4 gives place 2, segment 1 and a full step.
    const int before = std::clamp(int(place), 0, int(colors.size()) - 2);
    const double soft = (1 - std::cos(std::numbers::pi * (place - before))) / 2;
    result.append(OklabColor::lerp(OklabColor::fromColor(colors[before]),
                                   OklabColor::fromColor(colors[before + 1]), soft)
                      .toColor());
  }
  return result;
}

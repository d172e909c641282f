#pragma once

#include <QColor>
#include <QPointF>
#include <QString>
#include <cmath>

// A plain point of the CIE 1931 diagram to calculate with. Nothing about it is checked; a
// Chromaticity is the checked kind.
struct XyPoint {
  double x = 0;
  double y = 0;

  // Rounding on the way through a conversion makes no other colour.
  friend bool operator==(const XyPoint& a, const XyPoint& b) {
    return std::abs(a.x - b.x) < 1e-9 && std::abs(a.y - b.y) < 1e-9;
  }
  friend XyPoint operator+(const XyPoint& a, const XyPoint& b) { return {a.x + b.x, a.y + b.y}; }
  friend XyPoint operator-(const XyPoint& a, const XyPoint& b) { return {a.x - b.x, a.y - b.y}; }
  friend XyPoint operator*(const XyPoint& a, double factor) { return {a.x * factor, a.y * factor}; }
};

// Daylight: what a colour without light counts as.
inline constexpr XyPoint whiteD65{0.3127, 0.329};

// One colour of a scene, of the colour wheel or of a light, as it is stored: what the light gets,
// what the screen shows, and where on the wheel it lies.
struct SceneColorPoint {
  double cieX = 0;
  double cieY = 0;
  QRgb rgbValue = 0xff000000;
  double normalizedX = 0;  // -1..1 from the left to the right edge of the wheel.
  double normalizedY = 0;

  XyPoint xy() const { return {cieX, cieY}; }
  QColor color() const { return QColor::fromRgba(rgbValue); }
  QPointF displayPoint() const { return {normalizedX, normalizedY}; }

  bool operator==(const SceneColorPoint&) const = default;
};

// For logs.
QString toString(const SceneColorPoint& point);

// A colour from the wheel, and the palette it was picked in: the same place on the wheel is another
// colour in another palette.
struct PickedColor {
  SceneColorPoint point;
  QString mappingKey;  // Empty when no particular palette is meant.

  static PickedColor create(XyPoint xy, QPointF displayPoint, const QColor& color,
                            const QString& mappingKey = {}) {
    return {{xy.x, xy.y, color.rgba(), displayPoint.x(), displayPoint.y()}, mappingKey};
  }

  XyPoint xy() const { return point.xy(); }
  QColor color() const { return point.color(); }
  QPointF displayPoint() const { return point.displayPoint(); }

  bool operator==(const PickedColor&) const = default;
};

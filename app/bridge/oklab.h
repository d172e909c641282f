#pragma once

#include <QColor>
#include <QList>

// Colours as the eye compares them: equal steps look equally large, and a mix of two colours is as
// bright as it should be.
struct OklabColor {
  double lightness = 0;
  double a = 0;
  double b = 0;

  static OklabColor fromColor(const QColor& color);
  QColor toColor(double opacity = 1) const;
  double distanceTo(const OklabColor& other) const;
  static OklabColor lerp(const OklabColor& from, const OklabColor& to, double t);
};

// The same by strength and hue, so that red fades into blue through purple, not through grey.
struct OklchColor {
  double lightness = 0;
  double chroma = 0;
  double hue = 0;  // Radians, 0 to 2 pi.

  static OklchColor fromColor(const QColor& color);
  OklabColor toLab() const;
  QColor toColor(double opacity = 1) const;
  static OklchColor lerp(const OklchColor& from, const OklchColor& to, double t);
};

QColor blendColorsOklch(const QColor& from, const QColor& to, double t);

// `count` colours spread evenly over the given ones, with soft steps between them.
QList<QColor> blendPaletteOklab(const QList<QColor>& colors, int count);

#pragma once

#include <QEasingCurve>
#include <QList>
#include <QRectF>
#include <chrono>
#include <vector>

#include "soft_shape.h"

// How a face shows the colours of its light or scene.
enum class CardAnimationStyle { Linear, Scrolling, Dynamics, ScatteredWithOrbs };

// Faces need at least two colours; without any they take the fallback.
QList<QColor> ensureGradientColors(const QList<QColor>& colors, const QColor& fallback);
// At most five, in an order that keeps neighbours apart.
QList<QColor> cardOrbColors(const QList<QColor>& colors, const QColor& fallback);
QList<QColor> cardColorsForStyle(const QList<QColor>& colors, const QColor& fallback,
                                 CardAnimationStyle style);

// Two lights on one wall. Their numbers alone would mix to mud.
Tone mixLight(const Tone& from, const Tone& to, double t);

// Colours at even distances, with soft steps between them.
class ColorRamp {
 public:
  ColorRamp() = default;
  // `steps`: into how many straight pieces the curve between two colours is broken.
  ColorRamp(const QList<QColor>& colors, const QEasingCurve& ease, int steps);

  Tone at(double place) const;          // 0 to 1; the ends go on beyond.
  Tone atMirrored(double place) const;  // Goes there and back for ever.
  // On the way from one ramp to another.
  static ColorRamp between(const ColorRamp& from, const ColorRamp& to, double t);

 private:
  std::vector<Tone> tones_;
};

// The shade over a lit face, from its top to its foot. Nothing over a dark one. The light reaches
// `letters` in any case, the height where they end, from 0 to 1.
ColorRamp buildShadeOverlayGradient(bool lit, double level, double letters = 0.5);

// How much light a screen gives off in this colour, 0 to 1, near enough.
double lightOf(const Tone& color);

// A face's colour under a black of the opacity `shade`, changed no more than its letters need: so
// deep that white ones stand out by `contrast` to 1, or so pale that dark ones do. 1 asks nothing.
Tone readable(const Tone& color, double shade, double contrast, bool darkLetters);

// How far a point lies along the diagonal of a rectangle: 0 at its top left, 1 at its bottom right.
double alongDiagonal(const QRectF& rect, QPointF point);

// A soft ball of one colour that fades away towards its edge.
struct Orb {
  QPointF centre;
  double radius;
  Tone tone;

  Tone over(const Tone& ground, QPointF point) const;
};

// One moment of two blobs that circle round the middle of a card, whose colours change in turn.
class AmbientBlobs {
 public:
  using Milliseconds = std::chrono::duration<double, std::milli>;
  AmbientBlobs(const QList<QColor>& colors, const QRectF& card, Milliseconds elapsed,
               Milliseconds cycle);
  Tone at(QPointF point) const;
  const Orb& first() const { return first_; }
  const Orb& second() const { return second_; }

 private:
  Tone ground_;
  Orb first_;
  Orb second_;
};

// A diagonal gradient with one or two orbs of the other colours.
class ScatteredOrbs {
 public:
  ScatteredOrbs(const QList<QColor>& colors, const QColor& fallback, const QRectF& card);
  Tone at(QPointF point) const;
  const std::vector<Orb>& orbs() const { return orbs_; }

 private:
  QRectF card_;
  ColorRamp base_;
  std::vector<Orb> orbs_;
};

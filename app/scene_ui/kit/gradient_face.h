#pragma once

#include <QQuickItem>
#include <QVariantAnimation>

#include "card_colors.h"
#include "observable.h"
#include "preview_clock.h"

// What a card shows of its light or scene: colours that stand, flow or drift, darkened by a shade
// that tells the brightness. Not `lit`, or without any colour, it is dark.
class GradientFace : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  // Letters on this face have to be dark.
  Q_PROPERTY(bool light READ isLight NOTIFY lightChanged)

 public:
  enum Style { Linear, Scrolling, Dynamics, ScatteredWithOrbs };
  Q_ENUM(Style)

  ADJUSTABLE(GradientFace, QList<QColor>, colors, setColors)
  // Stands in for missing colours; transparent for none.
  ADJUSTABLE(GradientFace, QColor, fallback, setFallback, Qt::transparent)
  ADJUSTABLE(GradientFace, Style, style, setStyle, Linear)
  ADJUSTABLE(GradientFace, bool, lit, setLit, true)
  ADJUSTABLE(GradientFace, bool, shaded, setShaded, true)
  ADJUSTABLE(GradientFace, bool, header, setHeader, false)  // Larger than a card, and shaded less.
  ADJUSTABLE(GradientFace, double, brightness, setBrightness, 1)
  ADJUSTABLE(GradientFace, double, radius, setRadius, 12)
  // Between these heights letters can be read on any colour; beyond them the face opens into the
  // colours themselves. From 0 for a face without letters.
  ADJUSTABLE(GradientFace, double, lettersFrom, setLettersFrom, 0)
  ADJUSTABLE(GradientFace, double, lettersTo, setLettersTo, 1e6)
  // Milliseconds of one way through the colours, for faces that move.
  ADJUSTABLE(GradientFace, double, period, setPeriod, 12000)

  explicit GradientFace(QQuickItem* parent = nullptr);
  bool isLight() const { return light_; }

 signals:
  void lightChanged();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  void componentComplete() override;

 private slots:
  void changeLook();

 private:
  void fadeTo(const QList<QColor>& colors, bool light);
  double fadeProgress() const;
  void updateMotion();
  void tick();
  bool isInWindow() const;
  std::function<Tone(QPointF)> colorsAt(const QRectF& card) const;

  bool light_ = false;
  bool reducedMotion_ = false;
  QList<QColor> shown_;  // Prepared for the style.
  ColorRamp ramp_;
  ColorRamp rampBefore_;
  ColorRamp shade_;
  ColorRamp shadeBefore_;
  bool lightBefore_ = false;
  QVariantAnimation fade_;  // From what was before to what is now.
  bool recolors_ = false;   // It is more than the letters that change.

  Subscription beat_;  // While it moves.
  PreviewClock::Milliseconds elapsed_{0};
  double way_ = 0;  // Of a flowing face, in periods: a new period goes on from here.
};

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
  // The colour for letters, which crosses over when what is behind them asks for the other one.
  Q_PROPERTY(QColor ink READ ink NOTIFY inkChanged)
  Q_PROPERTY(bool light READ isLight NOTIFY lightChanged)  // They have to be dark.
  // What stands at the foot has to be dark as well, since the light reaches it.
  Q_PROPERTY(bool lightFoot READ hasLightFoot NOTIFY lightChanged)

 public:
  enum Style { Linear, Scrolling, Dynamics, ScatteredWithOrbs };
  Q_ENUM(Style)

  ADJUSTABLE(GradientFace, QList<QColor>, colors, setColors)
  // Stands in for missing colours; transparent for none.
  ADJUSTABLE(GradientFace, QColor, fallback, setFallback, Qt::transparent)
  ADJUSTABLE(GradientFace, Style, style, setStyle, Linear)
  ADJUSTABLE(GradientFace, bool, lit, setLit, true)
  ADJUSTABLE(GradientFace, bool, shaded, setShaded, true)
  ADJUSTABLE(GradientFace, double, brightness, setBrightness, 1)
  ADJUSTABLE(GradientFace, double, radius, setRadius, 12)
  // Between these heights letters can be read on any colour; beyond them the face opens into the
  // colours themselves. From 0 for a face without letters.
  ADJUSTABLE(GradientFace, double, lettersFrom, setLettersFrom, 0)
  ADJUSTABLE(GradientFace, double, lettersTo, setLettersTo, 1e6)
  ADJUSTABLE(GradientFace, bool, hasSlider, setHasSlider, false)  // At its foot.
  // Milliseconds of one way through the colours, for faces that move.
  ADJUSTABLE(GradientFace, double, period, setPeriod, 12000)

  explicit GradientFace(QQuickItem* parent = nullptr);
  QColor ink() const;
  bool isLight() const { return light_; }
  bool hasLightFoot() const { return lightFoot_; }

 signals:
  void inkChanged();
  void lightChanged();

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void componentComplete() override;
  void updatePolish() override;

 private slots:
  void changeLook() { polish(); }  // Once, however much changes before the next frame.

 private:
  bool changesSoftly() const { return isDrawn_ && isVisible() && !reducedMotion_; }
  void fadeTo(const QList<QColor>& colors);
  double fadeProgress() const;
  void chooseInk();
  bool prefersDarkForeground() const;
  double lettersEnd() const { return std::min(lettersTo(), height()); }
  double contrastAt(double y, bool darkLetters) const;
  void updateMotion();
  void tick();
  bool isInWindow() const;
  std::function<Tone(QPointF)> colorsAt(const QRectF& card) const;

  bool isDrawn_ = false;
  bool light_ = false;
  bool lightFoot_ = false;
  QVariantAnimation inking_;  // From white letters, 0, to dark ones, 1.
  bool reducedMotion_ = false;
  QList<QColor> shown_;  // Prepared for the style.
  ColorRamp ramp_;
  ColorRamp rampBefore_;
  ColorRamp shade_;
  ColorRamp shadeBefore_;
  QVariantAnimation fade_;  // From what was before to what is now.

  Subscription beat_;  // While it moves.
  PreviewClock::Milliseconds elapsed_{0};
  PreviewClock::Milliseconds inkChosen_{0};
  double way_ = 0;  // Of a flowing face, in periods: a new period goes on from here.
};

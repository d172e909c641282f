#pragma once

#include <QQuickItem>
#include <QVariantAnimation>

#include "card_colors.h"
#include "observable.h"
#include "smooth_gradient.h"

// Behind a whole page: the colours of the lights glow down from its upper edge and fade into the
// dark, and a breath of them lies over all of it. Without colours it is plain.
class Backdrop : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(Backdrop, QList<QColor>, colors, setColors)  // The first four count.
  ADJUSTABLE(Backdrop, QColor, base, setBase, QColor(0x18, 0x1B, 0x1F))
  ADJUSTABLE(Backdrop, double, breath, setBreath, 0.1)  // At the upper edge; none at the lower one.
  ADJUSTABLE(Backdrop, int, changeTime, setChangeTime, 300)  // Milliseconds; 0 for at once.

 public:
  explicit Backdrop(QQuickItem* parent = nullptr);

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;
  void componentComplete() override;

 private slots:
  void changeLook();

 private:
  ColorRamp ring_;  // Round the middle of the upper edge, transparent without colours.
  ColorRamp ringBefore_;
  ColorRamp row_;  // The same colours from left to right.
  ColorRamp rowBefore_;
  bool reducedMotion_ = false;
  QVariantAnimation fade_;
};

// Behind a page about certain colours: two soft glows on a dark ground that is darkest at its lower
// right. Without colours it has a tint of its own.
class Atmosphere : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(Atmosphere, QList<QColor>, colors, setColors)
  ADJUSTABLE(Atmosphere, double, intensity, setIntensity, 0.22)

 public:
  explicit Atmosphere(QQuickItem* parent = nullptr);

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

 private slots:
  void repaint() { update(); }
};

// What the atmosphere is tinted with: at least three colours that carry their opacity.
QList<QColor> atmosphereTintColors(const QList<QColor>& colors, double intensity,
                                   const WheelGradient& wheel = {});

#pragma once

#include <QQuickItem>

#include "observable.h"

// A rounded rectangle as QML's own cannot draw it: with a gradient in any direction, as a line of
// any width, or with a soft edge, which makes shadows and glows. It may reach beyond the item.
class SoftRect : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  // Around begins in the middle and ends at `reach`, a share of the shorter side.
  enum Direction { Down, Along, Diagonal, Around };
  Q_ENUM(Direction)

  ADJUSTABLE(SoftRect, QList<QColor>, colors, setColors)
  ADJUSTABLE(SoftRect, Direction, direction, setDirection, Down)
  ADJUSTABLE(SoftRect, double, reach, setReach, 0.5)
  ADJUSTABLE(SoftRect, double, radius, setRadius, 0)
  ADJUSTABLE(SoftRect, double, line, setLine, 0)      // Inside the edge; 0 fills.
  ADJUSTABLE(SoftRect, double, outset, setOutset, 0)  // How far the edge lies outside the item.
  ADJUSTABLE(SoftRect, double, blur, setBlur, 0)      // As of a shadow in a drawing program.
  // Makes it the shadow of the item, this far below it; nothing is drawn under the item itself.
  ADJUSTABLE(SoftRect, double, drop, setDrop, -1)
  // The upper corners lie this far above the item: it is the foot of something larger.
  ADJUSTABLE(SoftRect, double, hidden, setHidden, 0)

  explicit SoftRect(QQuickItem* parent = nullptr);

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

 private slots:
  void repaint() { update(); }
};

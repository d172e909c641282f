#pragma once

#include <QPolygonF>
#include <QQuickPaintedItem>

#include "observable.h"

// The lines over a wheel along which a light's colours change, in the coordinates of the item's
// parent. It takes the place that they need: between pins on the rim, a line leaves the wheel.
class GradientPath : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(GradientPath, QList<QPolygonF>, lines, setLines)

 public:
  explicit GradientPath(QQuickItem* parent = nullptr);
  void paint(QPainter* painter) override;
};

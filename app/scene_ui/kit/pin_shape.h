#pragma once

#include <QImage>
#include <QPainterPath>
#include <QQuickPaintedItem>

#include "observable.h"

// The coloured shape of a pin with its shadow. The head's centre is that of the item.
class PinShape : public QQuickPaintedItem {
  Q_OBJECT
  QML_ELEMENT
  ADJUSTABLE(PinShape, QColor, color, setColor, Qt::white)
  ADJUSTABLE(PinShape, double, diameter, setDiameter, 48)
  ADJUSTABLE(PinShape, double, drop, setDrop, 1)
  ADJUSTABLE(PinShape, double, rim, setRim, 0)  // Width of its white edge.
  ADJUSTABLE(PinShape, bool, shadowed, setShadowed, true)
  // What stands on it has to be dark.
  Q_PROPERTY(bool isLight READ isLight NOTIFY colorChanged)

 public:
  explicit PinShape(QQuickItem* parent = nullptr);

  bool isLight() const;
  void paint(QPainter* painter) override;

 private slots:
  void repaint();

 private:
  const QImage& shadowOf(const QPainterPath& shape, double scale);

  // The costly part of it. It lasts while only the colour changes, as under a pin in hand.
  QImage shadow_;
  QPainterPath shadowShape_;
};

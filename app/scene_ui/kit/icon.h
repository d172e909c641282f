#pragma once

#include <QImage>
#include <QQuickItem>

#include "observable.h"

// A line picture of the kit in any colour and size: Icon { picture: "add" } shows images/add.svg.
class Icon : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(double size READ implicitWidth WRITE setSize NOTIFY implicitWidthChanged)

 public:
  ADJUSTABLE(Icon, QString, picture, setPicture)
  ADJUSTABLE(Icon, QColor, color, setColor, Qt::white)  // The theme's text.
  ADJUSTABLE(Icon, bool, mirror, setMirror, false)

  explicit Icon(QQuickItem* parent = nullptr);

 protected:
  QSGNode* updatePaintNode(QSGNode* node, UpdatePaintNodeData*) override;

 private slots:
  void repaint();

 private:
  void setSize(double size) { setImplicitSize(size, size); }

  QString drawnPicture_;
  QImage drawn_;  // Kept, since a colour often fades.
};

#include "gradient_path.h"

#include <QPainter>

GradientPath::GradientPath(QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  // While a pin is carried, the lines change with every frame and nobody sees them.
  const auto repaint = [this] {
    if (isVisible()) update();
  };
  connect(this, &GradientPath::linesChanged, this, repaint);
  connect(this, &QQuickItem::visibleChanged, this, repaint);
}

void GradientPath::paint(QPainter* painter) {
  const auto draw = [&](double opacity, Qt::GlobalColor color, double width) {
    QColor ink(color);
    ink.setAlphaF(float(opacity));
    painter->setPen(QPen(ink, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    for (const QPolygonF& line : lines()) {
      if (line.size() > 1) painter->drawPolyline(line);
    }
  };
  // A shadow as narrow as this needs no blur: it grows fainter in three steps.
  for (const double width : {4.8, 3.6, 2.4}) draw(0.04, Qt::black, width);
  draw(0.85, Qt::white, 2);
}

#include "moc_gradient_path.cpp"

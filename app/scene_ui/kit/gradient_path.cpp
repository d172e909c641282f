#include "gradient_path.h"

#include <QPainter>

#include "soft_painting.h"

GradientPath::GradientPath(QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  connect(this, &GradientPath::linesChanged, this, [this] { update(); });
}

void GradientPath::paint(QPainter* painter) {
  const auto draw = [this](QPainter& on, double opacity, Qt::GlobalColor color, double width) {
    QColor ink(color);
    ink.setAlphaF(float(opacity));
    on.setPen(QPen(ink, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    for (const QPolygonF& line : lines()) {
      if (line.size() > 1) on.drawPolyline(line);
    }
  };
  paintSoftly(*painter, boundingRect(), 0.8,
              [&](QPainter& soft) { draw(soft, 0.12, Qt::black, 2.4); });
  draw(*painter, 0.85, Qt::white, 2);
}

#include "moc_gradient_path.cpp"

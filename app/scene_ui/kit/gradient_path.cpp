#include "gradient_path.h"

#include <QPainter>

static constexpr double kReach = 2.4;  // Of the shadow, to each side of a line.

GradientPath::GradientPath(QQuickItem* parent) : QQuickPaintedItem(parent) {
  setAntialiasing(true);
  // While a pin is carried, the lines change with every frame and nobody sees them.
  const auto show = [this] {
    if (!isVisible()) return;
    QRectF area;
    for (const QPolygonF& line : lines()) area |= line.boundingRect();
    const QRectF inked = area.adjusted(-kReach, -kReach, kReach, kReach).toAlignedRect();
    setPosition(inked.topLeft());
    setSize(inked.size());
    update();
  };
  connect(this, &GradientPath::linesChanged, this, show);
  connect(this, &QQuickItem::visibleChanged, this, show);
}

void GradientPath::paint(QPainter* painter) {
  painter->translate(-position());
  const auto draw = [&](double opacity, Qt::GlobalColor color, double width) {
    QColor ink(color);
    ink.setAlphaF(float(opacity));
    painter->setPen(QPen(ink, width, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    for (const QPolygonF& line : lines()) {
      if (line.size() > 1) painter->drawPolyline(line);
    }
  };
  // A shadow as narrow as this needs no blur: it grows fainter in three steps.
  for (const double width : {2 * kReach, 3.6, 2.4}) draw(0.04, Qt::black, width);
  draw(0.85, Qt::white, 2);
}

#include "moc_gradient_path.cpp"

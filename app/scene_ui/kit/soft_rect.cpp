/*
 * Describes the item's properties as one SoftShape, which paintSoftShape() turns into a node. The
 * colour of a point comes in two steps: `place` maps it to a position by the direction, and the
 * ramp gives the colour there.
 */
#include "soft_rect.h"

#include <algorithm>
#include <cmath>

#include "any_change.h"
#include "card_colors.h"

SoftRect::SoftRect(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  onAnyChange(this, staticMetaObject, "repaint()");
}

QSGNode* SoftRect::updatePaintNode(QSGNode* node, UpdatePaintNodeData*) {
  const QRectF rect = boundingRect();
  if (rect.isEmpty() || colors().isEmpty()) return paintSoftShape(node, window(), {});
  const ColorRamp ramp(colors(), QEasingCurve::Linear, 1);
  const auto place = [&](QPointF point) {
    const QPointF step = point - rect.topLeft();
    switch (direction()) {
      case Down:
        return step.y() / rect.height();
      case Along:
        return step.x() / rect.width();
      case Diagonal:
        return alongDiagonal(rect, point);
      case Around:
        break;
    }
    const QPointF fromMiddle = point - rect.center();
    return std::hypot(fromMiddle.x(), fromMiddle.y()) /
           (reach() * std::min(rect.width(), rect.height()));
  };
  // A line lies half on either side of the outline. With a line of 4 and no outset this is -2, so
  // the outline moves in by 2 and the line ends at the item's border.
  const double reaches = outset() - line() / 2;  // To the middle of the line.
  // The default of -1 must not move the shape up, though castFrom gets it unchanged.
  const double fall = std::max(0.0, drop());
  SoftShape shape{
      .shape = rect.adjusted(-reaches, fall - reaches - hidden(), reaches, fall + reaches),
      .radius = std::max(0.0, radius() - line() / 2),
      .line = line(),
      .blur = 2.6 * blur(),  // The whole width of the soft edge.
      .castFrom = drop(),
      .toneAt = [&](QPointF point) { return ramp.at(place(point)); }};
  // Cuts off the part that was raised above the item.
  if (hidden() > 0) shape.area = rect;
  // Where the colour stays the same, one cell is enough.
  constexpr double endless = 1e6;
  const bool isPlain = colors().size() == 1;
  // Down changes only from top to bottom, so a single column of cells holds it; with Along it is a
  // single row.
  if (isPlain || direction() == Down) shape.cell.setWidth(endless);
  if (isPlain || direction() == Along) shape.cell.setHeight(endless);
  return paintSoftShape(node, window(), shape);
}

#include "moc_soft_rect.cpp"

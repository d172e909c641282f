#include "wheel_canvas_geometry.h"

#include <cmath>

QPointF WheelCanvasGeometry::displayPointToCanvasOffset(QPointF displayPoint) const {
  return (displayPoint + QPointF(1, 1)) * (size / 2) + QPointF(left, top);
}

QPointF WheelCanvasGeometry::toWheelUnit(QPointF canvasOffset) const {
  if (size <= 0) return {0, 0};  // A page that has no room for it.
  return (canvasOffset - QPointF(left, top)) / (size / 2) - QPointF(1, 1);
}

QPointF clampToUnitDisk(QPointF displayPoint) {
  const double radius = std::hypot(displayPoint.x(), displayPoint.y());
  if (!std::isfinite(radius)) return {0, 0};
  return radius > 1 ? displayPoint / radius : displayPoint;
}

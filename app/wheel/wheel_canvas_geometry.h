#pragma once

#include <QPointF>

// The square on a page in which the colour wheel lies, in logical pixels.
//
// On the wheel itself everything has a display point: -1 to 1 from left to right and from top to
// bottom, whatever the size of the window. The colours fill the disc of radius 1.
struct WheelCanvasGeometry {
  double size = 300;
  double left = 24;
  double top = 60;

  QPointF displayPointToCanvasOffset(QPointF displayPoint) const;
  // What lies beside the wheel gets a display point outside of the disc.
  QPointF toWheelUnit(QPointF canvasOffset) const;

  bool operator==(const WheelCanvasGeometry&) const = default;
};

// The nearest point on the wheel: what lies outside comes to the rim, in the same direction.
QPointF clampToUnitDisk(QPointF displayPoint);

/*
 * Joins four curves around a head of radius 1 and scales the result. Only the lower two change
 * with `drop`: at 1, a radius of 24 puts the tip 36 below the centre.
 */
#include "pin_path.h"

#include <QTransform>
#include <algorithm>
#include <cmath>

QPainterPath buildPinPath(double drop, double radius) {
  const double t = std::clamp(drop, 0.0, 1.0);
  constexpr double round = 0.5522847;  // Makes a quarter of a circle of a curve.
  const double side = std::lerp(0.55228, 0.4, t);
  const double waist = std::lerp(0.55228, 0.9, t);
  const double neck = std::lerp(1.0, 0.8, t);
  const double tip = std::lerp(1.0, 1.5, t);
  QPainterPath path;
  path.moveTo(-1, 0);
  path.cubicTo(-1, -round, -round, -1, 0, -1);
  path.cubicTo(round, -1, 1, -round, 1, 0);
  path.cubicTo(1, side, waist, neck, 0, tip);
  path.cubicTo(-waist, neck, -1, side, -1, 0);
  path.closeSubpath();
  return QTransform::fromScale(radius, radius).map(path);
}

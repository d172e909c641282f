/*
 * Looks the height up on two easing curves, one for level 0 and one for level 1, and blends them
 * by the level: at the foot the alpha runs from 0.85 down to 0.35.
 */
#include "shade.h"

#include <algorithm>
#include <cmath>

QEasingCurve cubicBezier(double x1, double y1, double x2, double y2) {
  QEasingCurve curve(QEasingCurve::BezierSpline);
  curve.addCubicBezierSegment({x1, y1}, {x2, y2}, {1, 1});
  return curve;
}

double shadeOverlayAlpha(double level, double position) {
  static const QEasingCurve dimmest = cubicBezier(0.6, 0, 0.5, 1);
  static const QEasingCurve brightest = cubicBezier(0.35, 0, 1, 1);
  position = std::clamp(position, 0.0, 1.0);
  return std::lerp(0.85 * dimmest.valueForProgress(position),
                   0.35 * brightest.valueForProgress(position), std::clamp(level, 0.0, 1.0));
}

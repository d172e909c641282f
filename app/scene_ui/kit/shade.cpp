#include "shade.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "color_maths.h"

namespace {

double luminanceOf(const QColor& color) {
  const auto [red, green, blue] = RgbColor::of(color);
  return 0.2126 * srgbToLinear(red) + 0.7152 * srgbToLinear(green) + 0.0722 * srgbToLinear(blue);
}

}  // namespace

QEasingCurve cubicBezier(double x1, double y1, double x2, double y2) {
  QEasingCurve curve(QEasingCurve::BezierSpline);
  curve.addCubicBezierSegment({x1, y1}, {x2, y2}, {1, 1});
  return curve;
}

double shadeOverlayAlpha(ShadeVariant variant, double level, double position) {
  static const QEasingCurve dimmest = cubicBezier(0.6, 0, 0.5, 1);
  static const QEasingCurve brightest = cubicBezier(0.35, 0, 1, 1);
  position = std::clamp(position, 0.0, 1.0);
  const double dim =
      (variant == ShadeVariant::Card ? 0.85 : 0.45) * dimmest.valueForProgress(position);
  const double full = 0.35 * brightest.valueForProgress(position);
  return std::lerp(dim, full, std::clamp(level, 0.0, 1.0));
}

bool prefersDarkForeground(const QList<QColor>& colors, bool lit) {
  if (!lit || colors.isEmpty()) return false;
  // Contrasts are quotients, so that their mean is that of their logarithms.
  const double sum = std::accumulate(
      colors.begin(), colors.end(), 0.0,
      [](double sum, const QColor& color) { return sum + std::log(luminanceOf(color) + 0.05); });
  return sum / double(colors.size()) > std::log(0.35);
}

QColor foregroundColorOverColors(const QList<QColor>& colors, bool lit) {
  return prefersDarkForeground(colors, lit) ? QColor(10, 13, 16) : QColor(Qt::white);
}

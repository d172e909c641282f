#include "shade.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "color_maths.h"

namespace {

double luminanceUnder(const QColor& color, double shade) {
  const auto [red, green, blue] = RgbColor::of(color);
  const double light = 1 - shade;
  return 0.2126 * srgbToLinear(red * light) + 0.7152 * srgbToLinear(green * light) +
         0.0722 * srgbToLinear(blue * light);
}

}  // namespace

QEasingCurve cubicBezier(double x1, double y1, double x2, double y2) {
  QEasingCurve curve(QEasingCurve::BezierSpline);
  curve.addCubicBezierSegment({x1, y1}, {x2, y2}, {1, 1});
  return curve;
}

double shadeOverlayAlpha(ShadeVariant variant, double level, double position) {
  static const QEasingCurve dimCard = cubicBezier(0, 0, 0.1, 1);
  static const QEasingCurve dimHeader = cubicBezier(0.25, 0, 0.4, 1);
  static const QEasingCurve bright = cubicBezier(0.35, 0, 1, 1);
  const bool isCard = variant == ShadeVariant::Card;
  position = std::clamp(position, 0.0, 1.0);
  const double dim =
      (isCard ? 0.7 : 0.6) * (isCard ? dimCard : dimHeader).valueForProgress(position);
  const double full = 0.45 * bright.valueForProgress(position);
  return std::clamp(std::lerp(dim, full, std::clamp(level, 0.0, 1.0)), 0.0, 1.0);
}

bool prefersDarkForeground(const QList<QColor>& colors, bool lit, double level,
                           ShadeVariant variant) {
  if (!lit || colors.isEmpty()) return false;
  const double shade = shadeOverlayAlpha(variant, level, 0.5);
  const double sum = std::accumulate(
      colors.begin(), colors.end(), 0.0,
      [&](double sum, const QColor& color) { return sum + luminanceUnder(color, shade); });
  return sum / double(colors.size()) > 0.52;
}

QColor foregroundColorOverColors(const QList<QColor>& colors, bool lit, double level,
                                 ShadeVariant variant) {
  return prefersDarkForeground(colors, lit, level, variant) ? QColor(10, 13, 16, 204)
                                                            : QColor(Qt::white);
}

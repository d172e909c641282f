/*
 * Brings any non-empty list to kLightColors colours. Equal colours are repeated without asking the
 * wheel; otherwise the wheel's answer is used, and resamplePalette steps in when there is no
 * wheel, an empty answer or an exception.
 */
#include "smooth_gradient.h"

#include <algorithm>

#include "device_capabilities.h"
#include "log.h"
#include "palette_resampling.h"
#include "tasks.h"

QList<QColor> smoothGradientColors(const QList<QColor>& colors, const WheelGradient& wheel) {
  if (colors.isEmpty()) return {};
  const auto isFirst = [&](const QColor& color) { return color.rgba() == colors.first().rgba(); };
  if (std::ranges::all_of(colors, isFirst)) return QList<QColor>(kLightColors, colors.first());
  try {
    if (const QList<QColor> way = wheel ? wheel(colors, kLightColors) : QList<QColor>();
        !way.isEmpty()) {
      return way;
    }
  } catch (...) {
    appLog("[HueCppSmoothGradient] Native FFI gradient fallback: " +
           describe(std::current_exception()));
  }
  return resamplePalette(colors, kLightColors);
}

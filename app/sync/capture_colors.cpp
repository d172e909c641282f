/*
 * Prepares captured values for display: five cells of the grid, a colour in CIE xyY, and a
 * gradient that depends on a level. The functions keep no state and do not call each other.
 */
#include "capture_colors.h"

#include <cmath>

#include "color_maths.h"

QList<QColor> edgeSamples(const ScreenColorGrid& grid) {
  const auto& cells = grid.colors;
  // The cells lie row by row, so the middle of the upper row is 1, of the lower 7, and the left
  // and right neighbours of the centre 4 are 3 and 5.
  return {cells[1], cells[7], cells[3], cells[5], cells[4]};
}

XyYColor srgbToXyY(const QColor& color) {
  const double red = srgbToLinear(color.red() / 255.0);
  const double green = srgbToLinear(color.green() / 255.0);
  const double blue = srgbToLinear(color.blue() / 255.0);
  // The matrix takes linear sRGB to XYZ, hence the conversion above. White gives 0.9505, 1 and
  // 1.089, so x is about 0.3127 and y about 0.329.
  const double x = 0.4124 * red + 0.3576 * green + 0.1805 * blue;
  const double y = 0.2126 * red + 0.7152 * green + 0.0722 * blue;
  const double z = 0.0193 * red + 0.1192 * green + 0.9505 * blue;
  const double sum = x + y + z;
  // For black the sum is 0, and the division would give NaN.
  return sum > 0 ? XyYColor{x / sum, y / sum, y} : XyYColor{};
}

QList<QColor> rhythmGradientColors(double level) {
  const auto color = [level](double way, double start, double saturation, double value) {
    // Qt wants the hue as 0..1. The third colour at level 1 reaches 120 + 320 = 440 degrees, which
    // wraps to 80 and becomes about 0.222.
    return QColor::fromHsvF(float(std::fmod(way * level + start, 360) / 360), float(saturation),
                            float(value));
  };
  return {color(60, 200, 0.85, 0.95), color(90, 260, 0.9, 1), color(120, 320, 0.95, 1),
          color(70, 30, 0.9, 0.95), color(80, 120, 0.85, 0.9)};
}

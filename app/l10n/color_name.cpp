/*
 * Names a colour in two steps: its saturation decides between white, a light shade and the plain
 * name, and nameOfHue() finds the word for the hue.
 */
#include "color_name.h"

#include "translate.h"

static QString nameOfHue(int hue) {
  // Each reaches up to its number of degrees.
  if (hue < 15) return translate(QStringLiteral("color_red"));
  // The limits must rise, as each test relies on those before it: 44 is orange, 45 yellow. Red
  // lies at both ends of the circle.
  if (hue < 45) return translate(QStringLiteral("color_orange"));
  if (hue < 70) return translate(QStringLiteral("color_yellow"));
  if (hue < 160) return translate(QStringLiteral("color_green"));
  if (hue < 195) return translate(QStringLiteral("color_turquoise"));
  if (hue < 255) return translate(QStringLiteral("color_blue"));
  if (hue < 290) return translate(QStringLiteral("color_purple"));
  if (hue < 345) return translate(QStringLiteral("color_pink"));
  return translate(QStringLiteral("color_red"));
}

QString nameOfColor(const QColor& color) {
  const float saturation = color.hsvSaturationF();
  // Has to come before the hue, which is -1 for a colour without any and would pass as red.
  if (saturation < 0.1f) return translate(QStringLiteral("color_white"));
  const QString hue = nameOfHue(color.hsvHue());
  if (saturation >= 0.5f) return hue;
  return translateWithParams(QStringLiteral("color_light"), {{QStringLiteral("color"), hue}});
}

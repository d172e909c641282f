#include "color_values.h"

#include <QLocale>

QString toString(const SceneColorPoint& point) {
  const auto number = [](double value) {
    return QString::number(value, 'f', QLocale::FloatingPointShortest);
  };
  return QStringLiteral("XyyColorData(x: %1, y: %2, rgb: %3, normalized: (%4, %5))")
      .arg(number(point.cieX), number(point.cieY), point.color().name(QColor::HexArgb),
           number(point.normalizedX), number(point.normalizedY));
}

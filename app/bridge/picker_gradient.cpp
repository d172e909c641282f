/*
 * Turns the given colours into wheel points, has a path laid through them and turns its stops back
 * into colours. The path is asked for 2 to 32 stops whatever the count, so a last resampling
 * brings the list to the wanted size.
 */
#include "picker_gradient.h"

#include <algorithm>
#include <cmath>

#include "hue_cpp_picker_mapper.h"
#include "picker_path.h"

QList<QColor> buildNativePickerGradient(HueCppPickerMapper& mapper, PickerPathBinding& paths,
                                        const QList<QColor>& colors, int count) {
  constexpr int most = 8;
  const int used = std::min(int(colors.size()), most);
  if (used == 0) return {};
  QList<QPointF> points;
  for (int j = 0; j < used; ++j) {
    // More than eight colours are thinned evenly, both ends kept: 15 of them give j * 14 / 7, so
    // 0, 2, 4 and on to 14.
    const double place = used < most ? j : double(j) * double(colors.size() - 1) / (most - 1);
    points.append(mapper.pickerDisplayColorToPoint(colors[std::lround(place)]));
  }
  // The curve between the stops is not needed, and for many stops there would be no room for it.
  const PickerPath path = paths.buildNativePickerPath(std::clamp(count, 2, 32), points,
                                                      std::clamp(used, 2, 5), PickerCurve::None);
  QList<QColor> gradient;
  for (const QPointF stop : path.controls) {
    gradient.append(mapper.pickerDisplayPointToDisplayColor(stop));
  }
  // A count of 40 gets 32 stops, stretched to 40 here.
  return resampleColors(gradient, count);
}

QList<QColor> resampleColors(const QList<QColor>& colors, int count) {
  if (colors.isEmpty() || count == colors.size()) return colors;
  QList<QColor> result;
  for (int j = 0; j < count; ++j) {
    // Three colours spread over five lie at 0, 0.5, 1, 1.5 and 2. A count of one would divide by
    // zero.
    const double place = count == 1 ? 0 : double(j) * double(colors.size() - 1) / (count - 1);
    const auto before = qsizetype(place);
    const QColor from = colors[before];
    // The last place has no colour after it and blends with itself.
    const QColor to = colors[std::min(before + 1, colors.size() - 1)];
    const auto blend = [t = place - double(before)](float a, float b) {
      return float(std::lerp(a, b, t));
    };
    result.append(QColor::fromRgbF(blend(from.redF(), to.redF()), blend(from.greenF(), to.greenF()),
                                   blend(from.blueF(), to.blueF()),
                                   blend(from.alphaF(), to.alphaF())));
  }
  return result;
}

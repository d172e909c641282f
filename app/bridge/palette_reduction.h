#pragma once

#include <QColor>
#include <QList>
#include <algorithm>
#include <vector>

#include "color_maths.h"

struct HueAndLightness {
  double hue = 0;  // In turns.
  double lightness = 0;
};
HueAndLightness hueAndLightness(const RgbColor& color);

// At most four colours that stand for all, in an order that makes a pleasant gradient.
std::vector<RgbColor> reducePalette(const std::vector<RgbColor>& colors);

// Equal for lists that look equal; cheap to compare and to log.
QString colorSignature(const QList<QColor>& colors);

// Begins a list, sorted by hue, after the widest gap on the hue circle. `hueOf` answers in turns.
template <typename T, typename HueOf>
std::vector<T> rotateAfterLargestHueGap(std::vector<T> list, HueOf hueOf) {
  if (list.size() < 2) return list;
  size_t winner = 0;
  double widest = 0;
  for (size_t j = 0; j < list.size(); ++j) {
    const double gap = wrapTurn(hueOf(list[(j + 1) % list.size()]) - hueOf(list[j]));
    if (gap > widest) widest = gap, winner = j;
  }
  std::rotate(list.begin(), list.begin() + long((winner + 1) % list.size()), list.end());
  return list;
}

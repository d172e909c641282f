#pragma once

#include <QQuickItem>
#include <QQuickWindow>
#include <algorithm>
#include <vector>

#include "color_maths.h"

// How well each of these texts and signs can be told from the ground behind its strokes, as drawn
// and at the worst place: 1 not at all, 21 for black on white.
inline std::vector<double> contrastsOf(QQuickWindow& window, const QList<QQuickItem*>& signs) {
  const QImage drawn = window.grabWindow();
  std::vector<double> opacities;
  for (QQuickItem* sign : signs) {
    opacities.push_back(sign->opacity());
    sign->setOpacity(0);
  }
  const QImage ground = window.grabWindow();
  const auto lightOf = [](const QColor& color) {
    return 0.05 + 0.2126 * srgbToLinear(color.redF()) + 0.7152 * srgbToLinear(color.greenF()) +
           0.0722 * srgbToLinear(color.blueF());
  };
  std::vector<double> contrasts;
  for (qsizetype j = 0; j < signs.size(); ++j) {
    const QQuickItem& sign = *signs[j];
    signs[j]->setOpacity(opacities[size_t(j)]);
    const auto ink = sign.property("color").value<QColor>();
    const auto opacity = float(ink.alphaF() * opacities[size_t(j)]);
    const QRect place = sign.mapRectToScene(sign.boundingRect()).toAlignedRect() & ground.rect();
    double least = 21;
    for (int y = place.top(); y <= place.bottom(); ++y) {
      for (int x = place.left(); x <= place.right(); ++x) {
        const QColor below = ground.pixelColor(x, y);
        if (drawn.pixelColor(x, y) == below) continue;
        const auto mixed = [&](float from, float to) { return std::lerp(from, to, opacity); };
        // The edges of letters are soft; what counts is their full colour.
        const double stroke = lightOf(QColor::fromRgbF(mixed(below.redF(), ink.redF()),
                                                       mixed(below.greenF(), ink.greenF()),
                                                       mixed(below.blueF(), ink.blueF())));
        const double behind = lightOf(below);
        least = std::min(least, std::max(stroke, behind) / std::min(stroke, behind));
      }
    }
    contrasts.push_back(least);
  }
  return contrasts;
}

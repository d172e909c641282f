#pragma once

#include <QColor>
#include <QPointF>
#include <optional>

#include "color_values.h"

// Who gave a point of the wheel its colour.
enum class PalettePointSource { Device, Interaction, PaletteSync, PathRebuild, Scene };

// A colour for the wheel. Until it is placed it may have no display point, and no colour for the
// screen.
struct PaletteColorPoint {
  XyPoint xy{0.2, 0.2};
  std::optional<QPointF> displayPoint = {};
  std::optional<QColor> color = {};
  PalettePointSource source = PalettePointSource::Device;
  QString mappingKey = {};  // The palette in which it was picked.

  static PaletteColorPoint of(const PickedColor& color, PalettePointSource source) {
    return {color.xy(), color.displayPoint(), color.color(), source, color.mappingKey};
  }

  bool operator==(const PaletteColorPoint&) const = default;
};

// A place on the wheel and what is shown there.
struct PointColor {
  QPointF displayPoint;
  QColor color;

  bool operator==(const PointColor&) const = default;
};

// Black is no colour that a light can show.
bool isUsableColor(const std::optional<QColor>& color);

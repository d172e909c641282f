#pragma once

#include "colour_bridge.h"
#include "palette_anchors.h"
#include "palette_colors.h"

// Which colour lies where on a wheel: on the standard one, or on that of a palette of its own.
//
// What only the colour library knows throws where the library is missing or has no answer.
class WheelColors {
 public:
  explicit WheelColors(ColourBridge& bridge) : bridge_(bridge) {}

  // None: the standard wheel.
  void setSpecialPalette(const std::optional<PaletteAnchorSet>& palette);

  // Written into each colour that is picked here, so that its place is not taken for one of another
  // wheel.
  QString mappingKey() const;

  QColor colorAtPoint(QPointF displayPoint) const;
  PaletteColorPoint colorPointAtDisplayPoint(QPointF displayPoint) const;
  // Where a colour from elsewhere lies.
  PointColor pointColorForColor(XyPoint xy, const std::optional<QColor>& color = {}) const;

 private:
  ColourBridge& bridge_;
  std::optional<PaletteAnchorSet> palette_;
};

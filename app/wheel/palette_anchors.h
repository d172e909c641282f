#pragma once

#include "color_values.h"
#include "hue_cpp_picker_mapper.h"

struct ColorBridge;

// The colours that make a wheel of their own, and the key under which that wheel is known. The same
// anchors always have the same key.
struct PaletteAnchorSet {
  QString key;
  QList<PaletteAnchor> anchors;

  static PaletteAnchorSet of(const QList<PaletteAnchor>& anchors);

  friend bool operator==(const PaletteAnchorSet& a, const PaletteAnchorSet& b) {
    return a.key == b.key;
  }
};

// Moves each anchor to where its own wheel shows its colour. They stay where that wheel can't be
// made.
PaletteAnchorSet newPaletteAnchorSet(ColorBridge& bridge, const QList<PaletteAnchor>& anchors,
                                     const QList<XyPoint>& xys);

// Of the colours of a gradient scene; the first five count.
PaletteAnchorSet buildGradientAnchorSet(ColorBridge& bridge, const QList<PickedColor>& colors);

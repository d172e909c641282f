#pragma once

#include "hue_cpp_picker_mapper.h"

// The colours from which a palette gets a wheel of its own, and the key under which that wheel is
// known. The same anchors always have the same key.
struct PaletteAnchorSet {
  QString key;
  QList<PaletteAnchor> anchors;

  static PaletteAnchorSet of(const QList<PaletteAnchor>& anchors);

  friend bool operator==(const PaletteAnchorSet& a, const PaletteAnchorSet& b) {
    return a.key == b.key;
  }
};

#pragma once

#include "capture_sync_state.h"

// How the support sees what is captured.

// The middle of the upper, lower, left and right edge, then that of the whole picture.
QList<QColor> edgeSamples(const ScreenColorGrid& grid);

struct XyYColor {
  double x = 0, y = 0;   // Black has none: 0.
  double luminance = 0;  // 0..1
};
XyYColor srgbToXyY(const QColor& color);

// Five colours that wander with the loudness, 0..1.
QList<QColor> rhythmGradientColors(double level);

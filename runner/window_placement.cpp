#include "window_placement.h"

#include <algorithm>

int ScaledTo(unsigned dpi, int length) { return int(length * (dpi / 96.0)); }

PixelRect FittedInto(const PixelRect& area, PixelRect window) {
  if (area.width > 0) window.width = std::min(window.width, area.width);
  if (area.height > 0) window.height = std::min(window.height, area.height);
  // The left and the upper edge win: there is the title.
  window.x = std::max(std::min(window.x, area.x + area.width - window.width), area.x);
  window.y = std::max(std::min(window.y, area.y + area.height - window.height), area.y);
  return window;
}

#pragma once

// Pixels of the screen.
struct PixelRect {
  int x = 0;
  int y = 0;
  int width = 0;
  int height = 0;

  bool operator==(const PixelRect&) const = default;
};

// A length given for 96 dots per inch, on a monitor that has `dpi` of them.
int ScaledTo(unsigned dpi, int length);

// Moves and shrinks a window so that all of it lies within the part of the monitor that no taskbar
// covers.
PixelRect FittedInto(const PixelRect& work_area, PixelRect window);

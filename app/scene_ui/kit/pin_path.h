#pragma once

#include <QPainterPath>

// The outline of a pin around the centre of its head: a circle that draws out into a drop, whose
// tip lies one and a half radii below. `drop` goes from 0 to 1.
QPainterPath buildPinPath(double drop, double radius);

#pragma once

#include "picker_enums.h"
#include "wheel_colors.h"

// How the colours of one light are spread over the wheel. Of five, three have a pin in bracket
// mode, with the other two on the line between them; in mirrored mode three and their mirror
// images; scattered, each has its own.

// The slots that have a pin.
QList<int> arrangementSlotIndices(PointMode mode, qsizetype slotCount);

// Gives the colours that have none their places. Returns the line through the pins, in display
// points; it is empty where none is drawn.
QList<QPointF> arrangePoints(QList<PaletteColorPoint>& points, PointMode mode,
                             const WheelColors& wheel);

// As lights keep them.
QList<PickedColor> toPickedColors(const QList<PaletteColorPoint>& points);

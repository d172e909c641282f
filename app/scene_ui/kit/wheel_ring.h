#pragma once

#include <QBrush>
#include <QList>

#include "hue_cpp_picker_mapper.h"

// The colours along the rim of a wheel, at even distances: they begin at the right, go clockwise
// and end where they began.

// That of the standard wheel.
const QList<QColor>& defaultHueRing();

// A rim through the colours of a palette, softly blended.
QList<QColor> buildWheelRingColors(const QList<PaletteAnchor>& anchors);

// That of a palette's own wheel, which the colour library knows by its key. Empty when it doesn't.
QList<QColor> sampleWheelRing(HueCppPickerMapper& mapper, const QString& paletteKey);

// Paints with these colours around a point.
QBrush sweepBrush(const QList<QColor>& ring, QPointF centre, double opacity = 1);

// Names the anchors of a wheel: equal ones have an equal key.
QString cacheKey(const QList<PaletteAnchor>& anchors);

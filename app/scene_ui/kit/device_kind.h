#pragma once

#include <QColor>
#include <QPen>
#include <QSizeF>

#include "light_enums.h"

class QPainter;

// The sign of a kind of device, drawn with a few strokes that are equally thick at any size.
// `filled` marks a selected one.
void paintDeviceKind(QPainter& painter, light_enums::DeviceCategory kind, QSizeF size,
                     const QColor& color, bool filled);

// For line drawings.
QPen roundPen(const QColor& color, double width);
QColor faded(QColor color, double opacity);

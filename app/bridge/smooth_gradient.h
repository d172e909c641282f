#pragma once

#include <QColor>
#include <QList>
#include <functional>

// `count` of the given colours in a smooth order round the colour circle. None is blended, so each
// of them is one that a light was really given.
QList<QColor> resamplePalette(const QList<QColor>& colors, int count);

// The colour library's way over the wheel: as many colours as asked for, or none.
using WheelGradient = std::function<QList<QColor>(const QList<QColor>& colors, int count)>;

// Five colours that make a smooth gradient of any number, along the wheel where that is possible.
QList<QColor> smoothGradientColors(const QList<QColor>& colors, const WheelGradient& wheel = {});

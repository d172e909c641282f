#pragma once

#include <QColor>
#include <QList>
#include <functional>

// The colour library's way over the wheel: as many colours as asked for, or none.
using WheelGradient = std::function<QList<QColor>(const QList<QColor>& colors, int count)>;

// Five colours that make a smooth gradient of any number, along the wheel where that is possible.
QList<QColor> smoothGradientColors(const QList<QColor>& colors, const WheelGradient& wheel = {});

#pragma once

#include <QColor>
#include <QList>

// `count` of the given colours in a smooth order round the colour circle. None is blended, so each
// of them is one that a light was really given.
QList<QColor> resamplePalette(const QList<QColor>& colors, int count);

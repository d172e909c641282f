#pragma once

#include <QRectF>
#include <functional>

class QPainter;

// Paints something out of focus: a shadow, a glow. `sigma` is what drawing programs call a normal
// blur. `area` has to hold all of it, with some 2.5 sigma around. The softer, the fewer pixels it
// takes, so that even the glow of a whole page costs little.
void paintSoftly(QPainter& painter, const QRectF& area, double sigma,
                 const std::function<void(QPainter&)>& paint);

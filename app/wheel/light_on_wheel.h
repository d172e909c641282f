#pragma once

#include "palette_source.h"
#include "point_arrangement.h"

// What the colour picker shows of a light that nobody is changing right now.

// It shows colours of the wheel, not a white, an effect or a sunrise.
bool isOnColorSpectrum(const BleDevice& light);
bool showsColorTemperature(const BleDevice& light);

// One for each of its colours, or a single one for a light that shows white. Throws where the
// colour library has no answer.
QList<PointColor> lightColorPoints(const BleDevice& light, const WheelColors& wheel);

// Its colours after some of them were moved. Those that its point mode derives from others follow.
QList<PickedColor> lightColorsWithPointsAt(const BleDevice& light, const WheelColors& wheel,
                                           PointMode mode, const QMap<int, QPointF>& moved);

#pragma once

#include <QPointF>
#include <QSizeF>

#include "spatial_layout_record.h"

// How the room is drawn: from above one corner, x towards the lower right, y towards the upper
// right, z upwards. The pictures of the rooms are drawn in the same way.
QPointF projectSpatialPoint(const Vector3D& point, QSizeF canvas);

// How far something on the floor moves with the pointer.
Vector3D screenDeltaToRoomDelta(double dx, double dy, QSizeF canvas);
// The same for its height.
Vector3D screenDeltaToHeightDelta(double dy, QSizeF canvas);

double distanceToSegment(QPointF point, QPointF start, QPointF end);

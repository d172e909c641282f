#pragma once

#include "spatial_layout_record.h"

// Where each segment of a light is in the room. One without a place stands with the others in a row
// behind the middle, at `index`.
QList<Vector3D> channelPositions(const SpatialLayoutRecord& layout, const QString& deviceId,
                                 int segmentCount, int index);

// The two ends of a light; a light without a length has both in one place.
struct LightEnds {
  Vector3D start;
  Vector3D end;
};
LightEnds endsOf(const SpatialLayoutRecord& layout, const QString& deviceId, int index);

#pragma once

#include <QColor>

#include "spatial_placement.h"

// What a light shows in the room's editor, and on its picture there.
inline constexpr QRgb kSelectedLight = 0xff007aff;
inline constexpr QRgb kOtherLight = 0xffff2d55;

// By where each part of the light stands: from the left to the right, or from below to the top.
QList<QColor> channelPreviewColors(const SpatialPlacement& placement, bool byHeight);

// Those of a selected light. One behind the screen has no parts to tell apart.
QList<QColor> spatialPreviewColors(const SpatialPlacement& placement, SpatialSyncMode mode,
                                   bool byHeight);

// Evenly in each channel.
QColor mixColors(const QColor& from, const QColor& to, double share);

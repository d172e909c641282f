#include "layout_preview_colors.h"

#include <algorithm>

QColor mixColors(const QColor& from, const QColor& to, double share) {
  const auto mix = [share](float a, float b) { return float(a + (b - a) * share); };
  return QColor::fromRgbF(mix(from.redF(), to.redF()), mix(from.greenF(), to.greenF()),
                          mix(from.blueF(), to.blueF()), mix(from.alphaF(), to.alphaF()));
}

QList<QColor> channelPreviewColors(const SpatialPlacement& placement, bool byHeight) {
  QList<Vector3D> points;
  const auto take = [&points](const QList<ChannelLocation>& channels) {
    points.clear();
    for (const ChannelLocation& channel : channels) points << channel.mixerPosition;
  };
  if (placement.span && placement.hasMultipleLightPoints()) {
    points = placement.spanPoints();
  } else {
    take(placement.effectiveChannels());
  }
  if (points.size() < 2 && placement.hasMultipleLightPoints()) take(placement.defaultChannels());

  const auto colorAt = [byHeight](const Vector3D& point) {
    if (!byHeight) {
      const double share = std::clamp((point.x + 0.4) / 0.8, 0.0, 1.0);
      return mixColors(QColor(0x08, 0x7d, 0xc0), QColor(0xeb, 0x63, 0x6f), share);
    }
    const QColor low(0xff, 0x7a, 0x00), middle(0xe9, 0x1e, 0x63), high(0x7b, 0x1f, 0xa2);
    const double share = std::clamp((point.z + 0.32) / 0.64, 0.0, 1.0);
    return share <= 0.5 ? mixColors(low, middle, share / 0.5)
                        : mixColors(middle, high, (share - 0.5) / 0.5);
  };
  QList<QColor> colors;
  for (const Vector3D& point : std::as_const(points)) colors << colorAt(point);
  return colors;
}

QList<QColor> spatialPreviewColors(const SpatialPlacement& placement, SpatialSyncMode mode,
                                   bool byHeight) {
  if (placement.hasMultipleLightPoints() && !placement.isFixedTvStrip(mode)) {
    return channelPreviewColors(placement, byHeight);
  }
  return QList<QColor>(kLightColors, QColor(kSelectedLight));
}

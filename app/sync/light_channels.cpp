#include "light_channels.h"

#include <algorithm>

QList<Vector3D> channelPositions(const SpatialLayoutRecord& layout, const QString& deviceId,
                                 int segmentCount, int index) {
  QList<Vector3D> positions;
  const StoredPlacement* const placement = layout.placementOf(deviceId);
  if (placement && placement->channels.size() == segmentCount) {
    QList<ChannelLocation> channels = placement->channels;
    std::sort(channels.begin(), channels.end(),
              [](const auto& a, const auto& b) { return a.channelIndex < b.channelIndex; });
    for (const ChannelLocation& channel : std::as_const(channels)) {
      const LogicalChannel* const shared =
          channel.logicalChannelId ? layout.logicalChannel(*channel.logicalChannelId) : nullptr;
      positions.append(shared ? shared->mixerPosition : channel.mixerPosition);
    }
    return positions;
  }
  const LightEnds ends = endsOf(layout, deviceId, index);
  for (int segment = 0; segment < segmentCount; ++segment) {
    positions.append(ends.start + (ends.end - ends.start) * ((segment + 0.5) / segmentCount));
  }
  return positions;
}

LightEnds endsOf(const SpatialLayoutRecord& layout, const QString& deviceId, int index) {
  const StoredPlacement* const placement = layout.placementOf(deviceId);
  if (!placement) {
    const Vector3D place{(index + 1) / 2.0 - 1, 0.8, 0};
    return {place, place};
  }
  if (!placement->serviceGeometry) return {placement->position, placement->position};
  return {placement->serviceGeometry->start, placement->serviceGeometry->end};
}

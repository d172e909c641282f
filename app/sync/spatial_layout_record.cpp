/*
 * Checks a room before a record of it can exist, and does the small vector sums that placing
 * lights rests on. The constructor sends each placement and logical channel through the checks
 * above it and takes it in only when it is sound and its id is new. The first failure throws, so a
 * finished record holds no doubles and nothing outside the room. The lookups walk the lists in
 * order; the constructor uses them too, to find doubles.
 */
#include "spatial_layout_record.h"

#include <QSet>
#include <algorithm>
#include <cmath>

namespace {

bool isValid(const ServiceGeometry& geometry) {
  const auto isRun = [](const PhysicalSegment& run) { return run.start >= 0 && run.length >= 1; };
  // Only the ends and the runs are judged: a light without any runs passes, and so does one whose
  // two ends coincide.
  return geometry.start.isInRoom() && geometry.end.isInRoom() &&
         std::all_of(geometry.physicalSegments.begin(), geometry.physicalSegments.end(), isRun);
}

bool areValid(const QList<ChannelLocation>& channels) {
  QSet<QString> ids;
  QSet<int> indices;
  for (const ChannelLocation& channel : channels) {
    if (channel.channelId.isEmpty() || channel.channelIndex < 0) return false;
    if (!channel.mixerPosition.isInRoom()) return false;
    ids.insert(channel.channelId);
    indices.insert(channel.channelIndex);
  }
  // A set swallows doubles, so one smaller than the list betrays them. Indices 0, 1, 1 leave two
  // for three channels and fail, while a gap such as 0, 2 passes.
  return ids.size() == channels.size() && indices.size() == channels.size();
}

bool isValid(const StoredPlacement& placement) {
  return !placement.deviceId.isEmpty() && placement.position.isInRoom() &&
         (!placement.serviceGeometry || isValid(*placement.serviceGeometry)) &&
         areValid(placement.channels);
}

bool isValid(const LogicalChannel& channel) {
  const auto isMember = [](const LogicalChannelMember& member) {
    return !member.serviceId.isEmpty() && member.index >= 0;
  };
  return channel.channelId >= 0 && channel.mixerPosition.isInRoom() &&
         std::all_of(channel.members.begin(), channel.members.end(), isMember);
}

}  // namespace

// The walls at exactly -1 and 1 still count as inside. A NaN fails the comparison and so lies
// outside.
bool Vector3D::isInRoom() const { return std::abs(x) <= 1 && std::abs(y) <= 1 && std::abs(z) <= 1; }

bool Vector3D::isFinite() const { return std::isfinite(x) && std::isfinite(y) && std::isfinite(z); }

double Vector3D::length() const { return std::hypot(x, y, z); }

Vector3D Vector3D::cross(const Vector3D& other) const {
  return {y * other.z - z * other.y, z * other.x - x * other.z, x * other.y - y * other.x};
}

Vector3D Vector3D::normalised() const {
  const double length = this->length();
  return length == 0 ? *this : *this * (1 / length);
}

SpatialLayoutRecord::SpatialLayoutRecord(QList<StoredPlacement> placements,
                                         QList<LogicalChannel> logicalChannels) {
  for (const StoredPlacement& placement : placements) {
    if (!isValid(placement)) {
      throw InvalidLayoutError("Each placement must have a device id and valid room coordinates.");
    }
    // Searches those already taken in, so it is the second of two with one id that throws.
    if (placementOf(placement.deviceId)) {
      throw InvalidLayoutError("Only one placement is allowed for each device in a session.");
    }
    placements_.append(placement);
  }
  for (const LogicalChannel& channel : logicalChannels) {
    if (!isValid(channel) || logicalChannel(channel.channelId)) {
      throw InvalidLayoutError("Logical channel ids must be unique with valid mixer coordinates.");
    }
    logicalChannels_.append(channel);
  }
}

const StoredPlacement* SpatialLayoutRecord::placementOf(const QString& deviceId) const {
  const auto found = std::find_if(
      placements_.begin(), placements_.end(),
      [&](const StoredPlacement& placement) { return placement.deviceId == deviceId; });
  // This points into the record's own list, so it must not outlive the record or be kept when
  // another is assigned to it.
  return found == placements_.end() ? nullptr : &*found;
}

const LogicalChannel* SpatialLayoutRecord::logicalChannel(int channelId) const {
  const auto found =
      std::find_if(logicalChannels_.begin(), logicalChannels_.end(),
                   [&](const LogicalChannel& channel) { return channel.channelId == channelId; });
  return found == logicalChannels_.end() ? nullptr : &*found;
}

#include "moc_spatial_layout_record.cpp"

/*
 * Turns the room into one database row for each light and back again. The logical channels belong
 * to the whole room, yet they travel inside the JSON of each row, and loading merges them back
 * into one list. A room without lights therefore stores none of them. Loading adds row after row
 * and builds the record anew each time, so that its checks judge a row against those accepted
 * before it.
 */
#include "spatial_layout_repository.h"

#include "channel_locations_json.h"
#include "desktop_rhythm_layout_placements_dao.h"
#include "enum_names.h"
#include "log.h"

using Row = db::DesktopRhythmLayoutPlacement;

namespace {

// There is one room, whatever plays in it.
const QString kSession = QStringLiteral("desktop-rhythm-default");

template <typename Enum>
Enum requireEnum(const QString& name) {
  // Throws the same error as the record's own checks, so an unknown name costs only its own row
  // when loading.
  const auto value = enumFromName<Enum>(name);
  if (!value) throw InvalidLayoutError("Unknown name " + name.toStdString());
  return *value;
}

StoredPlacement placementFrom(const Row& row, const ChannelLocations& locations) {
  return {.deviceId = row.deviceId,
          .position = {row.positionX, row.positionY, row.positionZ},
          .mountingPose = requireEnum<MountingPose>(row.mountingPose),
          .planarHeading = requireEnum<PlanarHeading>(row.planarHeading),
          .isCableNear = row.isCableNear,
          .serviceGeometry = locations.serviceGeometry,
          .channels = locations.channels};
}

// Every row carries all of them. The last one tells who belongs to a channel; where it is, they
// have to agree.
QList<LogicalChannel> mergeLogicalChannels(QList<LogicalChannel> merged,
                                           const QList<LogicalChannel>& more) {
  // Works on its own copy of the list, so a conflict halfway through leaves the caller's channels
  // as they were.
  for (const LogicalChannel& channel : more) {
    const auto known = std::find_if(merged.begin(), merged.end(), [&](const auto& other) {
      return other.channelId == channel.channelId;
    });
    if (known == merged.end()) {
      merged << channel;
    } else if (known->mixerPosition == channel.mixerPosition) {
      *known = channel;
    } else {
      // The places are compared exactly, without a tolerance. This is enough to refuse the whole
      // row that brought the channel, its light included.
      throw InvalidLayoutError("Conflicting logical channel coordinates");
    }
  }
  return merged;
}

}  // namespace

void SpatialLayoutRepository::save(const SpatialLayoutRecord& layout) {
  // Read once, so that all rows of one save carry the same time.
  const qint64 now = clock_.now().toMSecsSinceEpoch();
  QList<Row> rows;
  for (const StoredPlacement& placement : layout.placements()) {
    rows.append({.sessionId = kSession,
                 .deviceId = placement.deviceId,
                 .positionX = placement.position.x,
                 .positionY = placement.position.y,
                 .positionZ = placement.position.z,
                 .mountingPose = enumName(placement.mountingPose),
                 .planarHeading = enumName(placement.planarHeading),
                 .isCableNear = placement.isCableNear,
                 .channelLocationsJson = encodeChannelLocationsJson(
                     {placement.serviceGeometry, placement.channels, layout.logicalChannels()}),
                 .updatedAt = now});
  }
  DesktopRhythmLayoutPlacementsDao(database_).replaceSessionRows(kSession, rows);
}

SpatialLayoutRecord SpatialLayoutRepository::loadDefaultDesktopRhythmLayout() const {
  SpatialLayoutRecord layout;
  for (const Row& row : DesktopRhythmLayoutPlacementsDao(database_).selectSessionRows(kSession)) {
    try {
      const ChannelLocations locations = decodeChannelLocationsJson(row.channelLocationsJson);
      QList<StoredPlacement> placements = layout.placements();
      placements << placementFrom(row, locations);
      // Assigned only after decoding, merging and checking have passed, so a refused row leaves
      // the room as it was. Of two rows for one light the first is kept. Only InvalidLayoutError
      // is caught here; another exception ends the loading.
      layout = SpatialLayoutRecord(
          placements, mergeLogicalChannels(layout.logicalChannels(), locations.logicalChannels));
    } catch (const InvalidLayoutError& error) {
      appLog(QStringLiteral("[SpatialLayout] The place of %1 is left out: %2")
                 .arg(row.deviceId, error.what()));
    }
  }
  return layout;
}

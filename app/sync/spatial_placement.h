#pragma once

#include "ble_device.h"
#include "spatial_layout_record.h"

// What a room is drawn and used for.
enum class SpatialSyncMode { Tv, Music, Game };

enum class SpatialDeviceKind { FloorLamp, DeskLamp, Lightstrip, TvLightstrip };

// No light says it outright: a strip can tell its length, or has the icon of one.
bool isStrip(const BleDevice& light);
bool isMadeForScreens(const BleDevice& light);

struct Span3D {
  Vector3D start;
  Vector3D end;

  Vector3D middle() const { return (start + end) * 0.5; }
  double length() const { return (end - start).length(); }
  Span3D movedBy(const Vector3D& way) const { return {start + way, end + way}; }
  bool operator==(const Span3D&) const = default;
};

// What is to be different in a copy of a placement.
struct PlacementChange {
  std::optional<Vector3D> position = {};
  std::optional<Span3D> span = {};
  std::optional<QList<PhysicalSegment>> physicalSegments = {};
  std::optional<MountingPose> mountingPose = {};
  std::optional<PlanarHeading> planarHeading = {};
  std::optional<bool> isCableNear = {};

  bool operator==(const PlacementChange&) const = default;
};

// One light in the room while somebody arranges it: where it stands, how far it reaches, and where
// each of its channels shines. Never changed in place; a copy takes its place.
struct SpatialPlacement {
  std::shared_ptr<BleDevice> device;
  SpatialDeviceKind kind = SpatialDeviceKind::FloorLamp;
  Vector3D position;  // Its middle.
  QList<ChannelLocation> channels;
  std::optional<Span3D> span;
  std::optional<QString> serviceId;
  QList<PhysicalSegment> physicalSegments;
  MountingPose mountingPose = MountingPose::Planar;
  PlanarHeading planarHeading = PlanarHeading::XAxis;
  bool isCableNear = true;

  bool operator==(const SpatialPlacement&) const = default;

  QString deviceId() const { return device->deviceId(); }
  bool hasMultipleLightPoints() const;
  // A strip behind the screen stays there, unless it plays music.
  bool isFixedTvStrip(SpatialSyncMode mode) const;
  // Shown with its segments, so that it matters which way it runs.
  bool rendersAsStripSegments(SpatialSyncMode mode) const;
  int channelCount() const;
  // At least one, which then is at the position.
  QList<ChannelLocation> effectiveChannels() const;
  bool channelsMatchCount() const;
  bool isMovable() const;

  // Where the channels are when nobody has said otherwise.
  QList<ChannelLocation> defaultChannels() const;
  Span3D defaultSpan() const;
  // The points that are coloured one by one.
  QList<Vector3D> spanPoints() const;
  bool hasStraightChannelLine() const { return threePointLine().has_value(); }

  SpatialPlacement copyWith(const PlacementChange& change) const;
  // A floor lamp stands upright and has one size; other lights stay as they are.
  SpatialPlacement normaliseFloorLamp() const;
  // Brings the light to the target, or as near as the walls let it; close to a wall it snaps to it.
  // None when it can't be moved.
  std::optional<SpatialPlacement> moveWithinRoom(SpatialSyncMode mode,
                                                 std::optional<Vector3D> target = {}) const;

  StoredPlacement stored() const;

 private:
  struct ThreePointLine {
    Vector3D first;
    Vector3D last;
    Vector3D direction;
    double spacing;
  };
  std::optional<ThreePointLine> threePointLine() const;
  Vector3D channelAxis() const;
  void layOutAlongAxis();
  bool hasCanonicalFloorLampForm() const;
  Vector3D halfExtents() const;
};

using PlacementList = QList<SpatialPlacement>;

// Where the screen hangs, and a strip behind it.
inline constexpr Vector3D kScreenAnchor{0, 0.8, 0};

// The room as it is being arranged.
struct SpatialLayoutSession {
  Q_GADGET
  QML_VALUE_TYPE(spatialLayoutSession)

 public:
  SpatialSyncMode mode = SpatialSyncMode::Tv;
  PlacementList placements;

  bool operator==(const SpatialLayoutSession&) const = default;

  QString id() const;
  QString title() const;
  // By its file: "entertainment_tv-isometric-horizontal".
  QString picture(bool isVertical) const;
  // -1 when the light has no place.
  int indexOf(const QString& deviceId) const;
};

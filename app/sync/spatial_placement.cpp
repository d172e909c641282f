/*
 * Works out where a light and its coloured parts lie in the room, and keeps position, span and
 * channels in step when it is moved or turned. Changes go through copyWith, which shifts the span
 * and the channels along with the middle, or lays them out afresh when the light is turned.
 * moveWithinRoom first holds the target between the walls and then hands it to copyWith, and
 * normaliseFloorLamp ends there too. Where a light has no channels or span of its own, they are
 * computed from its position, axis and channel count. The session at the end gives the names and
 * pictures that go with its mode.
 */
#include "spatial_placement.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "translate.h"

namespace {

constexpr double kFloorLampLength = 1.53996;
constexpr double kFloorLampReach = kFloorLampLength / 2;
// Each pair is a start and a length: together they cover segments 0 to 9 without a gap.
const QList<PhysicalSegment> kFloorLampSegments{{0, 3}, {3, 4}, {7, 3}};

constexpr double kChannelSpread = 0.4;  // Of the first and the last channel from the middle.
constexpr double kUsualReach = 0.6;

QString channelId(const QString& deviceId, int index) {
  // channelsMatchCount compares ids with this very form, so channels stored under another one
  // would no longer match.
  return deviceId + u':' + QString::number(index);
}

Vector3D withinWalls(const Vector3D& place) {
  const auto inside = [](double coordinate) { return std::clamp(coordinate, -1.0, 1.0); };
  return {inside(place.x), inside(place.y), inside(place.z)};
}

}  // namespace

bool isStrip(const BleDevice& light) {
  constexpr int kStripIcon = 2;
  return light.capabilities().lightStripLengthSupport() == CapabilitySupport::Supported ||
         light.iconCode() == kStripIcon;
}

bool isMadeForScreens(const BleDevice& light) {
  const auto info = light.deviceInfo();
  return info && info->modelNumber.contains(u"p1", Qt::CaseInsensitive);
}

bool SpatialPlacement::hasMultipleLightPoints() const {
  // These kinds count even before they have channels. copyWith relies on that to lay out their
  // first ones.
  switch (kind) {
    case SpatialDeviceKind::FloorLamp:
    case SpatialDeviceKind::DeskLamp:
    case SpatialDeviceKind::Lightstrip:
    case SpatialDeviceKind::TvLightstrip:
      return true;
  }
  return channels.size() > 1;
}

bool SpatialPlacement::isFixedTvStrip(SpatialSyncMode mode) const {
  return kind == SpatialDeviceKind::TvLightstrip && mode != SpatialSyncMode::Music;
}

bool SpatialPlacement::rendersAsStripSegments(SpatialSyncMode mode) const {
  return kind == SpatialDeviceKind::Lightstrip ||
         (kind == SpatialDeviceKind::TvLightstrip && !isFixedTvStrip(mode));
}

int SpatialPlacement::channelCount() const {
  // What the light tells wins when it is above zero, so the count is at least 1 and can be divided
  // by.
  const int told = device->capabilities().rhythmSegmentCount();
  if (told > 0) return told;
  return kind == SpatialDeviceKind::TvLightstrip ? 7 : 3;
}

QList<ChannelLocation> SpatialPlacement::effectiveChannels() const {
  if (!channels.isEmpty()) return channels;
  // One channel in the middle stands in for none, so the list is not empty for any light.
  return {{.channelId = channelId(deviceId(), 0), .channelIndex = 0, .mixerPosition = position}};
}

bool SpatialPlacement::channelsMatchCount() const {
  // Besides the number, the order has to fit: the channel at place i must carry index i and the id
  // made from it. An empty list fails, as the count is at least 1.
  if (channels.size() != channelCount()) return false;
  for (int i = 0; i < channels.size(); ++i) {
    if (channels[i].channelIndex != i || channels[i].channelId != channelId(deviceId(), i) ||
        !channels[i].mixerPosition.isFinite()) {
      return false;
    }
  }
  return true;
}

bool SpatialPlacement::isMovable() const { return !deviceId().isEmpty() && position.isFinite(); }

// From the end with the cable to the other.
Vector3D SpatialPlacement::channelAxis() const {
  // Both lamps stand whatever their pose says, so for them only the side of the cable changes the
  // axis.
  const bool isUpright = kind == SpatialDeviceKind::FloorLamp ||
                         kind == SpatialDeviceKind::DeskLamp ||
                         mountingPose == MountingPose::Upright;
  // y grows towards the back, so a strip along y runs from the back to the front when its cable is
  // near, and the other way when it is not.
  const Vector3D axis = isUpright                               ? Vector3D{0, 0, 1}
                        : planarHeading == PlanarHeading::XAxis ? Vector3D{1, 0, 0}
                                                                : Vector3D{0, -1, 0};
  return isCableNear ? axis : axis * -1;
}

QList<ChannelLocation> SpatialPlacement::defaultChannels() const {
  const int count = channelCount();
  const Vector3D axis = channelAxis();
  // With a span, each channel sits in the middle of its equal share: five on a span from 0 to 1
  // lie at 0.1, 0.3, 0.5, 0.7 and 0.9. Without one they spread along the axis, three of them at
  // -0.4, 0 and 0.4 from the middle. A single channel is taken out first, since count - 1 would be
  // zero.
  const auto placeOf = [&](int i) {
    if (span) return span->start + (span->end - span->start) * ((i + 0.5) / count);
    if (count == 1) return position;
    return position + axis * (double(i) / (count - 1) * 2 * kChannelSpread - kChannelSpread);
  };
  QList<ChannelLocation> channels;
  for (int i = 0; i < count; ++i) {
    channels.append(
        {.channelId = channelId(deviceId(), i), .channelIndex = i, .mixerPosition = placeOf(i)});
  }
  return channels;
}

QList<Vector3D> SpatialPlacement::spanPoints() const {
  // Stored channels are not looked at: the points come from the span alone, or are just the
  // middle.
  if (!span || channelCount() < 2) return {position};
  QList<Vector3D> points;
  for (const ChannelLocation& channel : defaultChannels()) points << channel.mixerPosition;
  return points;
}

std::optional<SpatialPlacement::ThreePointLine> SpatialPlacement::threePointLine() const {
  const QList<ChannelLocation> points = effectiveChannels();
  if (points.size() != 3) return std::nullopt;
  const Vector3D first = points[0].mixerPosition;
  const Vector3D last = points[2].mixerPosition;
  const Vector3D step = points[1].mixerPosition - first;
  constexpr double tolerance = 1e-4;
  const double spacing = step.length();
  const double nextSpacing = (last - points[1].mixerPosition).length();
  // The first test keeps out points that coincide. Beyond that, equal gaps and a cross product
  // near zero, both within the tolerance, pass for a line.
  const bool isLine = spacing > 1e-6 && std::abs(spacing - nextSpacing) <= tolerance &&
                      step.cross(last - first).length() <= tolerance;
  if (!isLine) return std::nullopt;
  return ThreePointLine{first, last, (last - first).normalised(), spacing};
}

// A channel shines around its place, so the light reaches half a step beyond the outer ones.
Span3D SpatialPlacement::defaultSpan() const {
  if (span) return *span;
  if (const auto line = threePointLine()) {
    const Vector3D half = line->direction * (line->spacing / 2);
    return {line->first - half, line->last + half};
  }
  if (!hasMultipleLightPoints()) return {position, position};
  const int count = channelCount();
  // Half a step is 0.4 / (count - 1). Three channels reach 0.4 + 0.2 = 0.6, seven about 0.467. A
  // single one has no step to halve and takes the usual reach.
  const double reach = count == 1 ? kUsualReach : kChannelSpread + kChannelSpread / (count - 1);
  return {position - channelAxis() * reach, position + channelAxis() * reach};
}

bool SpatialPlacement::hasCanonicalFloorLampForm() const {
  // Only the length and the runs are compared, not where the lamp stands or which way the span
  // points.
  return span && std::abs(span->length() - kFloorLampLength) < 1e-6 &&
         physicalSegments == kFloorLampSegments;
}

SpatialPlacement SpatialPlacement::normaliseFloorLamp() const {
  if (kind != SpatialDeviceKind::FloorLamp || hasCanonicalFloorLampForm()) return *this;
  Vector3D centre = span ? span->middle() : position;
  // Leaves room for half a lamp above and below. A middle at z = 0.5 comes down to 0.23002, and
  // the span then runs from -0.53996 up to 1.
  centre.z = std::clamp(centre.z, kFloorLampReach - 1, 1 - kFloorLampReach);
  const Vector3D half{0, 0, kFloorLampReach};
  return copyWith({.position = centre,
                   .span = Span3D{centre - half, centre + half},
                   .physicalSegments = kFloorLampSegments});
}

Vector3D SpatialPlacement::halfExtents() const {
  const Span3D reach = defaultSpan();
  QList<Vector3D> points{reach.start, reach.end};
  if (!span) {
    for (const ChannelLocation& channel : effectiveChannels()) points << channel.mixerPosition;
  }
  Vector3D extents;
  // The position need not be halfway between the ends, so the farther side counts for each axis.
  // Ends 0.2 to the left and 0.6 to the right give 0.6, and that much is then kept free on both
  // sides.
  for (const Vector3D& point : std::as_const(points)) {
    extents.x = std::max(extents.x, std::abs(point.x - position.x));
    extents.y = std::max(extents.y, std::abs(point.y - position.y));
    extents.z = std::max(extents.z, std::abs(point.z - position.z));
  }
  return extents;
}

std::optional<SpatialPlacement> SpatialPlacement::moveWithinRoom(
    SpatialSyncMode mode, std::optional<Vector3D> target) const {
  // Stands before the checks: a fixed strip goes to the screen whatever the target, and neither
  // the walls nor a bad position can refuse it.
  if (isFixedTvStrip(mode)) return copyWith({.position = kScreenAnchor});
  Vector3D place = target.value_or(position);
  const Vector3D extents = halfExtents();
  // A light that reaches more than 1 from its middle does not fit. Its lower bound would also lie
  // above its upper one, which std::clamp does not allow: 1.2 would give 0.2 and -0.2.
  if (!isMovable() || !place.isFinite() || std::max({extents.x, extents.y, extents.z}) > 1) {
    return std::nullopt;
  }

  constexpr double snapDistance = 0.035;
  double nearest = snapDistance;
  double* snapped = nullptr;
  double wall = 0;
  const std::array<std::pair<double*, double>, 3> axes{
      {{&place.x, extents.x}, {&place.y, extents.y}, {&place.z, extents.z}}};
  // The bounds are for the middle, so a light that reaches 0.6 may go from -0.4 to 0.4. Whatever
  // is pushed past a bound ends exactly on it, at distance 0.
  for (const auto& [coordinate, extent] : axes) {
    *coordinate = std::clamp(*coordinate, extent - 1, 1 - extent);
    for (const double bound : {extent - 1, 1 - extent}) {
      const double distance = std::abs(*coordinate - bound);
      // A distance of exactly 0.035 is still near enough for the first candidate. Later ones must
      // be strictly nearer, so on a tie the earlier axis keeps it.
      if (snapped ? distance >= nearest : distance > nearest) continue;
      nearest = distance;
      snapped = coordinate;
      wall = bound;
    }
  }
  // Only one axis snaps, the one nearest to its wall. With x 0.02 and y 0.01 away, y goes to the
  // wall and x stays where it is.
  if (snapped) *snapped = wall;
  SpatialPlacement moved = copyWith({.position = place});
  // What touches a wall may come to lie behind it by the last bit of a number.
  if (moved.span) moved.span = Span3D{withinWalls(moved.span->start), withinWalls(moved.span->end)};
  for (ChannelLocation& channel : moved.channels) {
    channel.mixerPosition = withinWalls(channel.mixerPosition);
  }
  return moved;
}

SpatialPlacement SpatialPlacement::copyWith(const PlacementChange& change) const {
  SpatialPlacement copy = *this;
  copy.position = change.position.value_or(position);
  copy.mountingPose = change.mountingPose.value_or(mountingPose);
  copy.planarHeading = change.planarHeading.value_or(planarHeading);
  copy.isCableNear = change.isCableNear.value_or(isCableNear);
  copy.physicalSegments = change.physicalSegments.value_or(physicalSegments);

  // Measured from the old position, so a change without a position gives a way of zero and moves
  // nothing.
  const Vector3D way = copy.position - position;
  if (span) copy.span = span->movedBy(way);
  // Comes after the shift, so a span given outright replaces the moved one and is not shifted
  // itself.
  if (change.span) copy.span = change.span;
  // Compares values, so being told the pose it already has is no turn and keeps the channels as
  // they are.
  const bool isTurned = copy.mountingPose != mountingPose || copy.planarHeading != planarHeading ||
                        copy.isCableNear != isCableNear;
  if (isTurned && hasMultipleLightPoints()) {
    // Builds the channels anew, so what the old ones carried beyond id, index and place, such as
    // their logical channel, is gone after a turn.
    copy.layOutAlongAxis();
  } else if (channels.isEmpty() && hasMultipleLightPoints()) {
    // Asks the copy, not this placement, so that the first channels follow the new position and
    // span.
    copy.channels = copy.defaultChannels();
  } else {
    // They take their colours from where they are, so they go wherever the light goes.
    for (ChannelLocation& channel : copy.channels)
      channel.mixerPosition = channel.mixerPosition + way;
  }
  return copy;
}

// Around its middle, and as long as before.
void SpatialPlacement::layOutAlongAxis() {
  // The channels would lie along it.
  const std::optional<Span3D> before = std::exchange(span, std::nullopt);
  channels = defaultChannels();
  if (before && kind != SpatialDeviceKind::FloorLamp) {
    const double half = before->length() / 2;
    // Half the old length goes to each side of the position; a span of almost no length takes the
    // usual reach instead. A strip 1 long now reaches 0.5 each way, while three channels sit at
    // -0.4, 0 and 0.4.
    const Vector3D reach = channelAxis() * (half > 1e-4 ? half : kUsualReach);
    span = Span3D{position - reach, position + reach};
  } else {
    // A floor lamp stands however it is turned, so its span is put back unchanged and only the
    // order of its channels can flip. A light that had no span still has none.
    span = before;
  }
}

StoredPlacement SpatialPlacement::stored() const {
  StoredPlacement placement{.deviceId = deviceId(),
                            .position = position,
                            .mountingPose = mountingPose,
                            .planarHeading = planarHeading,
                            .isCableNear = isCableNear,
                            .serviceGeometry = std::nullopt,
                            .channels = effectiveChannels()};
  // The service id and the runs are stored as part of the geometry, so without a span they are
  // left out as well.
  if (span) {
    placement.serviceGeometry = ServiceGeometry{.serviceId = serviceId,
                                                .start = span->start,
                                                .end = span->end,
                                                .physicalSegments = physicalSegments};
  }
  return placement;
}

QString SpatialLayoutSession::id() const {
  // Only music has a room id of its own; the other modes share one.
  return mode == SpatialSyncMode::Music ? QStringLiteral("music_room_1")
                                        : QStringLiteral("living_room_1");
}

QString SpatialLayoutSession::title() const {
  switch (mode) {
    case SpatialSyncMode::Game:
      return translate(QStringLiteral("desktop_mode_game"));
    case SpatialSyncMode::Music:
      return translate(QStringLiteral("spatial_music_entertainment_area"));
    default:
      return translate(QStringLiteral("spatial_living_entertainment_area"));
  }
}

QString SpatialLayoutSession::picture(bool isVertical) const {
  // Music has a single picture, whichever way is asked for.
  if (mode == SpatialSyncMode::Music) return QStringLiteral("entertainment_music-isometric");
  return QStringLiteral("entertainment_%1-isometric-%2")
      .arg(mode == SpatialSyncMode::Game ? QStringLiteral("pc") : QStringLiteral("tv"),
           isVertical ? QStringLiteral("vertical") : QStringLiteral("horizontal"));
}

int SpatialLayoutSession::indexOf(const QString& deviceId) const {
  const auto found = std::find_if(
      placements.begin(), placements.end(),
      [&](const SpatialPlacement& placement) { return placement.deviceId() == deviceId; });
  // The index holds only as long as the list is not changed. Callers have to check for -1 before
  // using it.
  return found == placements.end() ? -1 : int(found - placements.begin());
}

#include "moc_spatial_placement.cpp"

#include "spatial_layout_controller.h"

#include <QLineF>
#include <algorithm>

#include "layout_preview_colors.h"
#include "light_entry.h"
#include "log.h"
#include "room_projection.h"
#include "save_or_tell.h"
#include "translate.h"

namespace {

SpatialDeviceKind kindOf(const BleDevice& light) {
  if (isMadeForScreens(light)) return SpatialDeviceKind::TvLightstrip;
  return isStrip(light) ? SpatialDeviceKind::Lightstrip : SpatialDeviceKind::FloorLamp;
}

Vector3D middleOf(const StoredPlacement& stored) {
  const auto& reach = stored.serviceGeometry;
  return reach ? (reach->start + reach->end) * 0.5 : stored.position;
}

// Lights that nobody has placed yet stand in two rows.
Vector3D firstPlace(int index) {
  return {std::clamp(index * 0.35 - 0.5, -0.75, 0.75), index % 2 == 1 ? 0.25 : -0.25, 0};
}

// With a place for each of its channels, and a length.
SpatialPlacement completed(SpatialPlacement placement) {
  if (!placement.channelsMatchCount()) placement.channels = placement.defaultChannels();
  if (!placement.span) placement.span = placement.defaultSpan();
  return placement.normaliseFloorLamp();
}

// The channels that several lights share are where the first of these has them.
QList<LogicalChannel> collectLogicalChannels(const QList<StoredPlacement>& placements) {
  QList<LogicalChannel> shared;
  for (const StoredPlacement& placement : placements) {
    const auto& geometry = placement.serviceGeometry;
    const QString serviceId = geometry && geometry->serviceId
                                  ? *geometry->serviceId
                                  : placement.deviceId + QStringLiteral(":local-service");
    for (const ChannelLocation& channel : placement.channels) {
      if (!channel.logicalChannelId) continue;
      auto found = std::find_if(shared.begin(), shared.end(), [&](const LogicalChannel& other) {
        return other.channelId == *channel.logicalChannelId;
      });
      if (found == shared.end()) {
        shared.append({*channel.logicalChannelId, channel.mixerPosition, {}});
        found = std::prev(shared.end());
      }
      found->members.append({serviceId, channel.channelIndex});
    }
  }
  return shared;
}

}  // namespace

SpatialLayoutController::SpatialLayoutController(Services services, SpatialSyncMode mode,
                                                 std::optional<QStringList> deviceIds)
    : services_(std::move(services)), deviceIds_(std::move(deviceIds)) {
  storeSession({.mode = mode, .placements = {}});
}

QString SpatialLayoutController::layoutSubtitleKey() const {
  switch (session().mode) {
    case SpatialSyncMode::Music:
      return QStringLiteral("spatial_subtitle_music");
    case SpatialSyncMode::Game:
      return QStringLiteral("spatial_subtitle_pc");
    default:
      return QStringLiteral("spatial_subtitle_tv");
  }
}

void SpatialLayoutController::onInit() {
  connect(&services_.devices, &DeviceManager::devicesChanged, this, [this] { buildSession(); });
  const auto refresh = [this] { refreshPreviewColors(); };
  connect(this, &SpatialLayoutController::tabChanged, this, refresh);
  connect(this, &SpatialLayoutController::draggingChanged, this, refresh);
  connect(this, &SpatialLayoutController::selectedChannelIdChanged, this, refresh);
  buildSession();
}

void SpatialLayoutController::onClose() { services_.output->restore(); }

// ---- Who stands where

void SpatialLayoutController::buildSession() {
  SpatialLayoutRecord stored;
  try {
    stored = services_.repository.loadDefaultDesktopRhythmLayout();
  } catch (const std::exception& error) {
    // Without the stored places, the first save would lose them.
    return appLog(QStringLiteral("[SpatialLayout] %1").arg(error.what()));
  }

  const SpatialSyncMode mode = session().mode;
  PlacementList placements;
  bool needsSaving = false;
  otherPlacements_.clear();
  for (const auto& light : services_.devices.devices()) {
    if (!isLight(*light)) continue;
    const StoredPlacement* const place = stored.placementOf(light->deviceId());
    if (deviceIds_ && !deviceIds_->contains(light->deviceId())) {
      if (place) otherPlacements_ << *place;
      continue;
    }
    const bool isKnown = session().indexOf(light->deviceId()) >= 0;
    if (place && !isKnown) confirmedDeviceIds_ << light->deviceId();
    const SpatialPlacement found = newPlacement(light, int(placements.size()), place);
    SpatialPlacement whole = completed(found);
    if (whole != found) {
      needsSaving = true;
      whole = whole.moveWithinRoom(mode).value_or(whole);
    }
    placements << whole;
  }
  std::stable_partition(placements.begin(), placements.end(),
                        [mode](const auto& placement) { return !placement.isFixedTvStrip(mode); });

  storeSession({.mode = mode, .placements = placements});
  if (needsSaving) persistLayout(placements);
  refreshBanner();
  selectDevice(session().indexOf(selectedDeviceId()) < 0 ? QString() : selectedDeviceId());
}

SpatialPlacement SpatialLayoutController::newPlacement(const std::shared_ptr<BleDevice>& light,
                                                       int index,
                                                       const StoredPlacement* stored) const {
  SpatialPlacement placement{.device = light, .kind = kindOf(*light)};
  if (stored) {
    placement.position = middleOf(*stored);
    placement.channels = stored->channels;
    placement.mountingPose = stored->mountingPose;
    placement.planarHeading = stored->planarHeading;
    placement.isCableNear = stored->isCableNear;
    if (const auto& geometry = stored->serviceGeometry) {
      placement.span = Span3D{geometry->start, geometry->end};
      placement.serviceId = geometry->serviceId;
      placement.physicalSegments = geometry->physicalSegments;
    }
  } else {
    placement.position = firstPlace(index);
    placement.mountingPose = isStrip(*light) ? MountingPose::Planar : MountingPose::Upright;
  }
  if (placement.isFixedTvStrip(session().mode)) {
    placement = placement.copyWith({.position = kScreenAnchor});
  }
  return placement;
}

// All of the room, also the lights that are not shown here.
bool SpatialLayoutController::persistLayout(const PlacementList& placements) {
  QList<StoredPlacement> all;
  for (const SpatialPlacement& placement : placements) all << placement.stored();
  all << otherPlacements_;
  return saveOrTell(services_.notices, "[SpatialLayout]", [&] {
    services_.repository.save(SpatialLayoutRecord(all, collectLogicalChannels(all)));
  });
}

// What can't be stored doesn't happen: the light stays where it was.
bool SpatialLayoutController::replacePlacement(int index, const SpatialPlacement& placement) {
  SpatialLayoutSession changed = session();
  changed.placements[index] = placement;
  if (!persistLayout(changed.placements)) return false;
  storeSession(changed);
  refreshPreviewColors();
  return true;
}

// ---- Choosing a light

void SpatialLayoutController::selectDevice(const QString& deviceId) {
  if (!deviceId.isEmpty() && session().indexOf(deviceId) < 0) return;
  const bool isNew = deviceId != selectedDeviceId();
  storeSelectedDeviceId(deviceId);
  if (!hasChannel(deviceId, selectedChannelId())) setSelectedChannelId({});
  refreshPreviewColors(isNew ? deviceId : QString());
}

bool SpatialLayoutController::hasChannel(const QString& deviceId, const QString& channelId) const {
  const int index = session().indexOf(deviceId);
  if (index < 0) return false;
  const QList<ChannelLocation> channels = session().placements[index].effectiveChannels();
  return std::any_of(channels.begin(), channels.end(), [&](const ChannelLocation& channel) {
    return channel.channelId == channelId;
  });
}

QString SpatialLayoutController::hitTestPlacement(QPointF point, QSizeF canvas) const {
  const SpatialSyncMode mode = session().mode;
  const auto distanceTo = [&](const SpatialPlacement& placement) {
    const bool isFixed = placement.isFixedTvStrip(mode);
    const bool isLong = placement.hasMultipleLightPoints() || placement.hasStraightChannelLine();
    if (!isFixed && isLong && placement.deviceId() == selectedDeviceId()) {
      const Span3D reach = placement.defaultSpan();
      return distanceToSegment(point, projectSpatialPoint(reach.start, canvas),
                               projectSpatialPoint(reach.end, canvas));
    }
    const Vector3D& place = isFixed ? kScreenAnchor : placement.position;
    return QLineF(point, projectSpatialPoint(place, canvas)).length();
  };
  double nearest = 36;
  QString hit;
  for (const SpatialPlacement& placement : session().placements) {
    const double distance = distanceTo(placement);
    if (distance >= nearest) continue;
    nearest = distance;
    hit = placement.deviceId();
  }
  return hit;
}

// ---- Moving it

void SpatialLayoutController::press(QPointF at, bool selects) { grip_ = Grip{at, at, selects}; }

void SpatialLayoutController::drag(QPointF to, QSizeF canvas, bool raises) {
  if (!grip_) return;
  constexpr double tapTolerance = 3;
  if (!dragging() && QLineF(grip_->from, to).length() <= tapTolerance) return;
  if (!dragging()) beginDrag(canvas);
  const QPointF way = to - std::exchange(grip_->last, to);
  if (raises) {
    raiseSelected(way.y(), canvas.height());
  } else {
    moveSelected(way.x(), way.y(), canvas.width(), canvas.height());
  }
}

// A drag beside all lights moves the selected one.
void SpatialLayoutController::beginDrag(QSizeF canvas) {
  const QString hit = grip_->selects ? hitTestPlacement(grip_->from, canvas) : QString();
  if (!hit.isEmpty() && hit != selectedDeviceId()) selectDevice(hit);
  wanted_.reset();
  storeDragging(true);
}

void SpatialLayoutController::release(QSizeF canvas) {
  const auto grip = std::exchange(grip_, std::nullopt);
  if (dragging()) return cancel();
  if (grip && grip->selects) selectDevice(hitTestPlacement(grip->from, canvas));
}

void SpatialLayoutController::cancel() {
  grip_.reset();
  wanted_.reset();
  storeDragging(false);
}

void SpatialLayoutController::step(int right, int up, bool raises) {
  constexpr double size = 0.05;  // Farther than a wall pulls.
  moveSelectedBy(raises ? Vector3D{0, 0, up * size}
                        : Vector3D{(right - up) * size, (right + up) * size, 0});
}

void SpatialLayoutController::moveSelected(double dx, double dy, double width, double height) {
  moveSelectedBy(screenDeltaToRoomDelta(dx, dy, {width, height}));
}

void SpatialLayoutController::raiseSelected(double dy, double height) {
  moveSelectedBy(screenDeltaToHeightDelta(dy, {1, height}));
}

void SpatialLayoutController::moveSelectedBy(const Vector3D& way) {
  const int index = session().indexOf(selectedDeviceId());
  if (index < 0) return;
  const SpatialPlacement placement = session().placements[index];
  if (placement.isFixedTvStrip(session().mode)) return emit lockedPulled();
  const Vector3D target = wanted_.value_or(placement.position) + way;
  if (dragging()) wanted_ = target;
  const auto moved = placement.moveWithinRoom(session().mode, target);
  if (moved && *moved != placement) replacePlacement(index, *moved);
}

// ---- Turning a strip

void SpatialLayoutController::turn(const QString& deviceId, const PlacementChange& change) {
  const SpatialSyncMode mode = session().mode;
  const int index = session().indexOf(deviceId);
  if (index < 0 || !session().placements[index].rendersAsStripSegments(mode)) return;
  const SpatialPlacement turned = session().placements[index].copyWith(change);
  // Turned round, it lies where it lay; on another axis it may reach through a wall.
  const auto placed = change.isCableNear ? turned : turned.moveWithinRoom(mode);
  if (placed && replacePlacement(index, *placed)) markOriented(deviceId);
}

void SpatialLayoutController::markOriented(const QString& deviceId) {
  confirmedDeviceIds_ << deviceId;
  refreshBanner();
}

PlacementList SpatialLayoutController::unorientedStripPlacements() const {
  PlacementList strips = session().placements;
  strips.removeIf([this](const SpatialPlacement& placement) {
    return !placement.rendersAsStripSegments(session().mode) ||
           confirmedDeviceIds_.contains(placement.deviceId());
  });
  return strips;
}

void SpatialLayoutController::selectUnoriented() {
  const PlacementList strips = unorientedStripPlacements();
  if (!strips.isEmpty()) selectDevice(strips.first().deviceId());
}

void SpatialLayoutController::dismissUnorientedBanner() {
  bannerDismissed_ = true;
  refreshBanner();
}

void SpatialLayoutController::refreshBanner() {
  storeShowsUnorientedBanner(!bannerDismissed_ && !unorientedStripPlacements().isEmpty());
}

// ---- What the screen and the real lights show of it

void SpatialLayoutController::refreshSelected() {
  const int index = session().indexOf(selectedDeviceId());
  if (index < 0) return storeSelected({});
  const SpatialPlacement placement = session().placements[index];
  const SpatialSyncMode mode = session().mode;
  const bool isLocked = placement.isFixedTvStrip(mode);
  const auto percent = [](double coordinate) {
    return QString::number(std::lround((coordinate + 1) * 50)) + QStringLiteral(" %");
  };
  const QString place = translate(QStringLiteral("spatial_tab_position")) + u' ' +
                        percent(placement.position.x) + u' ' + percent(placement.position.y) +
                        QStringLiteral(", ") + translate(QStringLiteral("spatial_tab_height")) +
                        u' ' + percent(placement.position.z);
  storeSelected({.deviceId = placement.deviceId(),
                 .name = placement.device->name(),
                 .place = place,
                 .colors = isLocked || !placement.hasMultipleLightPoints()
                               ? QList<QColor>()
                               : spatialPreviewColors(placement, mode, tab() == Height),
                 .isStrip = placement.rendersAsStripSegments(mode),
                 .isLocked = isLocked,
                 .pose = placement.mountingPose,
                 .heading = placement.planarHeading,
                 .isCableNear = placement.isCableNear});
}

void SpatialLayoutController::refreshPreviewColors(const QString& newlySelected) {
  refreshSelected();
  LayoutPreviewState state{.colors = {}, .newlySelected = newlySelected};
  for (const SpatialPlacement& placement : session().placements) {
    const bool isSelected = placement.deviceId() == selectedDeviceId();
    QList<QColor> colors = isSelected
                               ? spatialPreviewColors(placement, session().mode, tab() == Height)
                               : QList<QColor>(kLightColors, QColor(kOtherLight));
    if (colors.size() < 2) colors = QList<QColor>(kLightColors, colors.value(0, kSelectedLight));
    state.colors[placement.deviceId()] = colors;
  }
  services_.output->show(state);
}

#include "moc_spatial_layout_controller.cpp"

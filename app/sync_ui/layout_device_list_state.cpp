/*
 * Keeps a row of light tiles in step with a spatial layout, fades the highlight from one tile to
 * the next and offers the ways to turn the selected strip. Signals of the layout controller drive
 * it: a changed session may rebuild the tiles, a new selection restarts the fade, and a changed
 * selection state renews the options. A chosen option isn't stored here but handed to the
 * controller as a change.
 */
#include "layout_device_list_state.h"

#include <QEasingCurve>
#include <algorithm>

#include "translate.h"

namespace {

// Quick at first.
double eased(double time) {
  // Built once, at the first call. The segment ends at (1, 1), so that a finished fade arrives at
  // its target.
  static const QEasingCurve curve = [] {
    QEasingCurve curve(QEasingCurve::BezierSpline);
    curve.addCubicBezierSegment({0.215, 0.61}, {0.355, 1}, {1, 1});
    return curve;
  }();
  return curve.valueForProgress(time);
}

// A screen stands in front of films and games; music comes from speakers.
QList<OrientationOption> orientationOptions(const SelectedPlacement& strip, bool isMusic) {
  if (!strip.isStrip) return {};
  const auto option = [](const char* key, MountingIcon::Option picture, bool isSelected,
                         const PlacementChange& change) {
    return OrientationOption{translate(QString::fromLatin1(key)), picture, isSelected, change};
  };
  const auto cable = [&](const char* key, MountingIcon::Option picture, bool isNear) {
    return option(key, picture, strip.isCableNear == isNear, {.isCableNear = isNear});
  };
  const bool isUpright = strip.pose == MountingPose::Upright;
  // The order is pose, then heading for a lying strip, then cable. So an upright strip gets four
  // options and a lying one six.
  QList<OrientationOption> options{option("spatial_pose_planar", MountingIcon::LyingFlat,
                                          !isUpright, {.mountingPose = MountingPose::Planar}),
                                   option("spatial_pose_upright", MountingIcon::Upright, isUpright,
                                          {.mountingPose = MountingPose::Upright})};
  if (isUpright) {
    return options << cable("spatial_cable_top", MountingIcon::PlugTop, false)
                   << cable("spatial_cable_bottom", MountingIcon::PlugBottom, true);
  }
  const bool isParallel = strip.heading == PlanarHeading::XAxis;
  options << option(
                 isMusic ? "spatial_heading_parallel_speakers" : "spatial_heading_parallel_screen",
                 MountingIcon::Parallel, isParallel, {.planarHeading = PlanarHeading::XAxis})
          << option(isMusic ? "spatial_heading_perp_speakers" : "spatial_heading_perp_screen",
                    MountingIcon::Perpendicular, !isParallel,
                    {.planarHeading = PlanarHeading::YAxis});
  // The same isCableNear is worded by how the strip lies: true means left for a parallel strip,
  // towards for a perpendicular one and bottom for an upright one.
  if (isParallel) {
    return options << cable("spatial_cable_left", MountingIcon::PlugLeft, true)
                   << cable("spatial_cable_right", MountingIcon::PlugRight, false);
  }
  return options << cable(isMusic ? "spatial_cable_away_speakers" : "spatial_cable_away_screen",
                          MountingIcon::PlugAway, false)
                 << cable(
                        isMusic ? "spatial_cable_towards_speakers" : "spatial_cable_towards_screen",
                        MountingIcon::PlugTowards, true);
}

}  // namespace

void LayoutDeviceListState::onInit() {
  connect(layout(), &SpatialLayoutController::sessionChanged, this,
          &LayoutDeviceListState::followLights);
  connect(layout(), &SpatialLayoutController::selectedDeviceIdChanged, this,
          &LayoutDeviceListState::beginHighlight);
  connect(layout(), &SpatialLayoutController::selectedChanged, this,
          &LayoutDeviceListState::refreshOptions);
  // The signals tell of later changes only, so the present state is taken over once here.
  followLights();
  refreshOptions();
}

void LayoutDeviceListState::refreshOptions() {
  storeOptions(orientationOptions(layout()->selected(), layout()->isMusic()));
}

bool LayoutDeviceListState::isStrip(const QString& deviceId) const {
  // Each kind but the floor lamp counts as a strip. An id that isn't in the session gives false.
  return std::ranges::any_of(
      layout()->session().placements, [&](const SpatialPlacement& placement) {
        return placement.deviceId() == deviceId && placement.kind != SpatialDeviceKind::FloorLamp;
      });
}

void LayoutDeviceListState::chooseOption(int index) {
  // A copy, because turn() may lead to refreshOptions, which replaces the stored list while the
  // change is still in use. An index past the end does nothing.
  const QList<OrientationOption> options = this->options();
  if (index < options.size()) layout()->turn(layout()->selectedDeviceId(), options[index].change);
}

void LayoutDeviceListState::followLights() {
  const PlacementList placements = layout()->session().placements;
  // Compares the devices in their order, and lists of different lengths are unequal. A light that
  // was only moved or turned thus keeps its tile.
  const bool isSame = std::equal(
      placements.begin(), placements.end(), tiles_.begin(), tiles_.end(),
      [](const auto& placement, PairedLight* tile) { return placement.device == tile->device(); });
  if (isSame) return;
  const QList<PairedLight*> before = std::exchange(tiles_, {});
  QVariantList lights;
  for (const SpatialPlacement& placement : placements) {
    tiles_ << new PairedLight(placement.device, status_, this);
    lights << QVariant::fromValue(tiles_.last());
  }
  storeLights(lights);
  // The old tiles go only after the new list is stored, and then not before control is back in the
  // event loop, so that the page isn't left with pointers to deleted tiles.
  for (PairedLight* tile : before) tile->deleteLater();
}

// Starts the new fade from what each tile shows now, so a selection in the middle of a fade causes
// no jump. The values have to be read first, since highlightOf uses the start values, the
// highlighted id and the time that are replaced below.
void LayoutDeviceListState::beginHighlight() {
  QHash<QString, double> now;
  for (const PairedLight* tile : std::as_const(tiles_)) {
    now[tile->deviceId()] = highlightOf(tile->deviceId());
  }
  startHighlights_ = now;
  highlighted_ = layout()->selectedDeviceId();
  setHighlightTime(0);
}

double LayoutDeviceListState::highlightOf(const QString& deviceId) const {
  const double start = startHighlights_.value(deviceId);
  const double target = deviceId == highlighted_ ? 1 : 0;
  return start + (target - start) * eased(highlightTime());
}

double LayoutDeviceListState::offsetForSelected(double offset, double viewport) const {
  const SpatialLayoutSession session = layout()->session();
  const int position = session.indexOf(layout()->selectedDeviceId());
  if (position < 0) return offset;
  const bool hasButton = session.placements[position].rendersAsStripSegments(session.mode);
  // The width up to the end of so many tiles, with both margins. Three tiles take 12 + 120 * 3 -
  // 16 + 12 = 368, or 416 with the button.
  const auto endOf = [&](qsizetype tiles) {
    return margin + (tileSize + tileGap) * double(tiles) - tileGap + (hasButton ? buttonSize : 0) +
           margin;
  };
  const double start = (tileSize + tileGap) * position;
  const double end = endOf(position + 1);
  // Moves no further than needed. For the third tile without a button, start is 240 and end 368;
  // with offset 0 and a viewport of 300 the strip moves to 68.
  const double wanted = start < offset ? start : end > offset + viewport ? end - viewport : offset;
  // The inner max keeps the upper bound from falling below 0 when all tiles fit, as std::clamp
  // needs ordered bounds.
  return std::clamp(wanted, 0.0, std::max(0.0, endOf(session.placements.size()) - viewport));
}

#include "moc_layout_device_list_state.cpp"

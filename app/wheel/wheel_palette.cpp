/*
 * Holds the colours of one light as points on a wheel and derives pins, merges and the connecting
 * line from them. Edits copy the state, change the copy, let arrange work out points and path, and
 * hand it to put, which stores it and emits changed. As the colour library may throw on the way,
 * state_ stays untouched until that last step. put also drops the states remembered for each mode,
 * so mode switches and flips go through putAmongSeen, which keeps them. Until setCanvas is called
 * the radius is 0 and overlaps are judged by a tiny distance.
 */
#include "wheel_palette.h"

#include <algorithm>
#include <cmath>

#include "device_capabilities.h"
#include "pin_board.h"

namespace {

// While nobody knows how large the wheel is, only what lies in one place is one.
constexpr double kCoincidence = 0.001;

PointColor placeOf(const PaletteColorPoint& point) {
  return {point.displayPoint.value_or(QPointF()), point.color.value_or(QColor())};
}

// Frees those that another lies on, or that only lie on the way between others.
void releaseCoincidentPoints(QList<PaletteColorPoint>& points) {
  // Squared lengths are compared, so a place is taken within 0.01: points 0.005 apart give
  // 0.000025, below 1e-4. The first in slot order keeps its place, and a freed point does not
  // block later ones.
  QList<QPointF> taken;
  for (PaletteColorPoint& point : points) {
    const QPointF place = *point.displayPoint;
    const bool isTaken = std::any_of(taken.begin(), taken.end(), [&](QPointF other) {
      return QPointF::dotProduct(place - other, place - other) < 1e-4;
    });
    if (isTaken || point.source == PalettePointSource::PathRebuild) {
      point.displayPoint.reset();
    } else {
      taken.append(place);
    }
  }
}

// Frees those that only lie apart because they were scattered: their place shows another colour.
void releaseSpreadPoints(QList<PaletteColorPoint>& points, const WheelColors& wheel) {
  for (PaletteColorPoint& point : points) {
    const XyPoint step = wheel.colorPointAtDisplayPoint(*point.displayPoint).xy - point.xy;
    if (std::hypot(step.x, step.y) > 1e-3) point.displayPoint.reset();
  }
}

}  // namespace

QList<WheelMarker> WheelPalette::pins() const {
  QList<WheelMarker> pins;
  for (const int slot : arrangementSlotIndices(state_.mode, slotCount())) {
    const PointMergeGroup* group = state_.grouping.groupOf(slot);
    // A merged slot takes place and colour from its anchor, so both pins coincide. A slot without
    // a group is its own anchor.
    const int anchor = group ? group->anchor : slot;
    auto role = MarkerMergeRole::None;
    if (anchor != slot) {
      role = MarkerMergeRole::Merged;
    } else if (group && group->members.size() > 1) {
      role = MarkerMergeRole::Main;
    }
    pins.append({slot, placeOf(state_.points[anchor]), role});
  }
  return pins;
}

std::optional<WheelMarker> WheelPalette::pin(int slot) const {
  for (const WheelMarker& pin : pins()) {
    if (pin.slot == slot) return pin;
  }
  return std::nullopt;
}

double WheelPalette::mergeDistance() const {
  // Display points are measured in wheel radii, hence the division: on a wheel twice as large the
  // same pixels are half the distance.
  return wheelRadius() > 0 ? kSharingDistance / wheelRadius() : kCoincidence;
}

void WheelPalette::setCanvas(const WheelCanvasGeometry& canvas) {
  if (isLaidOut_ && canvas == canvas_) return;
  canvas_ = canvas;
  isLaidOut_ = true;
  // Points grouped before the size was known were compared with kCoincidence, so they are grouped
  // once more with the real distance. The exchange makes this happen once per such load.
  if (std::exchange(isGroupedBlindly_, false)) state_.grouping = overlapOf(state_);
  emit changed();
}

void WheelPalette::load(const QList<PaletteColorPoint>& colors, PointMode mode,
                        const std::optional<PointMergeGrouping>& grouping) {
  State next{.mode = mode, .points = placed(colors, mode), .grouping = {}, .path = {}};
  if (grouping && grouping->fits(arrangementSlotIndices(mode, next.points.size()))) {
    next.grouping = *grouping;
    for (const PointMergeGroup& group : grouping->groups()) {
      // Members take over the anchor's point, so that a merged group has one colour from the
      // start.
      for (const int member : group.members) next.points[member] = next.points[group.anchor];
    }
  } else {
    next.grouping = overlapOf(next);
    isGroupedBlindly_ = !isLaidOut_;
  }
  // What has no pin keeps the light's colour until somebody moves a pin. It gets a place of its own
  // when the points are scattered.
  const QList<PaletteColorPoint> own = next.points;
  arrange(next);
  for (qsizetype slot = 0; slot < own.size(); ++slot) {
    if (next.points[slot] == own[slot]) continue;
    next.points[slot] = own[slot];
    // The mark lets releaseCoincidentPoints free this slot when the mode changes to Scatter.
    next.points[slot].source = PalettePointSource::PathRebuild;
  }
  put(next);
}

void WheelPalette::movePoint(int slot, QPointF displayPoint) {
  if (slot >= slotCount()) return;
  State next = state_;
  const PaletteColorPoint moved = colors_.colorPointAtDisplayPoint(displayPoint);
  const PointMergeGroup* group = next.grouping.groupOf(slot);
  for (const int member : group ? group->members : QList<int>{slot}) next.points[member] = moved;
  arrange(next);
  put(next);
}

void WheelPalette::merge(int dragged, int target) {
  setGrouping(state_.grouping.merge(dragged, target));
}

void WheelPalette::splitOut(int slot, const std::optional<QPointF>& displayPoint) {
  State next = state_;
  next.grouping = next.grouping.split(slot);
  if (displayPoint) next.points[slot] = colors_.colorPointAtDisplayPoint(*displayPoint);
  arrange(next);
  put(next);
}

void WheelPalette::setGrouping(const PointMergeGrouping& grouping) {
  State next = state_;
  next.grouping = grouping;
  arrange(next);
  put(next);
}

void WheelPalette::applyPointMode(PointMode mode) {
  seen_[state_.mode] = state_;
  // The current state was stored just above, so choosing the mode already in use finds an equal
  // state and put emits nothing.
  if (seen_.contains(mode)) return putAmongSeen(seen_[mode]);
  State next = state_;
  next.mode = mode;
  if (mode == PointMode::Scatter) {
    releaseCoincidentPoints(next.points);
  } else if (state_.mode == PointMode::Scatter) {
    releaseSpreadPoints(next.points, colors_);
  }
  // Points freed above need a place again before overlapOf, which reads displayPoint of each shown
  // slot without a check.
  next.points = placed(next.points, mode);
  next.grouping = overlapOf(next);
  arrange(next);
  putAmongSeen(next);
}

QMap<int, int> WheelPalette::flipOrientation() {
  if (slotCount() < kLightColors || state_.mode == PointMode::Scatter) return {};
  State next = state_;
  // The outer slots change places: 0 and 4 in Bracket, 0 and 2 otherwise. Groups are renumbered by
  // the same map, so a merge follows its colours.
  const int last = state_.mode == PointMode::Bracket ? 4 : 2;
  const QMap<int, int> moves{{0, last}, {last, 0}};
  next.points.swapItemsAt(0, last);
  next.grouping = next.grouping.remapped(moves);
  arrange(next);
  putAmongSeen(next);
  return moves;
}

void WheelPalette::putAmongSeen(const State& state) {
  // put clears seen_, so it is saved here and put back. The copy shares its data with seen_, which
  // also keeps a state alive that was passed by reference out of that map.
  const auto seen = seen_;
  put(state);
  seen_ = seen;
}

void WheelPalette::put(const State& state) {
  if (state == state_) return;
  seen_.clear();
  state_ = state;
  emit changed();
}

void WheelPalette::arrange(State& state) const {
  state.path = arrangePoints(state.points, state.mode, colors_);
  // With fewer than two groups there is nothing to connect, so any path is dropped.
  if (state.grouping.groups().size() < 2) state.path.clear();
}

QList<PaletteColorPoint> WheelPalette::placed(const QList<PaletteColorPoint>& colors,
                                              PointMode mode) const {
  return mode == PointMode::Scatter ? colors_.scatterPaletteColors(colors, wheelRadius())
                                    : colors_.layoutPaletteColors(colors);
}

PointMergeGrouping WheelPalette::overlapOf(const State& state) const {
  const QList<int> shown = arrangementSlotIndices(state.mode, state.points.size());
  // Scattered points never merge by lying close together; each shown slot starts as a group of its
  // own.
  if (state.mode == PointMode::Scatter) return PointMergeGrouping::singles(shown);
  QMap<int, QPointF> places;
  for (const int slot : shown) places[slot] = *state.points[slot].displayPoint;
  return groupPointsByOverlap(shown, places, mergeDistance());
}

#include "moc_wheel_palette.cpp"

/*
 * Turns the points of a wheel layout into pins and handles choosing, opening, carrying and merging
 * them. setLayout stores the points, rebuildGroups gathers them into groups_, and showPins turns
 * these, or the members of an opened pin, into looks. A drag runs from beginDrag through
 * moveDraggedPin to dropDraggedPin or cancelDrag, and changes positions in layout_ before the
 * groups are rebuilt. Rebuilding replaces groups_, so pointers to pins do not outlive it; ids,
 * keys and places are kept instead. While dragged_ is not empty it must be passed to
 * rebuildGroups, as draggedGroup looks for a pin with exactly those members.
 */
#include "wheel_pin_model.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "color_name.h"

namespace {

constexpr double kHidingDistance = 12;  // So near to a chosen pin, a dot can hardly be seen.

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

// The value of the enumerator is itself the diameter, so changing one resizes the pins.
double diameterOf(HuePinSize size) { return double(size); }

// Points on their way to share a pin.
struct Gathering {
  QList<WheelElement> members;
  QPointF sum;
  bool takesNeighbours = false;
  bool isHighlighted = false;

  // The mean of the members' places, so it shifts with each point added: (0, 0) and (10, 0) give
  // (5, 0). It needs at least one member, which is why gather drops an empty chosen group and
  // fills each new one at once.
  QPointF centre() const { return sum / double(members.size()); }
  void add(const WheelElement& point, QPointF position) {
    members.append(point);
    sum += position;
  }
};

// Chosen and other points never share a pin through nearness. A distance of exactly
// kSharingDistance still counts, and among equally near ones the earliest wins. The pointer is
// valid only until the vector grows.
Gathering* nearestTo(QPointF position, bool isHighlighted, std::vector<Gathering>& gatherings) {
  Gathering* nearest = nullptr;
  for (Gathering& other : gatherings) {
    if (!other.takesNeighbours || other.isHighlighted != isHighlighted) continue;
    const double way = distance(other.centre(), position);
    if (way > kSharingDistance) continue;
    if (!nearest || way < distance(nearest->centre(), position)) nearest = &other;
  }
  return nearest;
}

// Those that are `together` come first, whatever lies near them.
std::vector<Gathering> gather(const WheelLayout& layout, const PointIds& together,
                              const PointIds& highlighted) {
  std::vector<Gathering> gatherings;
  // Holds indices, not pointers, because push_back may move the gatherings.
  QHash<QString, size_t> byKey;
  const auto add = [&](Gathering gathering) {
    gatherings.push_back(std::move(gathering));
    return gatherings.size() - 1;
  };

  Gathering chosen;
  for (const WheelElement& point : layout.points) {
    const auto position = layout.positions.constFind(point.id);
    if (position != layout.positions.cend() && together.contains(point.id)) {
      chosen.add(point, *position);
    }
  }
  // It keeps takesNeighbours false, so no point nearby joins it and its members stay exactly those
  // asked for. draggedGroup relies on that.
  if (!chosen.members.isEmpty()) add(chosen);
  for (const WheelElement& point : layout.points) {
    const auto position = layout.positions.constFind(point.id);
    // A point without a position gets no pin at all.
    if (position == layout.positions.cend() || together.contains(point.id)) continue;
    if (!point.pinKey.isEmpty()) {
      // A shared key puts points into one pin however far apart they lie and whether or not they
      // are chosen. Such a pin takes no neighbours either.
      if (!byKey.contains(point.pinKey)) byKey.insert(point.pinKey, add({}));
      gatherings[byKey.value(point.pinKey)].add(point, *position);
      continue;
    }
    const bool isHighlighted = highlighted.contains(point.id);
    Gathering* gathering =
        point.onWheel ? nearestTo(*position, isHighlighted, gatherings) : nullptr;
    if (!gathering) {
      // A point off the wheel looks for no neighbour and accepts none, so it stays alone.
      gathering =
          &gatherings[add({.takesNeighbours = point.onWheel, .isHighlighted = isHighlighted})];
    }
    gathering->add(point, *position);
  }
  return gatherings;
}

// What a screen reader says of a pin.
QString withColor(const QString& name, const WheelElement& point) {
  if (!point.lit) return name;
  return name + QStringLiteral(", ") + nameOfColor(point.isWhite ? QColor(Qt::white) : point.color);
}

}  // namespace

// ---- What is on the wheel

void WheelPinModel::setLayout(const WheelLayout& layout, const QString& activeDevice) {
  const WheelLayout before = std::exchange(layout_, layout);
  activeDevice_ = activeDevice;
  // A copy, since the loop removes from dragged_ what the new layout no longer has.
  const PointIds carried = dragged_;
  for (const ColorPickerElementId& id : carried) {
    if (layout.positions.contains(id)) {
      // A carried point stays where the drag has brought it, instead of jumping to the place in
      // the new layout.
      layout_.positions[id] = before.positions.value(id);
    } else {
      dragged_.remove(id);
    }
  }
  const bool lostSome = dragged_ != carried;
  // Losing a single carried point ends the whole drag. This must come before highlighted_ is set
  // and the groups are rebuilt, as both use dragged_.
  if (lostSome) forgetDrag();
  highlighted_ = layout.activeIds + dragged_;
  rebuildGroups(dragged_);
  showPins();
  if (!lostSome) return;
  letGo();
  // Whoever hears this lays out the wheel again.
  QMetaObject::invokeMethod(this, &WheelPinModel::dragCancelled, Qt::QueuedConnection);
}

const HuxElementGroup* WheelPinModel::pinWithId(const QString& id) const {
  const auto pin = std::find_if(groups_.begin(), groups_.end(),
                                [&](const HuxElementGroup& other) { return other.id() == id; });
  return pin == groups_.end() ? nullptr : &*pin;
}

const HuxElementGroup* WheelPinModel::pinWithKey(const QString& key) const {
  const auto pin = std::find_if(groups_.begin(), groups_.end(),
                                [&](const HuxElementGroup& other) { return keyOf(other) == key; });
  return pin == groups_.end() ? nullptr : &*pin;
}

const HuxElementGroup* WheelPinModel::draggedGroup() const {
  const auto pin = std::find_if(groups_.begin(), groups_.end(), [&](const HuxElementGroup& other) {
    // Compares the whole set, so a pin with one point more or less is not the carried one.
    return other.memberIds() == dragged_;
  });
  return dragged_.isEmpty() || pin == groups_.end() ? nullptr : &*pin;
}

bool WheelPinModel::isHighlighted(const HuxElementGroup& pin) const {
  // One chosen member is enough to make the whole pin count as chosen.
  return pin.memberIds().intersects(highlighted_);
}

void WheelPinModel::rebuildGroups(const PointIds& together) {
  groups_.clear();
  for (const Gathering& gathering : gather(layout_, together, highlighted_)) {
    groups_.append(HuxElementGroup(gathering.members, gathering.centre()));
  }
  const HuxElementGroup* split = pinWithId(splitPinId_);
  // A pin stays open only while it exists, has several points and is chosen. The news is queued so
  // that no listener runs in the middle of a rebuild.
  if (!split || split->members().size() < 2 || !isHighlighted(*split)) {
    setSplitGroup({}, Qt::QueuedConnection);
  }
}

// ---- Choosing

void WheelPinModel::tapPin(const QString& key) {
  // With a pin open, any tap just closes it. Otherwise the first tap chooses a pin, and a tap on a
  // chosen one opens it if it holds several points.
  if (opened()) return closeSplit();
  const HuxElementGroup* pin = pinWithKey(key);
  if (!pin) return;
  if (!isHighlighted(*pin)) return select(pin->memberIds());
  if (pin->members().size() > 1) {
    // Copied before setSplitGroup tells others, who might cause the groups to be rebuilt and leave
    // the pointer dangling.
    const QPointF origin = pin->anchor();
    setSplitGroup(pin->id());
    showPins(origin);
  }
}

void WheelPinModel::select(const PointIds& points) {
  highlighted_ = points;
  overlapGuard_.clear();
  rebuildGroups();
  showPins();
  emit pinsSelected(points, PinSelectionSource::Pin);
}

// Changes only the choice and reports it; the caller has to rebuild the groups and show the pins
// afterwards.
void WheelPinModel::highlight(const PointIds& points, PinSelectionSource source) {
  highlighted_ = points;
  emit pinsSelected(points, source);
}

void WheelPinModel::closeSplit() {
  setSplitGroup({});
  showPins();
}

void WheelPinModel::setSplitGroup(const QString& pinId, Qt::ConnectionType told) {
  if (std::exchange(splitPinId_, pinId) == pinId) return;
  storeOpened(!pinId.isEmpty());
  QMetaObject::invokeMethod(
      this, [this] { emit splitPinChanged(splitPinId_); }, told);
}

// ---- Carrying

bool WheelPinModel::canDrag(const QString& key) const {
  const HuxElementGroup* pin = pinWithKey(key);
  return opened() || (pin && (!mayDrag || mayDrag(*pin)));
}

bool WheelPinModel::beginDrag(const QString& key) {
  PointIds points;
  PinSelectionSource source = PinSelectionSource::Pin;
  std::optional<QPointF> home;
  QPointF start;
  // With a pin open, the key names one of its members, in the form splitLookOf gives it. That
  // point alone is pulled out: its real place is kept as home for a cancel, and its position
  // becomes the one under the pointer.
  if (const HuxElementGroup* split = pinWithId(splitPinId_)) {
    const QList<WheelElement> members = split->members();
    const auto member =
        std::find_if(members.begin(), members.end(), [&](const WheelElement& other) {
          return "elem:" + formatWheelElementKey(other.id) == key;
        });
    if (member == members.end()) return false;
    source = PinSelectionSource::SplitDrag;
    points = {member->id};
    home = positionOf(member->id);
    start = carriedTo();
    dragStartPositions_ = {{member->id, *home}};
    layout_.positions[member->id] = start;
  } else {
    const HuxElementGroup* pin = pinWithKey(key);
    if (!pin) return false;
    points = pin->memberIds();
    start = pin->anchor();
    for (const ColorPickerElementId& id : points) dragStartPositions_.insert(id, positionOf(id));
  }
  setSplitGroup({});
  // Key and points are set before the choice is reported, so that a layout arriving in answer
  // already treats them as carried.
  draggedPinKey_ = key;
  dragged_ = points;
  // Carrying a pin that is already chosen leaves the choice alone; a point pulled out of an open
  // pin becomes the only one chosen.
  if (source == PinSelectionSource::SplitDrag || !points.intersects(highlighted_)) {
    highlight(points, source);
  }
  // A listener may have set a layout without these points, which ends the drag. The last line
  // checks again, after dragStarted.
  if (dragged_.isEmpty()) return false;
  rebuildGroups(dragged_);
  armOverlapGuard(start, home);
  emit dragStarted(dragged_, source);
  showPins();
  return !dragged_.isEmpty();
}

void WheelPinModel::startGroupDrag(const PointIds& points) {
  if (dragged_.isEmpty()) return;
  PointIds known;
  // Only points of the current layout can be carried; if none is left, the drag goes on as it was.
  for (const WheelElement& point : std::as_const(layout_.points)) {
    if (points.contains(point.id)) known.insert(point.id);
  }
  if (known.isEmpty()) return;
  const HuxElementGroup* before = draggedGroup();
  // The place is copied because the rebuild below invalidates the pointer.
  const std::optional<QPointF> place = before ? std::optional(before->anchor()) : std::nullopt;
  for (const ColorPickerElementId& id : std::as_const(known)) {
    // An earlier start is kept, since a point already on its way no longer lies at home. It must
    // be noted before the next line overwrites the position.
    if (!dragStartPositions_.contains(id)) dragStartPositions_.insert(id, positionOf(id));
    if (place) layout_.positions[id] = *place;
  }
  dragged_ = known;
  highlighted_ += known;
  rebuildGroups(dragged_);
  if (const HuxElementGroup* pin = draggedGroup()) armOverlapGuard(pin->anchor());
  showPins();
}

void WheelPinModel::moveDraggedPin(QPointF place) {
  if (!draggedGroup()) return;
  // All carried points get the same position, so the centre of their pin is exactly this place.
  for (const ColorPickerElementId& id : std::as_const(dragged_)) layout_.positions[id] = place;
  rebuildGroups(dragged_);
  setHoverTarget(findMergeCandidate(place));
  emit dragMoved(place);
  showPins();
}

void WheelPinModel::setHoverTarget(const HuxElementGroup* pin) {
  // The id is remembered, not the pointer, because every move rebuilds the groups. Listeners hear
  // only of a change, and get an empty set when the target is gone.
  const QString id = pin ? pin->id() : QString();
  if (std::exchange(hoverTargetId_, id) != id) emit hovered(pin ? joinable(*pin) : PointIds());
}

PointIds WheelPinModel::joinable(const HuxElementGroup& pin) const {
  PointIds points;
  for (const WheelElement& point : pin.members()) {
    // Unlit points of lights that are not active cannot be joined, so a pin made only of those is
    // no target.
    if (point.lit || layout_.activeIds.contains(point.id)) points.insert(point.id);
  }
  return points;
}

const HuxElementGroup* WheelPinModel::findMergeCandidate(QPointF place) {
  const HuxElementGroup* dragged = draggedGroup();
  if (!dragged || !dragged->onWheel()) return nullptr;
  const auto fits = [&](const HuxElementGroup& pin) {
    return !mayMerge || mayMerge(*dragged, pin);
  };
  const HuxElementGroup* nearest = nullptr;
  for (const HuxElementGroup& pin : std::as_const(groups_)) {
    if (&pin == dragged || !pin.onWheel() || joinable(pin).isEmpty()) continue;
    // The guard comes before the test of distance because it also has to notice the pointer moving
    // far away, which releases it. Pins that do not fit pass it and stay in the contest.
    if (fits(pin) && isByPointer() && overlapGuardHolds(pin, place)) continue;
    const double way = distance(pin.anchor(), place);
    if (way > kMergeDistance || isHidden(pin)) continue;
    if (!nearest || way < distance(nearest->anchor(), place)) nearest = &pin;
  }
  // A nearest pin that does not fit yields no target, instead of letting one further away step in.
  if (nearest && !fits(*nearest)) nearest = nullptr;  // It was not meant for those around.
  // mayJoin is asked even without a candidate, then with an empty text.
  return mayJoin(nearest ? lookOf(*nearest).lights : QString()) ? nearest : nullptr;
}

bool WheelPinModel::isHidden(const HuxElementGroup& pin) const {
  return !isHighlighted(pin) &&
         std::any_of(groups_.begin(), groups_.end(), [&](const HuxElementGroup& other) {
           // The carried pin hides nothing, or it would cover the very dot it is brought to. Near
           // another chosen pin, a dot 11 away is hidden and one 12 away is not.
           return isHighlighted(other) && other.memberIds() != dragged_ &&
                  distance(other.anchor(), pin.anchor()) < kHidingDistance;
         });
}

// Pins that already lie within reach when a drag starts must not catch it at once, so each of
// their points gets a guard. For a point pulled out of an open pin, those near its home count too.
void WheelPinModel::armOverlapGuard(QPointF start, std::optional<QPointF> home) {
  overlapGuard_.clear();
  const auto ofDraggedLight = [this](const WheelElement& point) {
    return std::any_of(dragged_.begin(), dragged_.end(), [&](const ColorPickerElementId& id) {
      return id.deviceId == point.id.deviceId;
    });
  };
  for (const HuxElementGroup& pin : std::as_const(groups_)) {
    if (pin.memberIds().intersects(dragged_)) continue;
    const double way = distance(pin.anchor(), start);
    if (std::min(way, home ? distance(pin.anchor(), *home) : way) > kMergeDistance) continue;
    const QList<WheelElement>& members = pin.members();
    // Only a pin made up entirely of points from the carried lights gets the lenient guard, and
    // only if nothing was pulled out of an open pin.
    const bool isStrict = home || !std::all_of(members.begin(), members.end(), ofDraggedLight);
    for (const WheelElement& member : members) {
      const double initial = distance(positionOf(member.id), start);
      overlapGuard_.insert(member.id, {initial, isStrict, initial});
    }
  }
}

bool WheelPinModel::overlapGuardHolds(const HuxElementGroup& pin, QPointF place) {
  const double way = distance(pin.anchor(), place);
  bool holds = false;
  for (const ColorPickerElementId& id : pin.memberIds()) {
    const auto guard = overlapGuard_.find(id);
    if (guard == overlapGuard_.end() || guard->released) continue;
    // The loop has no early exit, because the guard of every member must learn the distance. One
    // that still holds is enough to block the pin, and a released one stays so until guards are
    // armed again.
    guard->maxDistance = std::max(guard->maxDistance, way);
    // The person came back to it, or had left it for good. A few pixels to and fro are no wish,
    // only a hand that is not quite still.
    const bool isNearer = guard->initialDistance > 4 && way <= guard->initialDistance - 2;
    // A strict guard that began 10 away opens at 8. One that began 3 away is too close for that
    // rule, but opens after going out to 14 and back to 8. Getting beyond kMergeDistance opens it
    // in either case.
    const bool hasTurnedBack = guard->maxDistance >= 14 && way <= guard->maxDistance - 6;
    guard->released = (!guard->strict && way <= guard->initialDistance) ||
                      guard->maxDistance > kMergeDistance || isNearer || hasTurnedBack;
    holds |= !guard->released;
  }
  return holds;
}

void WheelPinModel::dropDraggedPin() {
  const HuxElementGroup* dragged = draggedGroup();
  if (!dragged) return;
  const HuxElementGroup* target = pinWithId(hoverTargetId_);
  // The target is tested again, since the pin may have moved or the rules changed after it was
  // last hovered.
  const bool merges = target && target->onWheel() && dragged->onWheel() &&
                      distance(target->anchor(), dragged->anchor()) <= kMergeDistance &&
                      (!mayMerge || mayMerge(*dragged, *target));
  const QPointF from = dragged->anchor();
  const QPointF place = merges ? target->anchor() : from;
  // Everything needed from the two pins is copied here, before forgetDrag clears the target and
  // the rebuild replaces both. Only points that can be joined come along; others in the target get
  // a pin of their own.
  const PointIds targetIds = merges ? joinable(*target) : PointIds();
  const PointIds merged = merges ? dragged_ + targetIds : PointIds();
  for (const ColorPickerElementId& id : std::as_const(dragged_)) layout_.positions[id] = place;
  forgetDrag();
  if (merges) highlight(highlighted_ + merged, PinSelectionSource::Pin);
  // Passing the merged points keeps them in one pin whatever their distance; an empty set groups
  // all by nearness and key.
  rebuildGroups(merged);
  for (const HuxElementGroup& pin : std::as_const(groups_)) {
    // Set for a single showPins, in which lookOf gives the new pin a larger first diameter.
    if (merges && pin.memberIds() == merged) justMergedPinId_ = pin.id();
  }
  showPins(from);
  justMergedPinId_.clear();
  emit dropped(place, targetIds);
}

void WheelPinModel::cancelDrag() {
  const HuxElementGroup* dragged = draggedGroup();
  const auto from = dragged ? std::optional(dragged->anchor()) : std::nullopt;
  // Covers every point that was carried at some time in this drag, even one that startGroupDrag
  // has since left out. It must run before forgetDrag empties the list.
  for (auto start = dragStartPositions_.cbegin(); start != dragStartPositions_.cend(); ++start) {
    layout_.positions[start.key()] = start.value();
  }
  forgetDrag();
  rebuildGroups();
  showPins(from);
  emit dragCancelled();
}

void WheelPinModel::forgetDrag() {
  dragged_.clear();
  draggedPinKey_.clear();
  dragStartPositions_.clear();
  overlapGuard_.clear();
  // Comes last, so that whoever hears that the target is gone finds no drag any more. Positions
  // and groups are left to the caller.
  setHoverTarget(nullptr);
}

// ---- How it looks

void WheelPinModel::showPins(std::optional<QPointF> origin) {
  QList<PinLook> looks;
  // While a pin is open, only its members are shown, spread out in a ring.
  if (const HuxElementGroup* split = pinWithId(splitPinId_)) {
    const QList<WheelElement>& members = split->members();
    for (qsizetype i = 0; i < members.size(); ++i) {
      looks.append(splitLookOf(members[i]));
      looks.last().place = splitPlace(i, members.size());
    }
  } else {
    for (const HuxElementGroup& pin : std::as_const(groups_)) looks.append(lookOf(pin));
  }
  for (PinLook& look : looks) {
    // Among equals, the lower one lies above.
    look.z = 1e5 * look.z + look.place.y() + 1e-5 * look.place.x();
  }
  setPins(looks, origin);
}

QString WheelPinModel::keyOf(const HuxElementGroup& pin) const {
  // The delegate under the pointer lives on, whatever the pin leaves or meets.
  if (!dragged_.isEmpty() && pin.memberIds() == dragged_) return draggedPinKey_;
  return (pin.members().size() == 1 ? "elem:" : "group:") + pin.id();
}

PinLook WheelPinModel::lookOf(const HuxElementGroup& pin) const {
  const WheelElement& face = pin.face();
  const bool isDragged = !dragged_.isEmpty() && pin.memberIds() == dragged_;
  const bool isTarget = !hoverTargetId_.isEmpty() && pin.id() == hoverTargetId_;
  const bool isChosen = isHighlighted(pin);
  // The first match decides, so a target is largest even if it is also chosen.
  const HuePinSize size = isTarget        ? HuePinSize::ExtraLarge
                          : isDragged     ? HuePinSize::Large
                          : isChosen      ? HuePinSize::Medium
                          : pin.onWheel() ? HuePinSize::Small
                                          : HuePinSize::ExtraSmall;
  const bool isMerged = pin.id() == justMergedPinId_;
  QStringList names, lights;
  for (const WheelElement& member : pin.members()) {
    // Names are per point and lights per light: two points of "Desk" give "Desk 1, Desk 2" but
    // just "Desk" as lights.
    if (!names.contains(nameOf(member))) names.append(nameOf(member));
    if (!lights.contains(member.name)) lights.append(member.name);
  }
  return {
      .key = keyOf(pin),
      .identifier = identifierOf(pin),
      .name = withColor(names.join(QStringLiteral(", ")), face),
      .lights = lights.join(QStringLiteral(", ")),
      .place = pin.anchor(),
      .color = face.lit ? face.color : kUnlitPin,
      .diameter = diameterOf(size),
      .firstDiameter = diameterOf(isMerged ? HuePinSize::Large : size),
      .chosen = isTarget || isDragged || isChosen,
      .rim = size == HuePinSize::Small ? 2.0 : 0.0,
      .opacity = (pin.onWheel() ? 1 : 0.6) * (isTarget ? 0.5 : 1),
      .z = isDragged                    ? 3.0
           : isChosen                   ? 2.0
           : pin.onWheel() && !face.lit ? 0.5  // Below one in the same place that shines.
           : pin.onWheel()              ? 1.0
                                        : 0.0,
      .count = int(pin.members().size()),
      .iconNumber = face.iconNumber,
  };
}

// The place is left out here, because showPins sets it from the index in the ring; home is where
// the point really lies on the wheel.
PinLook WheelPinModel::splitLookOf(const WheelElement& member) const {
  const double diameter =
      diameterOf(highlighted_.contains(member.id) ? HuePinSize::Large : HuePinSize::Medium);
  return {
      .key = "elem:" + formatWheelElementKey(member.id),
      .identifier = "color_picker.pin.split." + pickerElementKey(member.id),
      .name = withColor(nameOf(member), member),
      .lights = member.name,
      .color = member.lit ? member.color : kUnlitPin,
      .diameter = diameter,
      .firstDiameter = diameter,
      .opacity = member.onWheel ? 1 : 0.6,
      .z = 2,
      .iconNumber = member.iconNumber,
      .home = positionOf(member.id),
  };
}

QString WheelPinModel::identifierOf(const HuxElementGroup& pin) const {
  const QList<WheelElement>& members = pin.members();
  const QString suffix =
      !hoverTargetId_.isEmpty() && pin.id() == hoverTargetId_ ? ".anticipating" : "";
  if (isHighlighted(pin)) {
    const auto own = std::find_if(
        members.begin(), members.end(),
        [this](const WheelElement& member) { return member.id.deviceId == activeDevice_; });
    // A chosen pin is named after the active light's slot in it, translated by groupKeys where
    // there is an entry. Without a point of that light, the first member's slot is used.
    const int slot = own == members.end() ? members.first().id.slot
                                          : layout_.groupKeys.value(own->id, own->id.slot);
    return "color_picker.pin.active." + QString::number(slot) + suffix;
  }
  QStringList keys;
  for (const WheelElement& member : members) keys.append(pickerElementKey(member.id));
  return "color_picker.pin.other." + keys.join(u'+') + suffix;
}

// A light with several colours has a number for each.
QString WheelPinModel::nameOf(const WheelElement& point) const {
  const bool isOnly =
      std::none_of(layout_.points.begin(), layout_.points.end(), [&](const WheelElement& other) {
        return other.id.deviceId == point.id.deviceId && other.id != point.id;
      });
  // Slots count from 0 but names from 1, so slot 0 reads "1".
  return isOnly ? point.name : point.name + u' ' + QString::number(point.id.slot + 1);
}

// The points of an open pin lie in a ring, the first above and the others clockwise.
QPointF WheelPinModel::splitPlace(qsizetype index, qsizetype count) const {
  constexpr double turn = 2 * std::numbers::pi;
  // At least eight places are laid out, so few points stay close: three lie 45 degrees apart, at
  // -90, -45 and 0, from the top towards the right. Twelve would be 30 degrees apart. Subtracting
  // a quarter turn puts the first on top, as y grows downwards.
  const double angle = double(index) * turn / double(std::max<qsizetype>(count, 8)) - turn / 4;
  return disc().center() + disc().width() / 4 * QPointF(std::cos(angle), std::sin(angle));
}

#include "moc_wheel_pin_model.cpp"

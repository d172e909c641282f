#include "wheel_pin_model.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "color_name.h"

namespace {

constexpr double kGroupingDistance = 24;
constexpr double kMergeDistance = 30;
const QColor kUnlit(10, 13, 16);

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

double diameterOf(HuePinSize size) { return double(size); }

// Elements on their way to become a group.
struct Gathering {
  QList<WheelElement> members;
  QPointF sum;
  bool takesNeighbours = false;
  bool isHighlighted = false;

  QPointF centre() const { return sum / double(members.size()); }
  void add(const WheelElement& element, QPointF position) {
    members.append(element);
    sum += position;
  }
};

// What a screen reader says of a pin.
QString withColor(const QString& name, const WheelElement& element) {
  return element.lit ? name + QStringLiteral(", ") + nameOfColor(element.color) : name;
}

}  // namespace

// ---- What is on the wheel

void WheelPinModel::setLayout(const WheelLayout& layout, const QString& activeDevice) {
  const WheelLayout before = std::exchange(layout_, layout);
  activeDevice_ = activeDevice;
  const ElementIds carried = dragged_;
  for (const ColorPickerElementId& id : carried) {
    if (layout.positions.contains(id)) {
      layout_.positions[id] = before.positions.value(id);
    } else {
      dragged_.remove(id);
    }
  }
  const bool lostSome = dragged_ != carried;
  if (lostSome) forgetDrag();
  highlighted_ = layout.activeIds + dragged_;
  rebuildGroups(dragged_);
  showPins();
  if (!lostSome) return;
  letGo();
  // Whoever hears this lays out the wheel again.
  QMetaObject::invokeMethod(this, &WheelPinModel::dragCancelled, Qt::QueuedConnection);
}

const HuxElementGroup* WheelPinModel::groupOf(const QString& id) const {
  const auto group = std::find_if(groups_.begin(), groups_.end(),
                                  [&](const HuxElementGroup& other) { return other.id() == id; });
  return group == groups_.end() ? nullptr : &*group;
}

const HuxElementGroup* WheelPinModel::groupWithPin(const QString& key) const {
  const auto group =
      std::find_if(groups_.begin(), groups_.end(),
                   [&](const HuxElementGroup& other) { return keyOf(other) == key; });
  return group == groups_.end() ? nullptr : &*group;
}

const HuxElementGroup* WheelPinModel::draggedGroup() const {
  const auto group =
      std::find_if(groups_.begin(), groups_.end(),
                   [&](const HuxElementGroup& other) { return other.memberIds() == dragged_; });
  return dragged_.isEmpty() || group == groups_.end() ? nullptr : &*group;
}

bool WheelPinModel::isHighlighted(const HuxElementGroup& group) const {
  return group.memberIds().intersects(highlighted_);
}

void WheelPinModel::rebuildGroups(const ElementIds& together) {
  std::vector<Gathering> gatherings;
  QHash<QString, size_t> byKey;
  const auto add = [&](Gathering gathering) {
    gatherings.push_back(std::move(gathering));
    return gatherings.size() - 1;
  };
  const auto nearestTo = [&](QPointF position, bool isHighlighted) -> Gathering* {
    Gathering* nearest = nullptr;
    for (Gathering& other : gatherings) {
      if (!other.takesNeighbours || other.isHighlighted != isHighlighted) continue;
      const double way = distance(other.centre(), position);
      if (way > kGroupingDistance) continue;
      if (!nearest || way < distance(nearest->centre(), position)) nearest = &other;
    }
    return nearest;
  };

  Gathering chosen;
  for (const WheelElement& element : std::as_const(layout_.elements)) {
    const auto position = layout_.positions.constFind(element.id);
    if (position != layout_.positions.cend() && together.contains(element.id)) {
      chosen.add(element, *position);
    }
  }
  if (!chosen.members.isEmpty()) add(chosen);
  for (const WheelElement& element : std::as_const(layout_.elements)) {
    const auto position = layout_.positions.constFind(element.id);
    if (position == layout_.positions.cend() || together.contains(element.id)) continue;
    if (!element.groupKey.isEmpty()) {
      if (!byKey.contains(element.groupKey)) byKey.insert(element.groupKey, add({}));
      gatherings[byKey.value(element.groupKey)].add(element, *position);
      continue;
    }
    const bool isHighlighted = highlighted_.contains(element.id);
    Gathering* gathering = element.onWheel ? nearestTo(*position, isHighlighted) : nullptr;
    if (!gathering) {
      gathering =
          &gatherings[add({.takesNeighbours = element.onWheel, .isHighlighted = isHighlighted})];
    }
    gathering->add(element, *position);
  }

  groups_.clear();
  for (const Gathering& gathering : gatherings) {
    groups_.append(HuxElementGroup(gathering.members, gathering.centre()));
  }
  const HuxElementGroup* split = groupOf(splitGroupId_);
  if (!split || split->members().size() < 2 || !isHighlighted(*split)) {
    setSplitGroup({}, Qt::QueuedConnection);
  }
}

// ---- Choosing

void WheelPinModel::tapPin(const QString& key) {
  if (opened()) return closeSplit();
  const HuxElementGroup* group = groupWithPin(key);
  if (!group) return;
  if (!isHighlighted(*group)) return select(group->memberIds());
  if (group->members().size() > 1) {
    const QPointF origin = group->anchor();
    setSplitGroup(group->id());
    showPins(origin);
  }
}

void WheelPinModel::select(const ElementIds& elements) {
  highlighted_ = elements;
  overlapGuard_.clear();
  rebuildGroups();
  showPins();
  emit pinsSelected(elements, PinSelectionSource::Pin);
}

void WheelPinModel::highlight(const ElementIds& elements, PinSelectionSource source) {
  highlighted_ = elements;
  emit pinsSelected(elements, source);
}

void WheelPinModel::closeSplit() {
  setSplitGroup({});
  showPins();
}

void WheelPinModel::setSplitGroup(const QString& groupId, Qt::ConnectionType told) {
  if (std::exchange(splitGroupId_, groupId) == groupId) return;
  storeOpened(!groupId.isEmpty());
  QMetaObject::invokeMethod(
      this, [this] { emit splitGroupChanged(splitGroupId_); }, told);
}

// ---- Carrying

bool WheelPinModel::canDrag(const QString& key) const {
  const HuxElementGroup* group = groupWithPin(key);
  return opened() || (group && (!mayDrag || mayDrag(*group)));
}

bool WheelPinModel::beginDrag(const QString& key) {
  ElementIds elements;
  PinSelectionSource source = PinSelectionSource::Pin;
  std::optional<QPointF> home;
  QPointF start;
  if (const HuxElementGroup* split = groupOf(splitGroupId_)) {
    const QList<WheelElement> members = split->members();
    const auto member =
        std::find_if(members.begin(), members.end(), [&](const WheelElement& other) {
          return "elem:" + formatWheelElementKey(other.id) == key;
        });
    if (member == members.end()) return false;
    source = PinSelectionSource::SplitDrag;
    elements = {member->id};
    home = positionOf(member->id);
    start = splitPlace(member - members.begin(), members.size());
    dragStartPositions_ = {{member->id, *home}};
    layout_.positions[member->id] = start;
  } else {
    const HuxElementGroup* group = groupWithPin(key);
    if (!group) return false;
    elements = group->memberIds();
    start = group->anchor();
    for (const ColorPickerElementId& id : elements) dragStartPositions_.insert(id, positionOf(id));
  }
  setSplitGroup({});
  draggedPinKey_ = key;
  dragged_ = elements;
  if (source == PinSelectionSource::SplitDrag || !elements.intersects(highlighted_)) {
    highlight(elements, source);
  }
  if (dragged_.isEmpty()) return false;
  rebuildGroups(dragged_);
  armOverlapGuard(start, home);
  emit dragStarted(dragged_, source);
  showPins();
  return !dragged_.isEmpty();
}

void WheelPinModel::startGroupDrag(const ElementIds& elements) {
  if (dragged_.isEmpty()) return;
  ElementIds known;
  for (const WheelElement& element : std::as_const(layout_.elements)) {
    if (elements.contains(element.id)) known.insert(element.id);
  }
  if (known.isEmpty()) return;
  const HuxElementGroup* before = draggedGroup();
  const std::optional<QPointF> place = before ? std::optional(before->anchor()) : std::nullopt;
  for (const ColorPickerElementId& id : std::as_const(known)) {
    if (!dragStartPositions_.contains(id)) dragStartPositions_.insert(id, positionOf(id));
    if (place) layout_.positions[id] = *place;
  }
  dragged_ = known;
  highlighted_ += known;
  rebuildGroups(dragged_);
  if (const HuxElementGroup* group = draggedGroup()) armOverlapGuard(group->anchor());
  showPins();
}

void WheelPinModel::moveDraggedPin(QPointF place) {
  if (!draggedGroup()) return;
  for (const ColorPickerElementId& id : std::as_const(dragged_)) layout_.positions[id] = place;
  rebuildGroups(dragged_);
  setHoverTarget(findMergeCandidate(place));
  emit dragMoved(place);
  showPins();
}

void WheelPinModel::setHoverTarget(const HuxElementGroup* group) {
  const QString id = group ? group->id() : QString();
  if (std::exchange(hoverTargetId_, id) != id)
    emit hovered(group ? group->memberIds() : ElementIds());
}

const HuxElementGroup* WheelPinModel::findMergeCandidate(QPointF place) {
  const HuxElementGroup* dragged = draggedGroup();
  if (!dragged || !dragged->onWheel()) return nullptr;
  const HuxElementGroup* nearest = nullptr;
  for (const HuxElementGroup& group : std::as_const(groups_)) {
    if (&group == dragged || !group.onWheel()) continue;
    if (mayMerge && !mayMerge(*dragged, group)) continue;
    if (overlapGuardHolds(group, place)) continue;
    const double way = distance(group.anchor(), place);
    if (way > kMergeDistance) continue;
    if (!nearest || way < distance(nearest->anchor(), place)) nearest = &group;
  }
  return nearest;
}

void WheelPinModel::armOverlapGuard(QPointF start, std::optional<QPointF> home) {
  overlapGuard_.clear();
  const auto ofDraggedLight = [this](const WheelElement& element) {
    return std::any_of(dragged_.begin(), dragged_.end(), [&](const ColorPickerElementId& id) {
      return id.deviceId == element.id.deviceId;
    });
  };
  for (const HuxElementGroup& group : std::as_const(groups_)) {
    if (group.memberIds().intersects(dragged_)) continue;
    const double way = distance(group.anchor(), start);
    if (std::min(way, home ? distance(group.anchor(), *home) : way) > kMergeDistance) continue;
    const QList<WheelElement>& members = group.members();
    const bool isStrict = home || !std::all_of(members.begin(), members.end(), ofDraggedLight);
    for (const WheelElement& member : members) {
      const double initial = distance(positionOf(member.id), start);
      overlapGuard_.insert(member.id, {initial, isStrict, initial});
    }
  }
}

bool WheelPinModel::overlapGuardHolds(const HuxElementGroup& group, QPointF place) {
  const double way = distance(group.anchor(), place);
  bool holds = false;
  for (const ColorPickerElementId& id : group.memberIds()) {
    const auto guard = overlapGuard_.find(id);
    if (guard == overlapGuard_.end() || guard->released) continue;
    guard->maxDistance = std::max(guard->maxDistance, way);
    // The person came back to it, or had left it for good.
    guard->released = (!guard->strict && way <= guard->initialDistance) ||
                      guard->maxDistance > kMergeDistance ||
                      (guard->initialDistance > 4 && way <= guard->initialDistance - 2) ||
                      (guard->maxDistance >= 14 && way <= guard->maxDistance - 6);
    holds |= !guard->released;
  }
  return holds;
}

void WheelPinModel::dropDraggedPin() {
  const HuxElementGroup* dragged = draggedGroup();
  if (!dragged) return;
  const HuxElementGroup* target = groupOf(hoverTargetId_);
  const bool merges = target && target->onWheel() && dragged->onWheel() &&
                      distance(target->anchor(), dragged->anchor()) <= kMergeDistance &&
                      (!mayMerge || mayMerge(*dragged, *target));
  const QPointF from = dragged->anchor();
  const QPointF place = merges ? target->anchor() : from;
  const ElementIds targetIds = merges ? target->memberIds() : ElementIds();
  const ElementIds merged = merges ? dragged_ + targetIds : ElementIds();
  for (const ColorPickerElementId& id : std::as_const(dragged_)) layout_.positions[id] = place;
  forgetDrag();
  if (merges) highlight(highlighted_ + merged, PinSelectionSource::Pin);
  rebuildGroups(merged);
  for (const HuxElementGroup& group : std::as_const(groups_)) {
    if (merges && group.memberIds() == merged) justMergedGroupId_ = group.id();
  }
  showPins(from);
  justMergedGroupId_.clear();
  emit dropped(place, targetIds);
}

void WheelPinModel::cancelDrag() {
  const HuxElementGroup* dragged = draggedGroup();
  const auto from = dragged ? std::optional(dragged->anchor()) : std::nullopt;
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
  setHoverTarget(nullptr);
}

// ---- How it looks

void WheelPinModel::showPins(std::optional<QPointF> origin) {
  QList<PinLook> pins;
  if (const HuxElementGroup* split = groupOf(splitGroupId_)) {
    const QList<WheelElement>& members = split->members();
    for (qsizetype i = 0; i < members.size(); ++i) {
      pins.append(splitPinOf(members[i]));
      pins.last().place = splitPlace(i, members.size());
    }
  } else {
    for (const HuxElementGroup& group : std::as_const(groups_)) pins.append(pinOf(group));
  }
  for (PinLook& pin : pins) {
    // Among equals, the lower one lies above.
    pin.z = 1e5 * pin.z + pin.place.y() + 1e-5 * pin.place.x();
  }
  setPins(pins, origin);
}

QString WheelPinModel::keyOf(const HuxElementGroup& group) const {
  // The delegate under the pointer lives on, whatever the pin leaves or meets.
  if (!dragged_.isEmpty() && group.memberIds() == dragged_) return draggedPinKey_;
  return (group.members().size() == 1 ? "elem:" : "group:") + group.id();
}

PinLook WheelPinModel::pinOf(const HuxElementGroup& group) const {
  const WheelElement& face = group.face();
  const bool isDragged = !dragged_.isEmpty() && group.memberIds() == dragged_;
  const bool isTarget = !hoverTargetId_.isEmpty() && group.id() == hoverTargetId_;
  const bool isChosen = isHighlighted(group);
  const HuePinSize size = isTarget          ? HuePinSize::ExtraLarge
                          : isDragged       ? HuePinSize::Large
                          : isChosen        ? HuePinSize::Medium
                          : group.onWheel() ? HuePinSize::Small
                                            : HuePinSize::ExtraSmall;
  const bool isMerged = group.id() == justMergedGroupId_;
  QStringList names;
  for (const WheelElement& member : group.members()) {
    if (!names.contains(nameOf(member))) names.append(nameOf(member));
  }
  return {
      .key = keyOf(group),
      .identifier = identifierOf(group),
      .name = withColor(names.join(QStringLiteral(", ")), face),
      .place = group.anchor(),
      .color = face.lit ? face.color : kUnlit,
      .diameter = diameterOf(size),
      .firstDiameter = diameterOf(isMerged ? HuePinSize::Large : size),
      .chosen = isTarget || isDragged || isChosen,
      .rim = size == HuePinSize::Small ? 2.0 : 0.0,
      .opacity = (group.onWheel() ? 1 : 0.6) * (isTarget ? 0.5 : 1),
      .z = isDragged         ? 3.0
           : isChosen        ? 2.0
           : group.onWheel() ? 1.0
                             : 0.0,
      .count = int(group.members().size()),
      .iconNumber = face.iconNumber,
  };
}

PinLook WheelPinModel::splitPinOf(const WheelElement& member) const {
  const double diameter =
      diameterOf(highlighted_.contains(member.id) ? HuePinSize::Large : HuePinSize::Medium);
  return {
      .key = "elem:" + formatWheelElementKey(member.id),
      .identifier = "color_picker.pin.split." + pickerElementKey(member.id),
      .name = withColor(nameOf(member), member),
      .color = member.lit ? member.color : kUnlit,
      .diameter = diameter,
      .firstDiameter = diameter,
      .opacity = member.onWheel ? 1 : 0.6,
      .z = 2,
      .iconNumber = member.iconNumber,
  };
}

QString WheelPinModel::identifierOf(const HuxElementGroup& group) const {
  const QList<WheelElement>& members = group.members();
  const QString suffix =
      !hoverTargetId_.isEmpty() && group.id() == hoverTargetId_ ? ".anticipating" : "";
  if (isHighlighted(group)) {
    const auto own = std::find_if(
        members.begin(), members.end(),
        [this](const WheelElement& member) { return member.id.deviceId == activeDevice_; });
    const int point = own == members.end() ? members.first().id.slot
                                           : layout_.groupKeys.value(own->id, own->id.slot);
    return "color_picker.pin.active." + QString::number(point) + suffix;
  }
  QStringList keys;
  for (const WheelElement& member : members) keys.append(pickerElementKey(member.id));
  return "color_picker.pin.other." + keys.join(u'+') + suffix;
}

// A light with several colours has a number for each.
QString WheelPinModel::nameOf(const WheelElement& element) const {
  const bool isOnly = std::none_of(
      layout_.elements.begin(), layout_.elements.end(), [&](const WheelElement& other) {
        return other.id.deviceId == element.id.deviceId && other.id != element.id;
      });
  return isOnly ? element.name : element.name + u' ' + QString::number(element.id.slot + 1);
}

// The members of an open group lie in a ring, the first above and the others clockwise.
QPointF WheelPinModel::splitPlace(qsizetype index, qsizetype count) const {
  constexpr double turn = 2 * std::numbers::pi;
  const double angle = double(index) * turn / double(std::max<qsizetype>(count, 8)) - turn / 4;
  return disc().center() + disc().width() / 4 * QPointF(std::cos(angle), std::sin(angle));
}

#include "moc_wheel_pin_model.cpp"

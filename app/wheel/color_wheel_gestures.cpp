// What a person does on the wheel, and how it reaches the lights.
#include "color_wheel_controller.h"
#include "light_on_wheel.h"
#include "log.h"

using Effect = WheelGesture::Effect;

namespace {

// While a pin is dragged its lights get no more colours than they can show.
constexpr Clock::Milliseconds kWriteInterval{48};

bool isGradientSceneActive(const BleDevice& light) {
  const auto scene = light.shownScene();
  return light.lightMode() == LightMode::PreScene && scene &&
         scene->sceneType == SceneType::Gradient;
}

// One slot leaves its pin. The others that lie in it stay together, and all else as it was.
PointMergeGrouping regrouped(const PointMergeGrouping& before, const QList<int>& shown,
                             QList<int> together, int leaving) {
  QList<int> apart = shown;
  apart.removeIf([&](int slot) { return slot == leaving || together.contains(slot); });
  together.removeOne(leaving);
  QList<PointMergeGroup> groups = before.restrictedTo(apart).groups();
  if (shown.contains(leaving)) groups.append(PointMergeGroup{leaving, {leaving}});
  if (!together.isEmpty()) groups.append(PointMergeGroup{together.first(), together});
  return PointMergeGrouping(groups);
}

}  // namespace

bool ColorWheelController::canEditActiveDevice() const {
  return services_.status.isWritable(*light());
}

DeviceList ColorWheelController::editedLights() const {
  DeviceList lights;
  for (const auto& other : coordinator_->secondaryDevices()) {
    if (services_.status.isWritable(*other)) lights.append(other);
  }
  return lights << light();
}

// ---- A pin in hand

bool ColorWheelController::beginDrag(int slot) {
  if (!isReady() || !canEditActiveDevice()) return false;
  coordinator_->storePinSelection(false);
  coordinator_->beginGesture(this);
  if (!gesture_.isOn(light())) {
    gesture_.remember(palette_, *coordinator_, editedLights());
    gesture_.begin(light());
    endShowingInColor();
    hasWritten_ = false;
  }
  ensureLightsOn();
  draggedSlot_ = heldSlot(slot);
  gesture_.fsm.onDragStart(draggedSlot_);
  return true;
}

// The pin that moves when a person takes hold of this one.
int ColorWheelController::heldSlot(int slot) const {
  return palette_.grouping().anchorOf(palette_.pin(slot) ? slot : 0);
}

void ColorWheelController::ensureLightsOn() {
  QStringList dark;
  for (const auto& light : editedLights()) {
    if (!light->power()) dark.append(light->deviceId());
  }
  // The colour itself switches them on: a light that is off gets it first.
  powerOnHold_ = coordinator_->queuePowerOn(dark);
}

void ColorWheelController::dragTo(QPointF displayPoint) {
  if (!gesture_.isOn(light())) return;
  if (!attempt([&] { palette_.movePoint(draggedSlot_, clampToUnitDisk(displayPoint)); })) return;
  gesture_.defer(Effect::WritebackDevice);  // The last colour counts, whatever comes of this one.
  const Clock::Milliseconds now = services_.lightServices.clock.elapsed();
  if (lastWrite_ && now - *lastWrite_ < kWriteInterval) return;
  lastWrite_ = now;
  commitWriteBack(false);
}

void ColorWheelController::onDragHover(const QList<ColorPickerElementId>& hovered) {
  std::optional<int> candidate;
  QStringList others;
  for (const ColorPickerElementId& point : hovered) {
    if (point.deviceId != light()->deviceId()) {
      others.append(pickerElementKey(point));
    } else if (!candidate) {
      candidate = palette_.grouping().anchorOf(point.slot);
    }
  }
  if (candidate && gesture_.isOpen()) {
    gesture_.fsm.onMergeCandidate(draggedSlot_, *candidate);
    coordinator_->clearAnticipation();
  } else {
    gesture_.fsm.clearMergeCandidate();
    coordinator_->setAnticipatedTargets(others);
  }
}

bool ColorWheelController::canMergeSlots(int dragged, int target) const {
  return palette_.slotCount() > 1 && palette_.pointMode() != PointMode::Scatter &&
         palette_.grouping().canMerge(dragged, target);
}

void ColorWheelController::finishDrag(QPointF displayPoint,
                                      const QList<ColorPickerElementId>& targets) {
  if (!gesture_.isOn(light())) return endInteraction();  // Too late for this light.
  const bool isPlaced = attempt([&] {
    mergeInto(targets);
    palette_.movePoint(draggedSlot_, clampToUnitDisk(displayPoint));
  });
  if (!isPlaced) return cancelActiveInteraction(QStringLiteral("drag_finish_error"));
  gesture_.defer(Effect::WritebackDevice);
  gesture_.fsm.onDragEnd(draggedSlot_);
  gesture_.fsm.clearMergeCandidate();
  coordinator_->clearAnticipation();
  coordinator_->storePinSelection(false);
  endInteraction();
}

void ColorWheelController::mergeInto(const QList<ColorPickerElementId>& targets) {
  DeviceList others;
  QList<ColorPickerElementId> members;
  for (const ColorPickerElementId& target : targets) {
    if (target.deviceId == light()->deviceId()) {
      mergeSlots(palette_.grouping().anchorOf(target.slot));
    } else if (const auto other = services_.devices.findById(target.deviceId)) {
      members.append(target);
      if (!others.contains(other)) others.append(other);
    }
  }
  if (members.isEmpty()) return;
  const PointMergeGroup* group = palette_.grouping().groupOf(draggedSlot_);
  coordinator_->recordMerge(draggedSlot_, others, members, group ? int(group->members.size()) : 1);
  ensureLightsOn();
}

void ColorWheelController::mergeSlots(int target) {
  if (!canMergeSlots(draggedSlot_, target)) return;
  gesture_.fsm.onMergeCommit(draggedSlot_, target);
  palette_.merge(draggedSlot_, target);
  coordinator_->setDeviceEntries(light()->deviceId(), palette_.grouping());
  coordinator_->moveGroupMembers(draggedSlot_, target);
  draggedSlot_ = target;
}

void ColorWheelController::endInteraction() {
  const bool mustReload = gesture_.take(Effect::ReloadFromDevice);
  if (gesture_.isOn(light())) {
    if (gesture_.take(Effect::WritebackDevice)) commitWriteBack(true);
    if (gesture_.take(Effect::ExitSceneToColor)) exitSceneToColor();
  }
  gesture_.close();
  endShowingInColor();
  if (std::exchange(hasWritten_, false)) gesture_.lights().keep();
  gesture_.lights().forget(gesture_.lights().ids());
  coordinator_->releaseGesture(this);
  writeBack_.whenIdle().then(this, [this, hold = powerOnHold_, mustReload] {
    coordinator_->releasePowerOn(hold);
    if (isClosed() || gesture_.isOpen()) return;
    mustReload ? hydratePalette() : followColors();
  });
}

void ColorWheelController::cancelActiveInteraction(const QString& reason) {
  const std::optional<WheelGesture::Snapshot> before = gesture_.close();
  const bool hadWritten = std::exchange(hasWritten_, false);
  endShowingInColor();
  writeBack_.reset();
  coordinator_->releaseGesture(this);
  coordinator_->releasePowerOn(powerOnHold_);
  if (before) {
    const DeviceList present = services_.devices.devices();
    takeOver([&] { coordinator_->applySelectionSnapshot(before->selection, present); });
    if (before->light == light() && before->palette.points.size() == palette_.slotCount()) {
      palette_.restore(before->palette);
    }
    if (hadWritten) putBackLights();
    gesture_.lights().forget(gesture_.lights().ids());
  }
  gesture_.fsm.cancelInteraction();
  appLog(QStringLiteral("[ColorWheel] cancelActiveInteraction reason=") + reason);
  if (before) emit interactionCancelled();
}

// Somebody may have made one of them white at the light itself. Then the page changes, and cancels
// the gesture while this does.
void ColorWheelController::endShowingInColor() {
  const auto ended = std::exchange(shownInColor_, {});
}

void ColorWheelController::putBackLights() {
  for (const QString& id : gesture_.lights().ids()) {
    const auto light = services_.devices.findById(id);
    if (light && services_.status.isWritable(*light)) continue;
    // One that was lost can't be told, and the drag was not taken back: what it shows when it is
    // there again counts as news. Until then its pins lie where they were.
    const auto colors = gesture_.lights().before(id).colors;
    gesture_.lights().forget({id});
    if (light) light->learn([&](LightLook& look) { look.colors = colors; });
  }
  gesture_.lights().giveBack(gesture_.lights().ids(), writeBack_.whenIdle());
}

// ---- Merged pins that are shown apart

void ColorWheelController::setSplitMode(std::optional<int> slot) {
  if (!slot && gesture_.fsm.isSplitting()) gesture_.fsm.onSplitExit();
  if (slot && gesture_.fsm.state().splitSlot != slot) gesture_.fsm.onSplitEnter(*slot);
}

void ColorWheelController::splitSlotOut(int slot, const std::optional<QPointF>& displayPoint) {
  if (!palette_.pin(slot)) return;
  gesture_.remember(palette_, *coordinator_, editedLights());
  const PointMergeGroup* group = palette_.grouping().groupOf(slot);
  const QList<int> together = group ? group->members : QList<int>{slot};
  const bool wasAnchor = group && group->anchor == slot;
  if (!attempt([&] { palette_.splitOut(slot, displayPoint); })) return;
  coordinator_->setDeviceEntries(light()->deviceId(), palette_.grouping());
  if (!wasAnchor || together.size() < 2) return;
  // Colours of other lights stay with those that stay.
  const int rest = together.first() == slot ? together[1] : together.first();
  coordinator_->moveGroupMembers(slot, palette_.grouping().anchorOf(rest));
}

// ---- Pins of other lights

bool ColorWheelController::canEditLightOnWheel(BleDevice& other) const {
  if (!services_.status.isWritable(other) || colorSlotClassOfDevice(other) == 0 ||
      other.lightMode() == LightMode::Temperature) {
    return false;
  }
  return colors_.kind() == WheelKind::Standard || &other == light().get() ||
         coordinator_->specialPalette() || isGradientSceneActive(other);
}

// Changes the selection in the middle of a gesture, which goes on.
void ColorWheelController::takeOver(const std::function<void()>& selection) {
  const bool keepsPalette = colors_.kind() == WheelKind::Special && coordinator_->specialPalette();
  coordinator_->runOwnedChange(this, selection, keepsPalette);
  hydratePalette();
}

std::optional<int> ColorWheelController::selectLightFromWheel(
    const std::shared_ptr<BleDevice>& other, int slot, const DeviceList& others,
    const PickerGroups& groups) {
  if (!canEditLightOnWheel(*other)) {
    if (colors_.kind() == WheelKind::Special && other != light()) {
      coordinator_->switchDevice(other, PickerSelectionMode::Pin, groups, others);
    }
    return std::nullopt;
  }
  gesture_.remember(palette_, *coordinator_, editedLights() + others + DeviceList{other});
  takeOver([&] { coordinator_->selectDeviceGroup(other, others, groups); });
  if (!isReady()) return std::nullopt;
  return heldSlot(slot);
}

std::optional<int> ColorWheelController::dropPointOnLight(
    const std::shared_ptr<BleDevice>& other, int slot, const QList<ColorPickerElementId>& together,
    std::optional<int> anchor, QPointF displayPoint) {
  if (!services_.status.isWritable(*other)) return std::nullopt;
  if (other != light() && !canEditLightOnWheel(*other)) {
    coordinator_->switchDevice(other, PickerSelectionMode::Pin);
    return std::nullopt;
  }
  gesture_.remember(palette_, *coordinator_, editedLights() + DeviceList{other});

  const QString id = other->deviceId();
  const QList<int> shown = arrangementSlotIndices(layoutModeFor(id), colorSlotCount(*other));
  const auto before = other == light() ? palette_.grouping() : coordinator_->groupingOf(id);
  QList<int> own = shown;
  own.removeIf([&](int held) { return !together.contains(ColorPickerElementId{id, held}); });
  coordinator_->setDeviceEntries(
      id, regrouped(before.value_or(PointMergeGrouping::singles(shown)), shown, own, slot));

  takeOver([&] { coordinator_->splitDeviceOut(other, slot, anchor); });
  if (!isReady()) return std::nullopt;
  const int held = shown.contains(slot) ? slot : shown.first();
  const bool isPlaced = attempt([&] { palette_.movePoint(held, clampToUnitDisk(displayPoint)); });
  return isPlaced ? std::optional(held) : std::nullopt;
}

// ---- To the lights

void ColorWheelController::commitWriteBack(bool isFinal) {
  if (!canEditActiveDevice()) return;
  const QList<PickedColor> points = palette_.wheelColorPoints();
  if (points.isEmpty()) return;
  appLog(QStringLiteral("[SMOKE_COLOR_PICKER_WRITEBACK] event=commit device_id=%1 is_on=true "
                        "cie_x=%2 cie_y=%3 group_size=%4")
             .arg(light()->deviceId())
             .arg(points.first().xy().x, 0, 'f', 4)
             .arg(points.first().xy().y, 0, 'f', 4)
             .arg(coordinator_->secondaryDevices().size() + 1));
  const bool isInGesture = gesture_.isOpen();
  ColorWriteBackCoordinator::LightColors colors;
  for (const auto& edited : editedLights()) {
    attempt([&] {
      colors.append({edited, edited == light() ? points : colorPointsForGroupLight(*edited)});
      ensureColorMode(*edited);
    });
  }
  if (isInGesture && !gesture_.isOpen()) return;  // The light's page has changed, and cancelled it.
  hasWritten_ = true;
  writeBack_.writeDevices(colors, isFinal);
}

// A light that shows something else has to leave it, the scene only when the gesture is over. On
// the scene's own wheel it goes on belonging to it.
void ColorWheelController::ensureColorMode(BleDevice& edited) {
  if (shownInColor_.contains(edited.deviceId())) return;
  if (gesture_.isOpen()) {
    // Also when it is slow to take them: the page of the wheel stays as long as the gesture.
    shownInColor_[edited.deviceId()] =
        edited.wish([](LightLook& look) { look.mode = LightMode::Color; });
  }
  if (colors_.kind() == WheelKind::Special) return;
  if (!gesture_.isOpen()) return exitSceneToColor();
  if (edited.currentScene()) gesture_.defer(Effect::ExitSceneToColor);
}

void ColorWheelController::exitSceneToColor() {
  coordinator_->runOwnedChange(this, [this] {
    for (const auto& edited : editedLights()) edited->unbindCurrentScene();
  });
}

QList<PickedColor> ColorWheelController::colorPointsForGroupLight(const BleDevice& other) const {
  QMap<int, QPointF> moved;
  const PickerGroups groups = coordinator_->groups();
  for (auto group = groups.begin(); group != groups.end(); ++group) {
    const auto pin = palette_.pin(group.key());
    if (!pin) continue;
    for (const ColorPickerElementId& member : *group) {
      if (member.deviceId == other.deviceId()) moved[member.slot] = pin->point.displayPoint;
    }
  }
  if (!moved.isEmpty()) {
    return lightColorsWithPointsAt(other, colors_, layoutModeFor(other.deviceId()), moved);
  }
  // It was chosen as a whole: it shows what the wheel shows.
  const QList<PickedColor> wheel = palette_.wheelColorPoints();
  const int count = std::max(1, colorSlotClassOfDevice(other));
  return wheel.size() >= count ? wheel.first(count) : QList<PickedColor>(count, wheel.first());
}

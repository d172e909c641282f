#include "color_wheel_pins.h"

#include <algorithm>

#include "device_capabilities.h"

namespace {

// In a fixed order, whatever order the set has.
QList<ColorPickerElementId> sorted(const PointIds& points) {
  QList<ColorPickerElementId> list = points.values();
  std::sort(list.begin(), list.end());
  return list;
}

}  // namespace

ColorWheelPins::ColorWheelPins(std::shared_ptr<ColorWheelController> wheel,
                               std::shared_ptr<ColorPickerCoordinator> picker,
                               DeviceManager& devices, DeviceStatusService& status)
    : wheel_(std::move(wheel)), picker_(std::move(picker)), devices_(devices), status_(status) {
  mayDrag = [this](const HuxElementGroup& pin) { return mayDragPin(pin); };
  mayMerge = [this](const HuxElementGroup&, const HuxElementGroup& target) {
    return mayMergeWith(target);
  };
  connect(this, &WheelPinModel::pinsSelected, this, &ColorWheelPins::onPinsSelected);
  connect(this, &WheelPinModel::dragStarted, this, &ColorWheelPins::onDragStarted);
  connect(this, &WheelPinModel::dragMoved, this, [this](QPointF place) {
    if (heldSlot_) wheel_->dragTo(toWheel(place));
  });
  connect(this, &WheelPinModel::hovered, this,
          [this](const PointIds& target) { wheel_->onDragHover(sorted(target)); });
  connect(this, &WheelPinModel::dropped, this, &ColorWheelPins::onDropped);
  connect(this, &WheelPinModel::dragCancelled, this, &ColorWheelPins::onDragCancelled);
  connect(this, &WheelPinModel::splitPinChanged, this, [this](const QString& pinId) {
    std::optional<int> open;
    for (const HuxElementGroup& pin : groups()) {
      if (pin.id() == pinId) open = shown_.groupKeys.value(pin.members().first().id);
    }
    wheel_->setSplitMode(open);
  });
  connect(wheel_.get(), &ColorWheelController::interactionCancelled, this, [this] {
    heldSlot_.reset();
    cancel();
    closeSplit();
  });

  connect(this, &PinBoard::discChanged, this, [this] {
    wheel_->palette()->setCanvas(
        {.size = disc().width(), .left = disc().left(), .top = disc().top()});
    layOut();
  });

  const auto refresh = [this] { refresh_.request(); };
  connect(wheel_->palette(), &WheelPalette::changed, this, refresh);
  connect(wheel_.get(), &ColorWheelController::statusChanged, this, refresh);
  connect(picker_.get(), &ColorPickerCoordinator::selectionRevisionChanged, this, refresh);
  connect(picker_.get(), &ColorPickerCoordinator::activeDeviceChanged, this, refresh);
  connect(picker_.get(), &ColorPickerCoordinator::groupsChanged, this, refresh);
  connect(picker_.get(), &ColorPickerCoordinator::poweringOnChanged, this, refresh);
  connect(&devices_, &DeviceManager::devicesChanged, this, &ColorWheelPins::followLights);
  followLights();
}

// ---- What is on the wheel

void ColorWheelPins::followLights() {
  watch_.follow(devices_.devices());
  layOut();
}

void ColorWheelPins::layOut() {
  refresh_.cancel();
  const bool isShown = wheel_->isReady() && picker_->selectionReady();
  shown_ =
      isShown ? buildWheelLayout(devices_.devices(), *wheel_, *picker_, status_) : WheelLayout();
  setLayout(shown_, picker_->activeDevice()->deviceId());
  setInteractive(isShown && wheel_->canEditActiveDevice());
  QPolygonF line;
  for (const QPointF& place : wheel_->palette()->path()) {
    line.append(wheel_->palette()->canvas().displayPointToCanvasOffset(place));
  }
  storePath(isShown ? QList<QPolygonF>{line} : QList<QPolygonF>());
}

std::shared_ptr<BleDevice> ColorWheelPins::lightOf(const ColorPickerElementId& point) const {
  return devices_.findById(point.deviceId);
}

QPointF ColorWheelPins::toWheel(QPointF place) const {
  return clampToUnitDisk(wheel_->palette()->canvas().toWheelUnit(place));
}

// ---- What is allowed

bool ColorWheelPins::mayDragPin(const HuxElementGroup& pin) const {
  if (!wheel_->canEditActiveDevice() || !pin.onWheel()) return false;
  const auto light = lightOf(pin.face().id);
  return light && (light == picker_->activeDevice() || wheel_->canEditLightOnWheel(*light));
}

bool ColorWheelPins::mayMergeWith(const HuxElementGroup& target) const {
  for (const WheelElement& member : target.members()) {
    if (member.id.deviceId != picker_->activeDevice()->deviceId()) continue;
    const int slot = shown_.groupKeys.value(member.id, member.id.slot);
    return wheel_->canMergeSlots(heldSlot_.value_or(0), slot);
  }
  return true;  // Other lights join freely.
}

// ---- Choosing

void ColorWheelPins::onPinsSelected(const PointIds& points, PinSelectionSource source) {
  if (points.isEmpty() || heldSlot_) return;
  if (source == PinSelectionSource::SplitDrag) {
    takeOut(*points.begin());
  } else {
    chooseLights(points);
  }
}

// One point leaves its merged pin.
void ColorWheelPins::takeOut(const ColorPickerElementId& point) {
  const auto light = lightOf(point);
  if (!light) return cancel();
  const std::optional<int> key = shown_.groupKeys.contains(point)
                                     ? std::optional(shown_.groupKeys.value(point))
                                     : std::nullopt;
  const QList<ColorPickerElementId> together =
      key ? shown_.groupKeys.keys(*key) : QList<ColorPickerElementId>{point};
  const bool isOfOneLight = std::all_of(together.begin(), together.end(), [&](const auto& other) {
    return other.deviceId == picker_->activeDevice()->deviceId();
  });
  const QPointF place = toWheel(positionOf(point));
  if (!isOfOneLight) {
    return goOnWith(wheel_->dropPointOnLight(light, point.slot, together, key, place));
  }
  wheel_->splitSlotOut(point.slot, place);
  goOnWith(point.slot);
}

// The light that is on comes first. Those of the others follow the point that was touched.
void ColorWheelPins::chooseLights(const PointIds& points) {
  DeviceList lights;
  std::shared_ptr<BleDevice> chosen;
  for (const ColorPickerElementId& point : sorted(points)) {
    const auto light = lightOf(point);
    if (!light || lights.contains(light)) continue;
    lights.append(light);
    if (!chosen || (!chosen->power() && light->power())) chosen = light;
  }
  if (!chosen) return cancel();
  int slot = kLightColors - 1;  // The first of its points that was touched.
  QList<ColorPickerElementId> others;
  for (const ColorPickerElementId& point : sorted(points)) {
    if (point.deviceId != chosen->deviceId()) {
      others.append(point);
    } else {
      slot = std::min(slot, point.slot);
    }
  }
  if (const auto grouping = picker_->groupingOf(chosen->deviceId()))
    slot = grouping->anchorOf(slot);
  const PickerGroups groups = others.isEmpty() ? PickerGroups() : PickerGroups{{slot, others}};
  if (!draggedElements().isEmpty()) {
    goOnWith(wheel_->selectLightFromWheel(chosen, slot, lights, groups));
  } else if (lights.size() > 1) {
    picker_->selectDevices(lights, chosen, groups);
  } else {
    picker_->switchDevice(chosen, PickerSelectionMode::Pin);
  }
}

// The pin in hand now stands for this point of the active light.
void ColorWheelPins::goOnWith(std::optional<int> slot) {
  if (!slot) return cancel();
  layOut();
  const QList<ColorPickerElementId> held = shown_.groupKeys.keys(*slot);
  startGroupDrag(PointIds(held.begin(), held.end()));
}

// ---- A pin in hand

void ColorWheelPins::onDragStarted(const PointIds& points) {
  int slot = 0;
  for (const ColorPickerElementId& point : sorted(points)) {
    if (!shown_.groupKeys.contains(point)) continue;
    slot = shown_.groupKeys.value(point);
    break;
  }
  if (!wheel_->beginDrag(slot)) return cancel();
  heldSlot_ = slot;
}

void ColorWheelPins::onDropped(QPointF place, const PointIds& target) {
  if (!heldSlot_) return;
  wheel_->finishDrag(toWheel(place), sorted(target));
  heldSlot_.reset();
  layOut();
}

void ColorWheelPins::onDragCancelled() {
  heldSlot_.reset();
  wheel_->cancelActiveInteraction(QStringLiteral("drag_cancelled"));
  refresh_.request();
}

#include "moc_color_wheel_pins.cpp"

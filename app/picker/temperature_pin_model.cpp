#include "temperature_pin_model.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "light_on_wheel.h"

namespace {

// In pixels: a pin that began beside another is brought upon it. The gap is a step of an arrow key,
// which alone must not do that.
constexpr double kBeside = 12, kUpon = 8;

double distance(QPointF a, QPointF b) { return std::hypot(a.x() - b.x(), a.y() - b.y()); }

QString namesOf(const DeviceList& lights) {
  QStringList names;
  for (const auto& light : lights) names.append(light->name());
  return names.join(QStringLiteral(", "));
}

// What a screen reader says: who they are, and their white.
QString withWhite(const DeviceList& lights) {
  const auto kelvin = lights.isEmpty() ? std::nullopt : lights.first()->colorTemperature();
  return namesOf(lights) + (kelvin ? QStringLiteral(", %1 K").arg(*kelvin) : QString());
}

bool anyOn(const DeviceList& lights) {
  return std::any_of(lights.begin(), lights.end(),
                     [](const auto& light) { return light->power(); });
}

}  // namespace

QString TemperaturePinModel::OtherPin::key() const { return idsOf(lights).join(u'+'); }

QPointF TemperaturePinModel::OtherPin::place() const {
  return std::accumulate(places.begin(), places.end(), QPointF()) / double(places.size());
}

std::shared_ptr<BleDevice> TemperaturePinModel::OtherPin::face() const {
  const auto lit =
      std::find_if(lights.begin(), lights.end(), [](const auto& light) { return light->power(); });
  return lit == lights.end() ? lights.first() : *lit;
}

TemperaturePinModel::TemperaturePinModel(std::shared_ptr<TemperaturePickerController> controller,
                                         DeviceManager& devices, DeviceStatusService& status,
                                         ColorBridge& colors)
    : controller_(std::move(controller)),
      picker_(controller_->picker()),
      devices_(devices),
      status_(status),
      colors_(colors) {
  const auto refresh = [this] { refresh_.request(); };
  connect(controller_.get(), &TemperaturePickerController::positionChanged, this, refresh);
  // Others ended the drag, and with it what it had changed counts.
  const auto giveUp = [this] {
    before_.reset();
    cancel();
  };
  connect(controller_.get(), &TemperaturePickerController::interactionCancelled, this, giveUp);
  connect(&picker_, &ColorPickerCoordinator::selectedDevicesChanged, this, refresh);
  connect(&picker_, &ColorPickerCoordinator::anticipatedTargetsChanged, this, refresh);
  connect(&picker_, &ColorPickerCoordinator::activeDeviceChanged, this, [this, giveUp] {
    if (picker_.isOwnedChange() && carrying()) return;
    giveUp();
    followSelection();
  });
  connect(this, &PinBoard::discChanged, this, refresh);
  watch_.followAll(devices_);
  followSelection();
}

void TemperaturePinModel::followSelection() {
  const auto light = picker_.activeDevice();
  activeKey_ = light ? light->deviceId() : QString();
  openSplit({});
}

// ---- What there is

QList<TemperaturePinModel::OtherPin> TemperaturePinModel::otherPins(bool onlyTargets) const {
  QList<OtherPin> pins;
  for (const auto& light : devices_.devices()) {
    if (light == picker_.activeDevice() || picker_.isSelectedSecondary(light->deviceId())) continue;
    if (!light->colorTemperature() || !status_.isWritable(*light)) continue;
    const bool showsTemperature = showsColorTemperature(*light);
    const int kelvin = *light->colorTemperature();
    // Nobody wakes a light by letting go of a pin near its own, or takes a white from it that this
    // one can't show: such a pin lies at the edge.
    const bool isTarget = showsTemperature && light->power() && controller_->isInRange(kelvin);
    if (onlyTargets && !isTarget) continue;
    const double height = controller_->positionOfKelvin(kelvin);
    const QPointF place(disc().center().x(), disc().top() + disc().height() * height);
    // Who moves what several share must not wake one that is off.
    const auto near = std::find_if(pins.begin(), pins.end(), [&](const OtherPin& other) {
      return showsTemperature && other.showsTemperature && light->power() && anyOn(other.lights) &&
             distance(other.places.first(), place) <= kSharingDistance;
    });
    OtherPin& pin = near == pins.end() ? pins.emplaceBack() : *near;
    pin.lights.append(light);
    pin.places.append(place);
    pin.showsTemperature = showsTemperature;
  }
  return pins;
}

std::optional<TemperaturePinModel::OtherPin> TemperaturePinModel::otherPinWithKey(
    const QString& key) const {
  for (const OtherPin& pin : otherPins(false)) {
    if (pin.key() == key) return pin;
  }
  return std::nullopt;
}

// Most lights of a home share a white. One that is made a little warmer must not join the others: a
// pin merges with those beside which it began once it has left them, or comes to lie upon them.
std::optional<TemperaturePinModel::OtherPin> TemperaturePinModel::findMergeTarget(QPointF place) {
  std::optional<OtherPin> nearest;
  for (const OtherPin& pin : otherPins(true)) {
    const double way = distance(pin.place(), place);
    if (way > kMergeDistance || (way < kUpon && beside_.value(pin.key()) > kBeside)) {
      beside_.remove(pin.key());
    }
    if (way > kMergeDistance || (isByPointer() && beside_.contains(pin.key()))) continue;
    if (!nearest || way < distance(nearest->place(), place)) nearest = pin;
  }
  return mayJoin(nearest ? namesOf(nearest->lights) : QString()) ? nearest : std::nullopt;
}

// ---- What people do

void TemperaturePinModel::tapPin(const QString& key) {
  if (opened()) return openSplit({});
  if (key == activeKey_) {
    if (picker_.selectedDevices().size() > 1) openSplit(picker_.selectedDevices());
    return;
  }
  const std::optional<OtherPin> pin = otherPinWithKey(key);
  if (!pin) return;
  if (pin->lights.size() == 1) {
    picker_.switchDevice(pin->lights.first(), PickerSelectionMode::Pin);
  } else {
    picker_.selectDevices(pin->lights, pin->face());
  }
}

void TemperaturePinModel::openSplit(const DeviceList& lights) {
  split_ = lights;
  storeOpened(!lights.isEmpty());
  showPins(lights.isEmpty() ? std::nullopt : std::optional(activePin().place));
}

void TemperaturePinModel::changeSelection(const std::function<void()>& change) {
  picker_.runOwnedChange(controller_.get(), change);
}

bool TemperaturePinModel::canDrag(const QString& key) const {
  if (opened() || key == activeKey_) return controller_->isActiveDeviceControllable();
  const std::optional<OtherPin> pin = otherPinWithKey(key);
  return pin && pin->showsTemperature;
}

bool TemperaturePinModel::beginDrag(const QString& key) {
  before_.reset();
  shift_ = {};
  if (opened()) {
    const auto light = std::find_if(split_.begin(), split_.end(),
                                    [&](const auto& member) { return member->deviceId() == key; });
    if (light == split_.end()) return false;
    const std::shared_ptr<BleDevice> single = *light;
    before_ = picker_.selection();
    changeSelection([&] { picker_.splitOut(single); });
    openSplit({});
  } else if (key != activeKey_) {
    const std::optional<OtherPin> pin = otherPinWithKey(key);
    if (!pin) return false;
    before_ = picker_.selection();
    changeSelection([&] { picker_.selectDeviceGroup(pin->face(), pin->lights); });
    // It may have another scale, on which its white lies elsewhere. The keys go on from there.
    if (!isByPointer()) shift_ = {0, placeOnDisc().y() - carriedTo().y()};
  }
  picker_.storePinSelection(false);
  activeKey_ = key;
  beside_.clear();
  for (const OtherPin& pin : otherPins(true)) {
    beside_.insert(pin.key(), distance(pin.place(), carriedTo() + shift_));
  }
  return controller_->beginDrag();
}

void TemperaturePinModel::moveDraggedPin(QPointF carried) {
  const QPointF place = carried + shift_;
  const QPointF way = place - disc().topLeft();
  controller_->drag({way.x() / disc().width(), way.y() / disc().height()});
  const std::optional<OtherPin> target = findMergeTarget(place);
  picker_.setAnticipatedTargets(target ? idsOf(target->lights) : QStringList());
  showPins();
}

void TemperaturePinModel::dropDraggedPin() {
  const QPointF from = carriedTo() + shift_;
  if (const auto target = findMergeTarget(from)) {
    picker_.mergeIntoGroup(target->lights);
    controller_->drag({0.5, (target->place().y() - disc().top()) / disc().height()});
  }
  picker_.clearAnticipation();
  picker_.storePinSelection(false);
  before_.reset();
  controller_->endDrag();
  showPins(from);
}

void TemperaturePinModel::cancelDrag() {
  const std::optional<QPointF> from =
      picker_.activeDevice() ? std::optional(activePin().place) : std::nullopt;
  const auto before = std::exchange(before_, std::nullopt);
  picker_.clearAnticipation();
  picker_.storePinSelection(false);
  if (controller_->isDragging()) controller_->cancelPickerInteraction();
  if (before) {
    changeSelection([&] { picker_.applySelectionSnapshot(*before, devices_.devices()); });
    followSelection();
  }
  showPins(from);
}

// ---- How it looks

void TemperaturePinModel::showPins(std::optional<QPointF> origin) {
  refresh_.cancel();
  if (disc().isEmpty() || !picker_.activeDevice()) return setPins({});
  QList<PinLook> looks;
  for (const OtherPin& pin : otherPins(false)) looks.append(lookOf(pin));
  if (opened()) {
    for (const auto& light : std::as_const(split_)) looks.append(splitPin(light));
  } else {
    looks.append(activePin());
  }
  setPins(looks, origin);
}

QColor TemperaturePinModel::colorAt(QPointF place) const {
  return colors_.temperatures.displayColorOrFallback(2 * place - QPointF(1, 1));
}

// Of the selected lights.
QPointF TemperaturePinModel::placeOnDisc() const {
  const QPointF position = controller_->position();
  return disc().topLeft() + QPointF(position.x() * disc().width(), position.y() * disc().height());
}

PinLook TemperaturePinModel::activePin() const {
  const DeviceList lights = picker_.selectedDevices();
  const auto& light = picker_.activeDevice();
  const double diameter = double(carrying() ? HuePinSize::Large : HuePinSize::Medium);
  return {
      .key = activeKey_,
      .identifier = QStringLiteral("color_picker.pin.active"),
      .name = withWhite(lights),
      .lights = namesOf(lights),
      .place = placeOnDisc(),
      .color = anyOn(lights) ? colorAt(controller_->position()) : kUnlitPin,
      .diameter = diameter,
      .firstDiameter = picker_.pinSelection() ? double(HuePinSize::Small) : 0.55 * diameter,
      .chosen = true,
      .z = 1e6,
      .count = int(lights.size()),
      .iconNumber = light->iconCode(),
  };
}

PinLook TemperaturePinModel::splitPin(const std::shared_ptr<BleDevice>& light) const {
  return {
      .key = light->deviceId(),
      .identifier = "color_picker.pin.split." + light->deviceId(),
      .name = withWhite({light}),
      .lights = namesOf({light}),
      .place = splitPlace(light),
      .color = light->power() ? colorAt({0.5, controller_->position().y()}) : kUnlitPin,
      .diameter = double(HuePinSize::Medium),
      .firstDiameter = double(HuePinSize::Medium),
      .z = 1e6,
      .iconNumber = light->iconCode(),
      .home = placeOnDisc(),
  };
}

PinLook TemperaturePinModel::lookOf(const OtherPin& pin) const {
  const auto& face = pin.face();
  const QStringList ids = idsOf(pin.lights);
  const bool isTarget =
      pin.showsTemperature && std::any_of(ids.begin(), ids.end(), [this](const QString& id) {
        return picker_.anticipatedTargets().contains(id);
      });
  const double diameter = double(isTarget               ? HuePinSize::ExtraLarge
                                 : pin.showsTemperature ? HuePinSize::Small
                                                        : HuePinSize::ExtraSmall);
  const QPointF place = pin.place();
  return {
      .key = pin.key(),
      .identifier = "color_picker.pin.other." + pin.key(),
      .name = pin.showsTemperature ? withWhite(pin.lights) : namesOf(pin.lights),
      .lights = namesOf(pin.lights),
      .place = place,
      .color = anyOn(pin.lights) ? colorAt({0.5, (place.y() - disc().top()) / disc().height()})
                                 : kUnlitPin,
      .diameter = diameter,
      .firstDiameter = diameter,
      .chosen = isTarget,
      .rim = pin.showsTemperature && !isTarget ? 2.0 : 0.0,
      .opacity = (pin.showsTemperature ? 1 : 0.6) * (isTarget ? 0.5 : 1),
      .z = place.y() - (anyOn(pin.lights) ? 0 : 1e4),  // Below one that shines.
      .count = int(pin.lights.size()),
      .iconNumber = face->iconCode(),
  };
}

// The lights of an open pin lie in a ring, the first above and the others clockwise.
QPointF TemperaturePinModel::splitPlace(const std::shared_ptr<BleDevice>& light) const {
  constexpr double turn = 2 * std::numbers::pi;
  const auto count = split_.size();
  const double step = count >= 4 ? turn / double(count) : turn / 8;
  const double angle = double(split_.indexOf(light)) * step - turn / 4;
  return disc().center() + disc().width() / 4 * QPointF(std::cos(angle), std::sin(angle));
}

#include "moc_temperature_pin_model.cpp"

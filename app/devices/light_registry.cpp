#include "light_registry.h"

#include "lights_watch.h"

// Follows one light through one of its lives.
class LightRegistry::LightTracker {
 public:
  LightTracker(std::shared_ptr<BleDevice> device, DeviceStatusService& status, qint64 generation,
               std::function<void()> onChanged)
      : device_(std::move(device)),
        status_(status),
        identity_(LightIdentity::forDevice(device_->deviceId()), generation),
        watch_({.look = {&BleDevice::deviceInfoChanged, &BleDevice::powerChanged,
                         &BleDevice::brightnessChanged, &BleDevice::lightModeChanged,
                         &BleDevice::pickedColorsChanged, &BleDevice::colorTemperatureChanged,
                         &BleDevice::currentEffectChanged, &BleDevice::temperatureMinimumChanged,
                         &BleDevice::temperatureMaximumChanged,
                         &BleDevice::activeFirmwareUpdateChanged},
                .abilities = {&DeviceCapabilities::brightnessEncodingChanged,
                              &DeviceCapabilities::temperatureRangeSupportChanged,
                              &DeviceCapabilities::deviceTypeChanged},
                .links = &status_},
               [this, onChanged = std::move(onChanged)] {
                 isDirty_ = true;
                 onChanged();
               }) {
    watch_.follow({device_});
  }

  const std::shared_ptr<BleDevice>& device() const { return device_; }
  const VersionedLightIdentity& identity() const { return identity_; }
  // None while the light is a socket or a switch.
  const std::optional<LightEntry>& entry() const { return entry_; }

  bool isDirty() const { return isDirty_; }
  void refresh();

 private:
  LightCapabilities nextCapabilities() const;
  LightState nextState() const;

  std::shared_ptr<BleDevice> device_;
  DeviceStatusService& status_;
  VersionedLightIdentity identity_;
  // Both outlast a time as something else, so that their revisions go on from there.
  std::optional<LightCapabilities> lastCapabilities_;
  std::optional<LightState> lastState_;
  std::optional<LightEntry> entry_;
  bool isDirty_ = true;
  LightsWatch watch_;
};

void LightRegistry::LightTracker::refresh() {
  isDirty_ = false;
  entry_.reset();
  if (!isLight(*device_)) return;
  lastCapabilities_ = nextCapabilities();
  lastState_ = nextState();
  entry_.emplace(
      *lastState_, *lastCapabilities_,
      LightAvailability{.controllable = status_.isDeviceReady(*device_),
                        .firmwareUpdating = device_->activeFirmwareUpdate().has_value()});
}

LightCapabilities LightRegistry::LightTracker::nextCapabilities() const {
  const qint64 revision = lastCapabilities_ ? lastCapabilities_->revision : 0;
  LightCapabilities next = deriveCapabilities(*device_, identity_.light(), revision);
  if (lastCapabilities_ && next != *lastCapabilities_) ++next.revision;
  return next;
}

LightState LightRegistry::LightTracker::nextState() const {
  const ColorTarget primary = primaryColorTarget(*device_);
  const bool showsColor = !std::holds_alternative<NoColorTarget>(primary);
  LightState next{
      .identity = identity_,
      .revision = lastState_ ? lastState_->revision : 0,
      .colorRevision = lastState_ ? lastState_->colorRevision : 0,
      .colorTarget = primary,
      .power = device_->power(),
      .brightness = deviceBrightnessOrNull(*device_),
      .fallbackTarget = showsColor ? std::optional(primary) : fallbackColorTarget(*device_)};
  if (!lastState_) return next;
  if (next.colorTarget != lastState_->colorTarget ||
      next.fallbackTarget != lastState_->fallbackTarget) {
    ++next.colorRevision;
  }
  if (next != *lastState_) ++next.revision;
  return next;
}

LightRegistry::LightRegistry(DeviceManager& devices, DeviceStatusService& status)
    : devices_(devices), status_(status) {
  rebuildSnapshot();
  snapshot_.revision = 0;
  connect(&devices, &DeviceManager::devicesChanged, this, [this] {
    sync();
    rebuild_.request();
  });
}

LightRegistry::~LightRegistry() = default;

// A replaced object is another light, even with the same id.
void LightRegistry::sync() {
  const DeviceList devices = devices_.devices();
  if (followed_ == devices) return;
  followed_ = devices;
  std::erase_if(trackers_,
                [&](const auto& tracker) { return !devices.contains(tracker->device()); });
  for (const std::shared_ptr<BleDevice>& device : devices) {
    const bool isTracked =
        std::any_of(trackers_.begin(), trackers_.end(),
                    [&](const auto& tracker) { return tracker->device() == device; });
    if (isTracked) continue;
    trackers_.push_back(std::make_unique<LightTracker>(device, status_, devices_.takeGeneration(),
                                                       [this] { rebuild_.request(); }));
  }
}

void LightRegistry::rebuildSnapshot() {
  sync();
  QList<LightEntry> entries;
  for (const auto& tracker : trackers_) {
    if (tracker->isDirty()) tracker->refresh();
    if (tracker->entry()) entries.append(*tracker->entry());
  }
  LightSnapshot next{snapshot_.revision, indexLightsByIdentity(entries)};
  if (next == snapshot_) return;
  ++next.revision;
  snapshot_ = next;
  emit changed(next);
}

const LightSnapshot& LightRegistry::snapshot() {
  rebuildSnapshot();
  return snapshot_;
}

std::optional<LightRegistry::TrackedLight> LightRegistry::lookup(
    const VersionedLightIdentity& identity) {
  sync();
  for (const auto& tracker : trackers_) {
    if (tracker->identity() != identity) continue;
    tracker->refresh();
    rebuild_.request();  // The snapshot catches up.
    if (!tracker->entry()) return std::nullopt;
    return TrackedLight{tracker->device(), *tracker->entry()};
  }
  return std::nullopt;
}

std::optional<LightEntry> LightRegistry::resolveLight(const VersionedLightIdentity& identity) {
  auto light = lookup(identity);
  if (!light) return std::nullopt;
  light->entry.availability.controllable &= light->device->isAuthorized();
  return light->entry;
}

bool LightRegistry::isSlotWritable(const VersionedColorSlot& slot) {
  const auto light = resolveLight({slot.slot().light(), slot.generation()});
  if (!light) return false;
  const auto& editable = light->capabilities.editableColorSlots;
  if (!editable || !editable->contains(slot.slot().slot())) return false;
  // A white light shows one colour, however many it could.
  return slot.slot().slot() == 0 ||
         !std::holds_alternative<TemperatureColorTarget>(light->state.colorTarget);
}

#include "moc_light_registry.cpp"

// How the wheel follows its light. What a person does with it is in color_wheel_gestures.cpp.
#include "color_wheel_controller.h"

#include <cmath>

#include "log.h"
#include "preferences.h"

namespace {

QString pointModeKey(const QString& deviceId) {
  return QStringLiteral("device_point_mode_") + deviceId;
}

}  // namespace

ColorWheelController::ColorWheelController(WheelKind kind,
                                           std::shared_ptr<ColorPickerCoordinator> coordinator,
                                           std::shared_ptr<ColorWriteSession> session,
                                           const PickerServices& services)
    : coordinator_(std::move(coordinator)),
      services_(services),
      colors_(services.colors, kind),
      gesture_(services.loans),
      writeBack_(std::move(session), services.lights, services.status, services.lightServices) {}

void ColorWheelController::onInit() {
  cancels_ =
      coordinator_->onCancel([this](const QString& reason) { cancelActiveInteraction(reason); });
  connect(coordinator_.get(), &ColorPickerCoordinator::activeDeviceChanged, this,
          &ColorWheelController::onSelectedLightChanged);
  connect(coordinator_.get(), &ColorPickerCoordinator::specialPaletteChanged, this, [this] {
    // Only the special wheel draws on this palette. If the change is its own, it must not load in
    // the middle of it.
    if (colors_.kind() == WheelKind::Special && coordinator_->changeOwner() != this) {
      onLightDataChanged();
    }
  });
  // The signal tells only of later changes, so the first light is watched and loaded here.
  watchActiveDevice();
  reload();
}

void ColorWheelController::onClose() {
  cancels_.end();
  cancelActiveInteraction(QStringLiteral("controller_closed"));
  coordinator_->disconnect(this);
  lightWatch_.reset();
  storeStatus(PaletteStatus::Closed);
}

// Turns an exception into a log line and false, so that callers can stop before they write
// anything to the light.
bool ColorWheelController::attempt(const std::function<void()>& change) {
  try {
    change();
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[ColorWheel] ") + QString::fromUtf8(error.what()));
    return false;
  }
}

// True while another wheel or panel has the gesture, or while a change runs that this wheel didn't
// start. Loading then would show a state halfway through.
bool ColorWheelController::isHeldByAnother() const {
  const QObject* hand = coordinator_->gestureOwner();
  return (hand && hand != this) ||
         (coordinator_->isOwnedChange() && coordinator_->changeOwner() != this);
}

void ColorWheelController::onSelectedLightChanged() {
  // Comes before the early returns: even if loading has to wait, the signals must already be those
  // of the new light.
  watchActiveDevice();
  if (coordinator_->changeOwner() == this) return;  // It loads when all has changed.
  if (coordinator_->isOwnedChange()) {
    isStale_ = true;
    return;
  }
  cancelActiveInteraction(QStringLiteral("device_switched"));
  reload();
}

void ColorWheelController::watchActiveDevice() {
  // The object is the context of all connections below, so replacing it cuts those to the previous
  // light in one go.
  lightWatch_ = std::make_unique<QObject>();
  const auto light = this->light();
  connect(light.get(), &BleDevice::deviceInfoChanged, lightWatch_.get(),
          [this] { onLightDataChanged(); });
  connect(light.get(), &BleDevice::currentSceneChanged, lightWatch_.get(), [this] {
    if (coordinator_->changeOwner() == this) return;  // It has left its scene for our colours.
    // Merged points belong to the old scene's colours. They are forgotten before the load, which
    // would otherwise apply them to the new ones.
    if (!isHeldByAnother()) coordinator_->removeDeviceEntries(this->light()->deviceId());
    onLightDataChanged();
  });
  connect(light.get(), &BleDevice::pickedColorsChanged, lightWatch_.get(),
          [this] { followColors(); });
  connect(light.get(), &BleDevice::lightModeChanged, lightWatch_.get(), [this] {
    // It tells no colour then.
    if (isFade(this->light()->lightMode())) followColors();
  });
  connect(&services_.status.watchPresence(*light), &DeviceStatus::linkStateChanged,
          lightWatch_.get(), [this] {
            // A lost link matters only in the middle of a gesture or a split. At rest the wheel
            // goes on showing its colours.
            if (canEditActiveDevice() || !(gesture_.isOpen() || gesture_.fsm.isSplitting())) return;
            cancelActiveInteraction(QStringLiteral("device_capability_changed"));
          });
}

void ColorWheelController::onLightDataChanged() {
  if (isHeldByAnother()) {
    isStale_ = true;
    return;
  }
  // Loading now would pull the points from under the hand, so it waits for the gesture to end.
  // That works only while the slots match: if the wheel has 3 and the light now has 5, the gesture
  // is cancelled and the palette loaded at once.
  const bool fits = palette_.slotCount() == colorSlotCount(*light());
  if (gesture_.isOpen() && fits && canEditActiveDevice()) {
    return gesture_.defer(WheelGesture::Effect::ReloadFromDevice);
  }
  if (gesture_.isOpen()) cancelActiveInteraction(QStringLiteral("device_capability_changed"));
  hydratePalette();
}

// Somebody else has coloured the light, or it did not take what was picked: the light has the last
// word.
void ColorWheelController::followColors() {
  if (isHeldByAnother()) {
    isStale_ = true;
    return;
  }
  // While a write is still under way the light may report colours from before it, and following
  // them would make the points jump back.
  if (gesture_.isOpen() || !writeBack_.isIdle() || !isReady()) return;
  const QList<PaletteColorPoint> shown = palette_.state().points;
  const QList<PaletteColorPoint> colors = paletteSource(*light());
  for (int slot = 0; slot < palette_.slotCount(); ++slot) {
    // One slot that differs is enough, since the palette is loaded as a whole.
    if (isSameColor(shown[slot].xy, colors[slot].xy)) continue;
    coordinator_->removeDeviceEntries(light()->deviceId());  // They may have parted merged points.
    return hydratePalette();
  }
}

void ColorWheelController::reload() {
  isStale_ = false;
  hydratePalette();
}

// A running gesture or split keeps its points. The colours are loaded again even if nothing was
// marked stale; `reload` also clears that mark.
void ColorWheelController::refreshOnPageEntry() {
  if (gesture_.isOpen() || gesture_.fsm.isSplitting()) return;
  isStale_ ? reload() : hydratePalette();
}

void ColorWheelController::hydratePalette() {
  const auto light = this->light();
  // Dropped first, so that a load that fails or ends as Idle leaves no context of earlier colours
  // behind.
  context_.reset();
  lightPoints_.clear();
  try {
    if (!colors_.setPalette(coordinator_->specialPalette())) {
      palette_.clear();
      return storeStatus(PaletteStatus::Idle);
    }
    palette_.load(paletteSource(*light).first(colorSlotCount(*light)),
                  layoutModeFor(light->deviceId()), coordinator_->groupingOf(light->deviceId()));
    // Counted before the context is built, which uses the number as its revision. Two loads of
    // equal colours thus still have different revisions.
    ++loads_;
    context_ = buildPaletteContext();
    storeStatus(PaletteStatus::Ready);
  } catch (const std::exception& error) {
    palette_.clear();
    storeStatus(PaletteStatus::Failed);
    appLog(QStringLiteral("[ColorWheel] initialization failed for %1: %2")
               .arg(light->name(), QString::fromUtf8(error.what())));
  }
}

PaletteSnapshot ColorWheelController::buildPaletteContext() const {
  const bool isSpecial = colors_.kind() == WheelKind::Special;
  const QString id = light()->deviceId();
  const LightIdentity light =
      LightIdentity::forDevice(id.trimmed().isEmpty() ? QStringLiteral("default_device") : id);
  // The radius in whole hundredths, so that tiny differences make no new layout: 120.504 gives
  // 12050. The upper bound is reached at a radius of 10000.
  const qint64 layout = std::llround(std::clamp(palette_.wheelRadius() * 100, 0.0, 1e6));
  PaletteSnapshot snapshot{.identity = PaletteIdentity::create(
                               {.paletteKey = isSpecial ? colors_.mappingKey()
                                                        : QStringLiteral("standard_standard_") +
                                                              enumName(palette_.pointMode()),
                                .kind = isSpecial ? PaletteKind::Special : PaletteKind::Standard,
                                .contentRevision = loads_,
                                .algorithmVersion = QStringLiteral("hue_v1"),
                                .layoutRevision = layout}),
                           .colors = {},
                           .lights = {{light, LightPaletteState::Cold}}};
  for (int slot = 0; slot < palette_.slotCount(); ++slot) {
    const PaletteColorPoint& color = palette_.state().points[slot];
    // A colour without a place on the wheel counts as lying in the centre.
    const auto point = PaletteContextPoint::create(
        snapshot.identity, clampToUnitDisk(color.displayPoint.value_or(QPointF())));
    snapshot.colors.insert(VersionedColorSlot(LightColorSlot(light, slot), loads_),
                           {point, RgbColor::of(color.color.value_or(QColor()))});
  }
  return snapshot;
}

// ---- How the colours are spread

PointMode ColorWheelController::layoutModeFor(const QString& deviceId) const {
  // Bracket applies when nothing is stored for the light or the stored name fits no mode.
  return enumFromName<PointMode>(services_.preferences.text(pointModeKey(deviceId)))
      .value_or(PointMode::Bracket);
}

void ColorWheelController::setPointMode(PointMode mode) {
  if (mode == palette_.pointMode()) return;
  if (gesture_.isOpen()) cancelActiveInteraction(QStringLiteral("point_mode_changed"));
  const QString id = light()->deviceId();
  coordinator_->removeDeviceEntries(id);
  // Saved even when the wheel isn't ready, as the next load reads the mode from there. If saving
  // fails, the mode still applies to the palette at hand.
  if (!services_.preferences.set(pointModeKey(id), enumName(mode))) {
    appLog(QStringLiteral("[ColorWheel] failed to save point mode: ") + enumName(mode));
  }
  if (!isReady() || !attempt([&] { palette_.applyPointMode(mode); })) return;
  commitWriteBack(true);
}

void ColorWheelController::flipOrientation() {
  QMap<int, int> moves;
  // An empty map means that no point changed its slot, so there is nothing to write.
  if (!attempt([&] { moves = palette_.flipOrientation(); }) || moves.isEmpty()) return;
  // Slots of other lights are tied to anchors by number. Without the same moves they would follow
  // whichever point now has the old number.
  coordinator_->remapGroupKeys(moves);
  // Recorded so that the next load merges the points as they lie after the flip.
  coordinator_->setDeviceEntries(light()->deviceId(), palette_.grouping());
  commitWriteBack(true);
}

#include "moc_color_wheel_controller.cpp"

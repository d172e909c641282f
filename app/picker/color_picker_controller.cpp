#include "color_picker_controller.h"

#include <algorithm>
#include <cmath>

#include "effect_preset_catalogue.h"
#include "effect_selection.h"
#include "light_state_snapshot.h"
#include "lights_watch.h"
#include "log.h"
#include "notices.h"
#include "palette_source.h"
#include "tasks.h"
#include "translate.h"

namespace {

bool isWheelPage(PickerPage page) {
  return page == PickerPage::StandardPage || page == PickerPage::SpecialPage;
}

bool isOnHomePage(const QString& route) {
  return route == QStringLiteral("/home") || route == QStringLiteral("/");
}

EffectCard cardOf(const EffectPresetModel& preset, const EffectPresetCatalogue& presets) {
  return {.id = preset.id,
          .title = effectTitle(preset, presets),
          .subtitle = preset.subtitleKey.isEmpty() ? QString() : translate(preset.subtitleKey),
          .accent = QColor(preset.accentColor),
          .kind = preset.visualKind};
}

QList<EffectCard> cardsOf(EffectType type, const EffectPresetCatalogue& presets) {
  QList<EffectCard> cards;
  const QList<EffectPresetModel> ofType = presets.presetsOfType(type);
  for (const EffectPresetModel& preset : ofType) cards << cardOf(preset, presets);
  return cards;
}

std::optional<EffectPresetModel> presetWithId(const QString& id,
                                              const EffectPresetCatalogue& presets) {
  for (const EffectPresetSection& section : presets.sections()) {
    const auto found = std::ranges::find(section.presets, id, &EffectPresetModel::id);
    if (found != section.presets.end()) return *found;
  }
  return std::nullopt;
}

}  // namespace

PickerPage resolvePickerPage(std::optional<LightMode> mode, bool specialAvailable,
                             const std::optional<SceneModel>& scene, bool colorSupported,
                             bool effectSupported) {
  if (mode == LightMode::Temperature) return PickerPage::Temperature;
  if (mode == LightMode::Effect && effectSupported) return PickerPage::Effect;
  if (mode == LightMode::PreScene && scene && scene->isWhiteProgram()) {
    return PickerPage::Temperature;
  }
  if (!colorSupported) return PickerPage::Temperature;
  return specialAvailable ? PickerPage::SpecialPage : PickerPage::StandardPage;
}

ColorPickerController::ColorPickerController(std::shared_ptr<ColorPickerCoordinator> coordinator,
                                             Services services)
    : coordinator_(std::move(coordinator)), services_(std::move(services)) {
  const auto bound = scene();
  storePageMode(resolvePage(bound && bound->sceneType == SceneType::Gradient));
}

void ColorPickerController::onInit() {
  bindScene(false, true);
  watchLight();
  const auto refresh = [this] { this->refresh(); };
  connect(&services_.picker.devices, &DeviceManager::devicesChanged, this,
          &ColorPickerController::onDevicesChanged);
  connect(coordinator_.get(), &ColorPickerCoordinator::activeDeviceChanged, this,
          &ColorPickerController::onLightChanged);
  connect(coordinator_.get(), &ColorPickerCoordinator::selectedDevicesChanged, this, refresh);
  connect(coordinator_.get(), &ColorPickerCoordinator::poweringOnChanged, this, refresh);
  connect(coordinator_.get(), &ColorPickerCoordinator::specialPaletteChanged, this, refresh);
  rebuildEffectSections();
  refresh();
}

// ---- Which page

std::optional<SceneModel> ColorPickerController::scene() const {
  return light()->currentScene() ? light()->shownScene() : std::nullopt;
}

bool ColorPickerController::hasColorSlots() const { return colorSlotClassOfDevice(*light()) > 0; }

bool ColorPickerController::isPageValid(PickerPage page) const {
  // What shines white only gets the same white of every scene.
  if (page == PickerPage::Temperature) return hasColorSlots() || !services_.isInEditor;
  if (page == PickerPage::SpecialPage && !coordinator_->specialPalette()) return false;
  return page == PickerPage::Effect ? hasEffects() : hasColorSlots();
}

PickerPage ColorPickerController::resolvePage(bool specialAvailable) const {
  return resolvePickerPage(light()->lightMode(), specialAvailable, scene(), hasColorSlots(),
                           hasEffects());
}

PickerPage ColorPickerController::normalizePage(PickerPage page) const {
  const bool hasSpecial = coordinator_->specialPalette().has_value();
  if (page == PickerPage::SpecialPage && !hasSpecial) page = resolvePage(false);
  return isPageValid(page) ? page : resolvePage(hasSpecial);
}

void ColorPickerController::setPageMode(PickerPage wanted, PageModeSource source, bool force) {
  PickerPage page = normalizePage(wanted);
  if (page != pageMode()) {
    coordinator_->cancelGestures(QStringLiteral("page_mode_changed"));
    page = normalizePage(page);  // The end of a gesture may have changed what the light shows.
  }
  if (page != pageMode() || force) {
    storePageMode(page);
    if (const auto wheel = activeWheelController()) wheel->refreshOnPageEntry();
  }
  source_ = source;
  watchWheel();
  refresh();
}

void ColorPickerController::choosePageAutomatically() {
  if (isStoppingEffect_) return;  // The person may go on to another one.
  const PickerPage page = resolvePage(coordinator_->specialPalette().has_value());
  if (isWheelPage(pageMode()) && isWheelPage(page)) {
    if (pageMode() == PickerPage::SpecialPage && !coordinator_->specialPalette()) {
      return setPageMode(PickerPage::StandardPage, PageModeSource::Automatic);
    }
    // Which of the two wheels it is stays the person's choice.
    if (source_ == PageModeSource::User) return;
  }
  setPageMode(page, PageModeSource::Automatic);
}

std::shared_ptr<ColorWheelController> ColorPickerController::activeWheelController() const {
  if (!isWheelPage(pageMode())) return nullptr;
  return services_.wheelIf(pageMode() == PickerPage::SpecialPage ? WheelKind::Special
                                                                 : WheelKind::Standard);
}

ColorWheelPins* ColorPickerController::pinsOf(PickerPage page) {
  ColorWheelPins* const pins =
      services_.pins(page == PickerPage::SpecialPage ? WheelKind::Special : WheelKind::Standard);
  if (page == pageMode()) watchWheel();
  return pins;
}

void ColorPickerController::watchWheel() {
  const auto wheel = activeWheelController();
  wheelWatch_ = std::make_unique<QObject>();
  if (!wheel) return;
  const auto follow = [this, palette = wheel->palette()] { storePointMode(palette->pointMode()); };
  connect(wheel->palette(), &WheelPalette::changed, wheelWatch_.get(), follow);
  follow();
}

// ---- Following the light

void ColorPickerController::watchLight() {
  lightWatch_ = std::make_unique<QObject>();
  BleDevice* const light = this->light().get();
  connect(light, &BleDevice::lightModeChanged, lightWatch_.get(), [this] {
    storeEffectId(playedPreset());
    choosePageAutomatically();
  });
  connect(light, &BleDevice::currentSceneChanged, lightWatch_.get(), [this] { onSceneChanged(); });
  connect(light, &BleDevice::powerChanged, lightWatch_.get(),
          [this] { storeEffectId(playedPreset()); });
  for (const auto change : {&BleDevice::brightnessChanged, &BleDevice::displayColorsChanged,
                            &BleDevice::powerChanged}) {
    connect(light, change, lightWatch_.get(), [this] { refresh(); });
  }
  storeEffectId(playedPreset());
  // One that played its effect before the program started has told nothing else, and shows its
  // colours once the effect is stopped.
  if (light->lightMode() == LightMode::Effect && !light->pickedColors()) {
    light->readBack(CommandType::Color);
  }
}

void ColorPickerController::bindScene(bool keep, bool clear) {
  coordinator_->bindSpecialSource(services_.picker.colors, scene(), *light(), keep, clear);
  followEditedScene(clear);
}

void ColorPickerController::onSceneChanged() {
  bindScene(!scene() && coordinator_->specialPalette(), false);
  choosePageAutomatically();
  if (!isPageValid(pageMode())) {
    setPageMode(resolvePage(coordinator_->specialPalette().has_value()), PageModeSource::Automatic);
  }
}

void ColorPickerController::onLightChanged() {
  const bool keep = coordinator_->keepsSpecialPalette() ||
                    (coordinator_->isOwnedChange() && pageMode() == PickerPage::SpecialPage);
  bindScene(keep, !keep);
  watchLight();
  if (!coordinator_->isOwnedChange()) {
    source_ = PageModeSource::Automatic;
    choosePageAutomatically();
  }
  refresh();
}

void ColorPickerController::onDevicesChanged() {
  if (services_.picker.devices.devices().contains(light())) return;
  appLog(QStringLiteral("[ColorPickerController] 设备已被删除或实例替换，停止编辑并退回首页"));
  coordinator_->endSession(QStringLiteral("device_deleted_or_replaced"));
  services_.navigator.popUntil(isOnHomePage);
}

void ColorPickerController::refresh() {
  const DeviceList selected = coordinator_->selectedDevices();
  const int slotClass = colorSlotClassOfDevice(*light());
  const auto special = coordinator_->specialPalette();
  QList<int> offered;
  for (const PickerPage page : {PickerPage::Temperature, PickerPage::StandardPage,
                                PickerPage::SpecialPage, PickerPage::Effect}) {
    if (isPageValid(page)) offered << int(page);
  }
  storeOfferedPages(offered);
  storeActiveId(light()->deviceId());
  storeSelectedIds(idsOf(selected));
  const QSet<QString> lighting = coordinator_->poweringOn();
  storeLightingIds(QStringList(lighting.begin(), lighting.end()));
  storeBrightness(std::clamp(light()->brightness(), 0.0, 1.0));
  QList<QColor> glow;
  for (const auto& lit : selected) {
    if (lit->power()) glow << lit->displayColors();
  }
  storeGlowColors(glow);
  storeHasPointStyles(slotClass > 1 && selected.size() <= 1 && isWheelPage(pageMode()));
  storeSpecialKey(special ? special->key : QString());
}

// ---- What the person does

void ColorPickerController::chooseLight(const QString& deviceId) {
  const DeviceList lights = services_.picker.devices.devices();
  const auto found =
      std::ranges::find_if(lights, [&](const auto& each) { return each->deviceId() == deviceId; });
  if (found == lights.end()) return;
  if (!services_.picker.status.isDeviceReady(**found)) {
    services_.notices.toast(services_.bluetooth.outOfReachText((*found)->name()));
  }
  coordinator_->switchDevice(*found, PickerSelectionMode::LampList);
}

void ColorPickerController::setBrightness(double brightness, double before) {
  const double wanted = std::clamp(brightness, 0.0, 1.0);
  light()->setBrightness(wanted);
  for (const auto& other : coordinator_->secondaryDevices()) {
    if (dimmed_.isDimEnough(*other, wanted, before)) continue;
    dimmed_.setBrightness(*other, wanted, before);
  }
}

void ColorPickerController::openSettings() {
  services_.navigator.push(QStringLiteral("/device-setting"),
                           {.value = QVariant::fromValue(light())});
}

void ColorPickerController::choosePointMode(PointMode mode) {
  if (const auto wheel = activeWheelController()) wheel->setPointMode(mode);
}

void ColorPickerController::flipOrientation() {
  if (const auto wheel = activeWheelController()) wheel->flipOrientation();
}

// ---- Effects

void ColorPickerController::rebuildEffectSections() {
  storeCandles(cardsOf(EffectType::Candle, services_.presets));
  storeFireplaces(cardsOf(EffectType::Fireplace, services_.presets));
}

// A light knows nothing of presets: the kind and the colour of what it plays tell which it is, and
// of several alike the speed.
QString ColorPickerController::playedPreset() const {
  const std::optional<EffectSelection> played = light()->currentEffect();
  if (light()->lightMode() != LightMode::Effect || !light()->power() || !played) return {};
  QString alike;
  for (const EffectPresetModel& preset : services_.presets.presetsOfType(played->effectType)) {
    const XyPoint color = effectSelectionFromPreset(preset, services_.picker.colors).color.xy();
    const XyPoint step = color - played->color.xy();
    if (std::hypot(step.x, step.y) >= 0.005) continue;
    if (preset.defaultSpeed == played->speed) return preset.id;
    if (alike.isEmpty()) alike = preset.id;
  }
  return alike;
}

void ColorPickerController::selectEffect(const QString& presetId) {
  if (presetId == effectId()) return spawn(stopEffect(), "[ColorPickerController]");
  const auto preset = presetWithId(presetId, services_.presets);
  if (preset) applyEffect(effectSelectionFromPreset(*preset, services_.picker.colors), presetId);
}

void ColorPickerController::applyEffect(const EffectSelection& selection, const QString& presetId) {
  if (!hasEffects()) return;
  light()->setEffect(selection);
  storeEffectId(presetId);
  setPageMode(PickerPage::Effect);
}

QCoro::Task<void> ColorPickerController::stopEffect() {
  const auto alive = keepAlive();
  const auto light = this->light();
  const LightStateSnapshot before{light->deviceId(), light->look().withoutEffect()};
  LightServices& services = services_.picker.lightServices;
  emit services.deviceControlHook(
      {light->deviceId(), [shown = before.look](LightLook& look) { look = shown; }});
  isStoppingEffect_ = true;
  const bool isTaken =
      co_await restoreLightSnapshot(before, services_.picker.devices, services_.picker.status);
  isStoppingEffect_ = false;
  if (!isTaken) emit services.changeRefused(light->deviceId());
}

void ColorPickerController::editEffect(const QString& presetId) {
  if (const auto preset = presetWithId(presetId, services_.presets)) openEffectEditor(*preset);
}

void ColorPickerController::addCustomEffect(EffectType type) {
  const QList<EffectPresetModel> known = services_.presets.presetsOfType(type);
  if (known.isEmpty()) return;
  const EffectPresetModel& model = known.first();
  const EffectSelection start = effectSelectionFromPreset(model, services_.picker.colors);
  const qint64 microseconds = services_.picker.lightServices.clock.now().toMSecsSinceEpoch() * 1000;
  openEffectEditor(
      {.id = enumName(type) + QStringLiteral("-runtime-") + QString::number(microseconds),
       .titleKey =
           translate(QStringLiteral("customScene")) + u' ' + QString::number(known.size() + 1),
       .effectType = type,
       .visualKind = model.visualKind,
       .accentColor = start.color.color().rgba(),
       .defaultBrightness = start.brightness,
       .defaultSpeed = start.speed,
       .defaultColor = start.color});
}

void ColorPickerController::openEffectEditor(const EffectPresetModel& preset) {
  services_.navigator.push(QStringLiteral("/effect-editor"),
                           {.value = QVariant::fromValue(preset)});
}

#include "moc_color_picker_controller.cpp"

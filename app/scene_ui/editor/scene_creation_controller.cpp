#include "scene_creation_controller.h"

#include "light_entry.h"
#include "log.h"
#include "scene_picks.h"
#include "scene_rules.h"
#include "tasks.h"
#include "translate.h"

namespace {

// The scene's own lights, or all that there are now.
QSet<QString> lightsOf(const std::optional<QStringList>& deviceIds, const DeviceManager& devices) {
  QSet<QString> ids;
  if (deviceIds) return {deviceIds->begin(), deviceIds->end()};
  for (const auto& device : devices.devices()) {
    if (isLight(*device)) ids << device->deviceId();
  }
  return ids;
}

QList<SceneColorPoint> colorsOf(const SceneModel& scene) {
  QList<SceneColorPoint> colors;
  for (const PickedColor& color : scene.colorPointEntries()) colors << color.point;
  return colors;
}

SceneDraft draftOf(const SceneModel& scene, const DeviceManager& devices) {
  return {.name = scene.name,
          .colors = colorsOf(scene),
          .colorTemperature = scene.colorTemperature,
          .brightness = scene.brightness,
          .speed = scene.speed,
          .autoPlay = scene.autoPlay,
          .deviceIds = lightsOf(scene.activeDeviceIds, devices)};
}

SceneDraft draftOf(const SceneCreationController::Photo& photo, const DeviceManager& devices) {
  return {.name = translate(QStringLiteral("新场景")),
          .colors = photo.colors,
          .colorTemperature = photo.colorTemperature,
          .deviceIds = lightsOf({}, devices)};
}

}  // namespace

SceneCreationController::SceneCreationController(Services services, const SceneDraft& draft)
    : services_(services),
      lights_(services.lightCards, isLight),
      session_(SceneDraft::create(draft)),
      firstLights_(draft.deviceIds) {}

SceneCreationController::SceneCreationController(Services services, const Photo& photo)
    : SceneCreationController(services, draftOf(photo, services.devices)) {
  photoFile_ = photo.file;
}

SceneCreationController::SceneCreationController(Services services, const SceneModel& scene)
    : SceneCreationController(services, draftOf(scene, services.devices)) {
  scene_ = scene;
}

QUrl SceneCreationController::picture() const {
  return scene_ ? services_.scenes.pictureOf(*scene_) : pictureUrl(photoFile_);
}

void SceneCreationController::onInit() { show(); }

void SceneCreationController::onReady() { applyPreview(); }

void SceneCreationController::onClose() {
  if (isDone_) return;
  if (isSavedInPicker_) return showSaved(*scene_);
  services_.previews.restoreDeviceStates();
}

// ---- What the page and the lights show

// None: all that there are.
std::optional<QStringList> SceneCreationController::chosenLights() const {
  QStringList chosen;
  bool areAll = true;
  for (const auto& device : services_.devices.devices()) {
    if (!isLight(*device)) continue;
    const bool isChosen = session_.currentDraft().deviceIds.contains(device->deviceId());
    if (isChosen) chosen << device->deviceId();
    areAll &= isChosen;
  }
  if (areAll && !chosen.isEmpty()) return std::nullopt;
  // New ones come last: its place tells which colour a light has.
  const QStringList before =
      scene_ ? scene_->activeDeviceIds.value_or(QStringList()) : QStringList();
  std::ranges::stable_sort(chosen, {},
                           [&](const QString& id) { return size_t(before.indexOf(id)); });
  return chosen;
}

SceneModel SceneCreationController::editedScene() const {
  const SceneDraft& draft = session_.currentDraft();
  SceneModel scene = scene_.value_or(SceneModel());
  if (draft.colors != colorsOf(scene)) scene.presetId.reset();  // The lights' own has its own.
  scene.name = draft.name;
  scene.colors = draft.colors;
  scene.slotOrder.reset();  // The colours stand in it already.
  scene.colorTemperature = draft.colorTemperature;
  scene.brightness = draft.brightness;
  scene.speed = draft.speed;
  scene.autoPlay = draft.autoPlay;
  scene.activeDeviceIds = chosenLights();
  return scene;
}

void SceneCreationController::show() {
  const SceneDraft& draft = session_.currentDraft();
  QList<QColor> colors;
  for (const SceneColorPoint& color : draft.colors) colors << color.color();
  storeName(translate(draft.name));
  storeColors(colors);
  storeBrightnessPercent(draft.brightness * 100);
  storeSpeed(draft.speed);
  storeAutoPlay(draft.autoPlay);
  storeCheckedDeviceIds(draft.deviceIds.values());
  storeUnsavedChanges(session_.isDirty());
}

void SceneCreationController::applyPreview() {
  services_.previews.applyPreviewToDevices(editedScene(), checkedDeviceIds());
}

// ---- Changes

void SceneCreationController::rename(const QString& name) {
  session_.setName(name);
  show();
}

void SceneCreationController::setBrightnessPercent(double percent) {
  if (isBusy()) return;
  session_.setBrightnessPercent(percent);
  show();
  services_.previews.applyBrightnessToDevices(editedScene(), checkedDeviceIds());
}

void SceneCreationController::setSpeed(int speed) {
  if (isBusy()) return;
  session_.setSpeed(speed);
  show();
}

void SceneCreationController::setAutoPlay(bool autoPlay) {
  if (isBusy()) return;
  session_.setAutoPlay(autoPlay);
  show();
}

void SceneCreationController::toggleDeviceChecked(const QString& deviceId, bool checked) {
  if (isBusy()) return;
  session_.setLightsChecked({deviceId}, checked);
  show();
  appLog(QStringLiteral("SceneCreationController: 设备 %1 %2")
             .arg(deviceId,
                  checked ? QStringLiteral("勾选加入场景") : QStringLiteral("取消勾选移出场景")));
  if (checked) {
    services_.previews.applySceneToDevice(editedScene(), deviceId);
  } else {
    services_.previews.switchOffDevice(deviceId);
  }
}

void SceneCreationController::shuffleColors() {
  if (isBusy() || colors().size() < 2) return;
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=start op=shuffle"));
  if (!session_.rotateColors()) return;
  show();
  storeRevision(revision() + 1);
  applyPreview();
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=done op=shuffle revision=%1").arg(revision()));
}

void SceneCreationController::resetToSaved() {
  if (isBusy() || !isEdit()) return;
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=start op=reset"));
  session_.reset();
  show();
  storeRevision(revision() + 1);
  applyPreview();
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=done op=reset scene_id=%1 is_dirty=%2")
             .arg(scene_->id)
             .arg(QVariant(session_.isDirty()).toString()));
  services_.notices.toast(translate(QStringLiteral("scene_reset_success")));
}

void SceneCreationController::openColorPicker(PairedLight* light) {
  if (isBusy() || !light->ready()) return;
  spawn(colorLight(light->device()), "[SceneCreationController]");
}

QCoro::Task<void> SceneCreationController::colorLight(std::shared_ptr<BleDevice> light) {
  const auto alive = keepAlive();
  const RouteArguments arguments{
      .value = QVariant::fromValue(light),
      .parameters = {{QStringLiteral("editor"), QVariant::fromValue<QObject*>(this)}}};
  const auto watch = std::make_unique<QObject>();
  followSwitches(*watch);
  std::shared_ptr<BleDevice> dimmed;
  connect(&services_.lightServices, &LightServices::deviceControlHook, watch.get(),
          [this, &dimmed](const HandChange& byHand) {
            const auto light = services_.devices.findById(byHand.deviceId);
            if (!light || byHand.toldAfter) return;
            if (onlyDims(byHand.change)) dimmed = light;
          });
  ScenePicks picks(services_.devices, services_.lightServices);
  picks.begin(completeScene(editedScene()));
  connect(&services_.scenes, &SceneManager::sceneChanged, watch.get(),
          [this, &picks, &dimmed](int sceneId) {
            if (!scene_ || scene_->id != sceneId) return;
            beginFromSaved();
            picks.begin(*scene_);
            dimmed.reset();
          });
  co_await services_.navigator.push(QStringLiteral("/color-picker"), arguments);
  if (isClosed() || isBusy()) co_return;
  if (dimmed) session_.setBrightnessPercent(dimmed->brightness() * 100);
  const SceneModel scene = completeScene(editedScene());
  if (const QList<ScenePick> picked = picks.picks(scene); !picked.isEmpty()) {
    session_.setColors(sceneColorsWith(picked, scene, services_.devices.devices()));
  }
  show();
  applyPreview();
}

// While the watch is there.
void SceneCreationController::followSwitches(const QObject& watch) {
  for (int row = 0; row < lights_.rowCount(); ++row) {
    auto* card = lights_.index(row, 0).data(PairedLightList::LightRole).value<PairedLight*>();
    connect(card, &PairedLight::onChanged, &watch, [this, card] {
      if (!card->ready()) return;
      session_.setLightsChecked({card->deviceId()}, card->on());
      show();
    });
  }
}

// The picker has a way to save the scene, too.
void SceneCreationController::beginFromSaved() {
  scene_ = services_.scenes.findById(scene_->id);
  session_.rebaseline(draftOf(*scene_, services_.devices));
  isSavedInPicker_ = true;
  show();
}

// ---- The end

void SceneCreationController::save() {
  if (isBusy() || isDone_) return;
  const SceneModel scene = editedScene();
  if (scene.activeDeviceIds && scene.activeDeviceIds->isEmpty()) {
    services_.notices.toast(translate(QStringLiteral("at_least_one_light_required")));
    return;
  }
  spawn(keep(scene), "[SceneCreationController]");
}

QCoro::Task<void> SceneCreationController::keep(SceneModel scene) {
  const auto alive = keepAlive();
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=start op=save is_edit=%1 brightness=%2")
             .arg(QVariant(isEdit()).toString())
             .arg(scene.brightness));
  storeBusy(true);
  try {
    QByteArray thumbnail;
    if (!photoFile_.isEmpty()) thumbnail = co_await prepareSceneThumbnail(photoFile_);
    scene = isEdit() ? services_.scenes.updateScene(scene, thumbnail)
                     : services_.scenes.createCustomScene(scene, thumbnail);
    isDone_ = true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=failed op=save error=") +
           QString::fromUtf8(error.what()));
    services_.notices.toast(translate(QStringLiteral("sceneSaveFailed")));
  }
  storeBusy(false);
  if (!isDone_ || isClosed()) co_return;
  session_.rebaseline();
  show();
  services_.notices.say(translateWithParams(
      isEdit() ? QStringLiteral("sceneUpdatedToast") : QStringLiteral("sceneSavedToast"),
      {{QStringLiteral("name"), translate(scene.name)}}));
  showSaved(scene);
  appLog(QStringLiteral("SceneCreationController: 设置场景为当前场景 - ") + scene.name);
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=done op=save"));
  leave();
}

void SceneCreationController::showSaved(const SceneModel& scene) {
  const QSet<QString> lights = lightsOf(scene.activeDeviceIds, services_.devices);
  services_.previews.endWithSaved(scene, firstLights_ - lights);
  spawn(services_.runtime.makeSceneCurrentOnAllLights(scene.id), "[SceneCreationController]");
}

void SceneCreationController::confirmDiscard() {
  appLog(QStringLiteral("[SMOKE_SCENE_EDIT] event=done op=discard"));
  services_.navigator.pop();
}

void SceneCreationController::deleteScene() {
  if (isBusy() || isDone_ || !isEdit()) return;
  try {
    services_.scenes.deleteScene(scene_->id);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("SceneCreationController: 删除场景失败 - ") +
           QString::fromUtf8(error.what()));
    services_.notices.toast(translate(QStringLiteral("delete_failed")));
    return;
  }
  isDone_ = true;
  // Its lights go on shining in its colours, but belong to no scene any more.
  services_.previews.restoreDevicesOutside(checkedDeviceIds());
  services_.notices.toast(translate(QStringLiteral("sceneDeletedToast")));
  leave();
}

void SceneCreationController::leave() {
  if (!isClosed() && services_.navigator.topName() == QStringLiteral("/finish-create-scene")) {
    services_.navigator.pop(true);
  }
}

#include "moc_scene_creation_controller.cpp"

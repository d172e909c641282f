#include "device_preview_service.h"

#include <QPointer>

#include "light_entry.h"
#include "log.h"
#include "scene_rules.h"

namespace {

bool showsColorsOf(const BleDevice& light, const SceneViewModel& scene) {
  const auto shown = light.currentScene();
  return light.power() && shown && shown->scene().id == scene.scene().id &&
         shown->scene().colors == scene.scene().colors;
}

}  // namespace

void DevicePreviewService::applyPreview(const SceneModel& scene) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  for (const auto& light : readyLights()) offer(light, {Wish::Kind::Scene, shown});
}

void DevicePreviewService::applyPreviewToDevices(const SceneModel& scene,
                                                 const QStringList& deviceIds) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  for (const auto& light : readyLights()) {
    const bool isChosen = deviceIds.contains(light->deviceId());
    offer(light, isChosen ? Wish{Wish::Kind::Scene, shown} : Wish{Wish::Kind::Off});
  }
}

void DevicePreviewService::applySceneToDevice(const SceneModel& scene, const QString& deviceId) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  for (const auto& light : readyLights()) {
    if (light->deviceId() == deviceId) offer(light, {Wish::Kind::Scene, shown});
  }
}

void DevicePreviewService::switchOffDevice(const QString& deviceId) {
  for (const auto& light : readyLights()) {
    if (light->deviceId() == deviceId) offer(light, {Wish::Kind::Off});
  }
}

void DevicePreviewService::applyBrightnessToDevices(const SceneModel& scene,
                                                    const QStringList& deviceIds) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  for (const auto& light : readyLights()) {
    if (deviceIds.contains(light->deviceId())) offer(light, {Wish::Kind::Brightness, shown});
  }
}

void DevicePreviewService::restoreDeviceStates() {
  for (const auto& [light, trial] : trials_) {
    if (trial.before) offer(light, {Wish::Kind::Before, nullptr, devices_.beginRestoration()});
  }
  appLog(QStringLiteral("DevicePreviewService: 设备状态已恢复"));
}

QStringList DevicePreviewService::keepDeviceStates() {
  QStringList deviceIds;
  for (auto& [light, trial] : trials_) {
    if (trial.before) deviceIds << light->deviceId();
    trial.before.reset();
  }
  return deviceIds;
}

void DevicePreviewService::restoreDevicesOutside(const std::optional<QStringList>& deviceIds) {
  for (auto& [light, trial] : trials_) {
    if (!trial.before) continue;
    if (deviceIds && !deviceIds->contains(light->deviceId())) {
      offer(light, {Wish::Kind::Before, nullptr, devices_.beginRestoration()});
    } else {
      offer(light, {Wish::Kind::Nothing});  // What still waits would come after the saved scene.
      trial.before.reset();
    }
  }
}

// Switches and sockets can't show anything.
DeviceList DevicePreviewService::readyLights() const {
  DeviceList lights = devices_.connectedDevices();
  lights.removeIf([](const auto& device) { return !isLight(*device); });
  return lights;
}

void DevicePreviewService::offer(const std::shared_ptr<BleDevice>& light, const Wish& wish) {
  Trial& trial = trials_[light];
  // One that is still being restored shows the last try, not what was before.
  if (!trial.before) trial.before = LightStateSnapshot::take(*light, status_);
  if (!trial.writer) {
    trial.writer = std::make_unique<ThrottledWriter<Wish>>(
        services_.clock, [this, light = light.get()](const Wish& wish) {
          return fulfil(light->shared_from_this(), wish);
        });
  }
  trial.last = wish.kind;
  trial.writer->offer(wish);
}

QCoro::Task<bool> DevicePreviewService::fulfil(std::shared_ptr<BleDevice> light, Wish wish) {
  switch (wish.kind) {
    case Wish::Kind::Scene:
      co_await light->applySceneWithResult(wish.scene, false);
      break;
    case Wish::Kind::Brightness:
      if (showsColorsOf(*light, *wish.scene)) {
        light->setBrightness(wish.scene->scene().brightness);
      } else {  // This wish has overtaken that for the scene.
        co_await light->applySceneWithResult(wish.scene, false);
      }
      break;
    case Wish::Kind::Off:
      services_.deviceControlHook.send(light->deviceId());
      co_await light->setPower(false, {.skipControlHook = true});
      break;
    case Wish::Kind::Before:
      co_await restore(light);
      break;
    case Wish::Kind::Nothing:
      break;
  }
  co_return true;
}

QCoro::Task<void> DevicePreviewService::restore(std::shared_ptr<BleDevice> light) {
  const QPointer self(this);
  const std::optional<LightStateSnapshot> before = trials_[light].before;
  if (!before) co_return;
  co_await restoreLightSnapshot(*before, devices_, status_);
  if (!self) co_return;
  Trial& trial = trials_[light];
  if (trial.last == Wish::Kind::Before) trial.before.reset();
}

#include "moc_device_preview_service.cpp"

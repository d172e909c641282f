/*
 * Turns a scene that is being tried out into a wish for each light, and sends the wishes through
 * one throttled writer per light. A request picks among the ready lights, offer() borrows each so
 * that its earlier state can return, and fulfil() later carries the wish out. borrowed_ and
 * writers_ tie the methods together: a light is borrowed before a wish reaches its writer, and
 * waiting wishes are dropped before a light is given back.
 */
#include "device_preview_service.h"

#include <algorithm>

#include "light_entry.h"
#include "log.h"
#include "night_light.h"
#include "scene_rules.h"

namespace {

// The id alone is not enough, since two models with one id can differ in colours. A light that is
// off does not count, so fulfil() sends it the whole scene.
bool showsColorsOf(const BleDevice& light, const SceneViewModel& scene) {
  const auto shown = light.currentScene();
  return light.power() && shown && shown->scene().id == scene.scene().id &&
         shown->scene().colors == scene.scene().colors;
}

}  // namespace

void DevicePreviewService::applyPreview(const SceneModel& scene) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  const DeviceList lights = lightsToTryOn(idsOf(readyLights()));
  for (const auto& light : lights) offer(light, wishFor(*light, shown, lights));
}

void DevicePreviewService::applyPreviewToDevices(const SceneModel& scene,
                                                 const QStringList& deviceIds) {
  const auto shown = std::make_shared<SceneViewModel>(buildPreviewScene(scene));
  const DeviceList chosen = lightsToTryOn(deviceIds);
  // There are three cases. With A and B named, B off while A shines, and C not named, A gets the
  // scene, C goes off, and B is left as it is.
  for (const auto& light : readyLights()) {
    if (chosen.contains(light)) {
      offer(light, wishFor(*light, shown, chosen));
    } else if (!deviceIds.contains(light->deviceId())) {
      offer(light, {Wish::Kind::Off});
    }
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
  const DeviceList lights = lightsToTryOn(deviceIds);
  for (const auto& light : lights) {
    Wish wish = wishFor(*light, shown, lights);
    // Only the kind changes. fulfil() still needs the scene to compare colours, and the brightness
    // that wishFor() may have set for a night light.
    wish.kind = Wish::Kind::Brightness;
    offer(light, wish);
  }
}

void DevicePreviewService::restoreDeviceStates() {
  giveBack(borrowed_.ids());
  appLog(QStringLiteral("DevicePreviewService: 设备状态已恢复"));
}

void DevicePreviewService::restoreDevicesOutside(const QStringList& deviceIds) {
  QStringList outside = borrowed_.ids();
  outside.removeIf([&](const QString& id) { return deviceIds.contains(id); });
  end(outside);
}

void DevicePreviewService::endWithSaved(const SceneModel& scene, const QSet<QString>& takenOut) {
  const auto shown = viewModels_.viewModelFor(scene);
  // Holds the scene by value, so it stays alive for as long as this change is kept.
  const LookChange showsIt = [shown](LightLook& look) {
    look.power = true;
    look.brightness = shown->scene().brightness;
    look.showScene(shown, shown->scene(), shown->scene().autoPlay);
  };
  const DeviceList ready = readyLights();
  QStringList givenBack = borrowed_.ids();
  // An id for which this is true leaves the list, and its light is not given back. A ready light
  // of the scene leaves it when lit. One that is not ready stays in it if changeReturn() took the
  // change, as its return then leads to the saved scene.
  givenBack.removeIf([&](const QString& id) {
    if (!scene.activeDeviceIds || scene.activeDeviceIds->contains(id)) {
      const auto light = std::find_if(ready.begin(), ready.end(),
                                      [&](const auto& each) { return each->deviceId() == id; });
      return light == ready.end() ? !loans_.changeReturn(id, showsIt) : (*light)->power();
    }
    // Giving this light back would light it again with the very scene it was taken out of.
    const auto& before = borrowed_.before(id).scene;
    return takenOut.contains(id) && before && before->scene().id == scene.id;
  });
  end(givenBack);
}

void DevicePreviewService::end(const QStringList& givenBack) {
  // What still waits would come after the saved scene.
  for (const auto& [light, writer] : writers_) writer->drop();
  giveBack(givenBack);
  // Comes after giveBack(), so that it settles just the lights that are still borrowed.
  borrowed_.keep();
  if (!givenBack.isEmpty()) {
    appLog(QStringLiteral("DevicePreviewService: 已恢复未参与场景的设备状态: ") +
           givenBack.join(QStringLiteral(", ")));
  }
}

void DevicePreviewService::giveBack(const QStringList& deviceIds) {
  // A wish still waiting would otherwise arrive after the old state and cover it again.
  for (const auto& [light, writer] : writers_) {
    if (deviceIds.contains(light->deviceId())) writer->drop();
  }
  borrowed_.giveBack(deviceIds);
}

// Switches and sockets can't show anything.
DeviceList DevicePreviewService::readyLights() const {
  DeviceList lights = devices_.connectedDevices();
  lights.removeIf([](const auto& device) { return !isLight(*device); });
  return lights;
}

// Somebody may sleep beside a lamp that is off. It takes part once somebody has lit it for that, or
// when no other shines. What is done to it by hand meanwhile is a try as well.
DeviceList DevicePreviewService::lightsToTryOn(const QStringList& deviceIds) {
  DeviceList lights = readyLights();
  lights.removeIf([&](const auto& light) { return !deviceIds.contains(light->deviceId()); });
  const auto isAsleep = [](const auto& light) { return !light->power(); };
  // Also true for an empty list, which is then returned as it is.
  if (std::ranges::all_of(lights, isAsleep)) return lights;
  for (const auto& light : std::as_const(lights)) {
    // Borrowed while still dark, so that the state to return to is the dark one even if it is lit
    // by hand later.
    if (isAsleep(light)) borrowed_.borrow(*light);
  }
  lights.removeIf(isAsleep);
  return lights;
}

// A night light takes the colours and stays as dim as it was.
DevicePreviewService::Wish DevicePreviewService::wishFor(
    const BleDevice& light, const std::shared_ptr<SceneViewModel>& scene,
    const DeviceList& lights) const {
  // Measures from before the try. Otherwise the brightness of one preview would decide who is a
  // night light in the next.
  const auto glowBefore = [this](const BleDevice& each) {
    return borrowed_.has(each) ? borrowed_.before(each.deviceId()).brightness : each.brightness();
  };
  double brightest = 0;
  for (const auto& each : lights) brightest = std::max(brightest, glowBefore(*each));
  const double glow = glowBefore(light);
  Wish wish{Wish::Kind::Scene, scene};
  // If a lamp at 0.05 counts as a night light, a scene at 0.8 leaves it at 0.05, and one at 0.03
  // takes it down to 0.03.
  if (isNightLight(glow, brightest)) wish.brightness = std::min(glow, scene->scene().brightness);
  return wish;
}

void DevicePreviewService::offer(const std::shared_ptr<BleDevice>& light, const Wish& wish) {
  if (light->isFading()) return;          // Whoever has set an alarm is woken by it.
  if (!borrowed_.borrow(*light)) return;  // It would keep what was tried.
  std::unique_ptr<Writer>& writer = writers_[light];
  if (!writer) {
    // The plain pointer stays valid because the key in writers_ owns the light. uncover() waits
    // until the wish is carried out, so a dropped wish leaves the loan untouched.
    writer = std::make_unique<Writer>(clock_, [this, light = light.get()](const Wish& wish) {
      if (wish.kind == Wish::Kind::Off) borrowed_.uncover(*light);
      return fulfil(light->shared_from_this(), wish);
    });
  }
  writer->offer(wish);
}

// Light and wish are taken by value, because the coroutine may go on after the caller's own are
// gone.
QCoro::Task<bool> DevicePreviewService::fulfil(std::shared_ptr<BleDevice> light, Wish wish) {
  const SceneApplyOptions options{.brightness = wish.brightness};
  switch (wish.kind) {
    case Wish::Kind::Scene:
      co_await light->applySceneWithResult(wish.scene, false, options);
      break;
    case Wish::Kind::Brightness:
      if (showsColorsOf(*light, *wish.scene)) {
        light->setBrightness(wish.brightness.value_or(wish.scene->scene().brightness));
      } else {  // This wish has overtaken that for the scene.
        co_await light->applySceneWithResult(wish.scene, false, options);
      }
      break;
    case Wish::Kind::Off:
      co_await light->setPower(false, {.skipControlHook = true});
      break;
  }
  co_return true;
}

#include "moc_device_preview_service.cpp"

/*
 * Gathers what a room's page shows from the stores and carries the user's choices back to them.
 * Signals from the room, the scenes and the scene runtime don't touch the lists themselves: they
 * request refresh_, and refresh() then reads everything anew and stores whole lists. Actions take
 * an id or an index from the page, and tell the user when a scene is refused or a mode can't be
 * saved.
 */
#include "area_controller.h"

#include <algorithm>

#include "save_or_tell.h"
#include "translate.h"

namespace {

const QStringList kRhythmModes{"off", "phone", "device"};  // As they are stored.

bool hears(const BleDevice& light) {
  return light.capabilities().deviceMicrophoneSupport() == CapabilitySupport::Supported;
}

}  // namespace

void AreaController::onInit() {
  const auto refresh = [this] { refresh_.request(); };
  connect(area(), &AreaLights::membersChanged, this, [this] { followLights(); });
  connect(area(), &AreaLights::rhythmModeChanged, this, refresh);
  connect(&services_.scenes, &SceneManager::scenesChanged, this, refresh);
  connect(&services_.runtime, &SceneRuntimeStore::stateChanged, this, refresh);
  followLights();
  // Run directly, so that the lists are filled by the end of onInit() without waiting for the
  // request that followLights() has just made.
  this->refresh();
}

void AreaController::followLights() {
  // The watch is tied to the lights themselves, so it has to be pointed at the new members
  // whenever the membership changes.
  watch_.follow(area()->members());
  refresh_.request();
}

void AreaController::refresh() {
  QList<AreaLight> lights;
  for (const auto& light : area()->members()) {
    const DevicePresence presence = services_.status.presenceOf(*light);
    lights << AreaLight{light->deviceId(), light->name(), presence.isReady(),
                        presence.label(),  hears(*light), !hears(*light) && light->updateModel()};
  }
  storeLights(lights);
  storeSomeMayLearnToHear(std::ranges::any_of(lights, &AreaLight::mayLearnToHear));

  const auto current = services_.runtime.currentSceneId(LightingScopeKey(area()->areaId()));
  QList<AreaScene> scenes;
  for (const SceneModel& scene : services_.scenes.scenes()) {
    const auto& ids = scene.activeDeviceIds;
    const auto isInIt = [&](const AreaLight& light) { return ids->contains(light.id); };
    // A scene without a list of devices suits any room. One made for lights a and b stays in a
    // room with b and c, but is left out where there is only c.
    if (ids && std::ranges::none_of(lights, isInIt)) continue;
    scenes << AreaScene{scene.id, translate(scene.name), current == scene.id};
  }
  storeScenes(scenes);
  // indexOf() gives -1 for a stored mode that isn't known, which becomes 0, "off".
  storeRhythmMode(std::max(0, int(kRhythmModes.indexOf(area()->rhythmMode()))));
}

void AreaController::playScene(int sceneId) { spawn(play(sceneId), "[AreaPage]"); }

QCoro::Task<void> AreaController::play(int sceneId) {
  // Members are used again after the wait, and the page may be closed by then.
  const auto alive = keepAlive();
  const SceneApplyOutcome outcome =
      co_await services_.runtime.applyScene(sceneId, LightingScopeKey(area()->areaId()));
  if (outcome != SceneApplyOutcome::Refused) co_return;
  const bool isInReach = std::ranges::any_of(lights(), &AreaLight::isConnected);
  // An empty room has no first light to name, so it gets the general text, as does a room with a
  // light in reach.
  services_.notices.toast(isInReach || lights().isEmpty()
                              ? translate(QStringLiteral("lightRefusedChange"))
                              : services_.bluetooth.outOfReachText(lights().first().name));
}

void AreaController::chooseRhythmMode(int mode) {
  const auto save = [&] {
    services_.areas.setActiveRhythmMode(area()->areaId(), kRhythmModes.value(mode));
  };
  // After a failed save the page keeps the mode it showed before.
  if (!saveOrTell(services_.notices, "[AreaPage]", save)) return;
  storeRhythmMode(mode);  // Also on the page of a room that isn't stored.
}

void AreaController::updateFirmware(const QString& deviceId) {
  const auto light = services_.devices.findById(deviceId);
  if (light && light->updateModel()) {
    spawn(services_.firmware.openFirmwareUpdatePage(light), "[AreaPage]");
  } else {
    services_.navigator.open(QStringLiteral("/firmware-updates"));
  }
}

void AreaController::edit() {
  services_.navigator.open(QStringLiteral("/area-editor"), area()->areaId());
}

#include "moc_area_controller.cpp"

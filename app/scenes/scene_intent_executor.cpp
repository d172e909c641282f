#include "scene_intent_executor.h"

#include "log.h"
#include "scene_rules.h"

namespace {

// What a light refuses is an answer, too: the scene goes on with the others.
QCoro::Task<bool> setPlayback(std::shared_ptr<BleDevice> light, SceneModel scene, bool play) {
  try {
    co_return co_await light->setCustomScene(scene, play);
  } catch (...) {
    appLog(QStringLiteral("[SceneRuntimeBridge] %1 failed on %2: %3")
               .arg(play ? QStringLiteral("startPlay") : QStringLiteral("stopPlay"),
                    light->deviceId(), describe(std::current_exception())));
  }
  co_return false;
}

}  // namespace

SceneIntentExecutor::Answers SceneIntentExecutor::applyScene(const SceneKey& scene,
                                                             const QSet<LightIdentity>& lights) {
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  if (!shown) return {};
  const bool playing = playsByItself(scene);
  Answers answers;
  for (const ReadyLight& light : readyLights()) {
    if (!lights.contains(light.identity.light())) continue;
    answers << Answer{light.identity, toFuture(light.device->applySceneWithResult(shown, playing))};
  }
  return answers;
}

bool SceneIntentExecutor::playsByItself(const SceneKey& scene) const {
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  return shown && shown->scene().autoPlay && hasSeveralColors(shown->scene());
}

SceneIntentExecutor::Answers SceneIntentExecutor::setScenePlayback(
    bool play, const SceneKey& scene, const QSet<VersionedLightIdentity>& lights) {
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  if (!shown || (play && !hasSeveralColors(shown->scene()))) return {};
  if (play) {
    appLog(QStringLiteral("SceneViewModel.resetAnimationState: %1 - 重置动画状态")
               .arg(shown->scene().name));
  }
  Answers answers;
  for (const ReadyLight& light : readyLights()) {
    if (!lights.contains(light.identity) || light.device->currentScene() != shown) continue;
    answers << Answer{light.identity, toFuture(setPlayback(light.device, shown->scene(), play))};
  }
  return answers;
}

void SceneIntentExecutor::stopDynamicPlayback(const ActiveSceneSession& session,
                                              const QSet<LightIdentity>& except) {
  if (session.status() != ScenePlaybackStatus::DynamicPlaying) return;
  QSet<VersionedLightIdentity> moving;
  for (const ReadyLight& light : readyLights()) {
    if (session.members().contains(light.identity) && light.device->power() &&
        !except.contains(light.identity.light())) {
      moving << light.identity;
    }
  }
  setScenePlayback(false, session.scene(), moving);
}

SceneRefreshEvaluation SceneIntentExecutor::evaluate(const SceneModel& scene,
                                                     const QSet<LightIdentity>& lights,
                                                     const ActiveSceneSession* session) const {
  SceneRefreshEvaluation evaluation;
  if (scene.colors.isEmpty()) return evaluation;
  for (const ReadyLight& light : readyLights()) {
    if (!lights.contains(light.identity.light())) continue;
    evaluation.playable = true;
    evaluation.dynamicPlayable |= hasSeveralColors(scene) && light.device->hasColors() &&
                                  (!session || session->members().contains(light.identity));
  }
  return evaluation;
}

// Without sockets and switches, which are devices but no lights.
QList<SceneIntentExecutor::ReadyLight> SceneIntentExecutor::readyLights() const {
  const auto& lights = services_.lights.snapshot().lights;
  QList<ReadyLight> ready;
  for (const std::shared_ptr<BleDevice>& device : services_.devices.devices()) {
    const auto light = lights.find(LightIdentity::forDevice(device->deviceId()));
    if (light == lights.end() || !services_.status.isDeviceReady(*device)) continue;
    ready << ReadyLight{device, light->state.identity};
  }
  return ready;
}

std::shared_ptr<SceneViewModel> SceneIntentExecutor::viewModelFor(const SceneKey& scene) const {
  const int sceneId = scene.sceneId().toInt();
  if (const auto known = services_.viewModels.cached(sceneId)) return known;
  const std::optional<SceneModel> model = services_.scenes.findById(sceneId);
  return model ? services_.viewModels.viewModelFor(*model) : nullptr;
}

bool SceneIntentExecutor::isShownOn(const VersionedLightIdentity& light,
                                    const SceneKey& scene) const {
  const auto found = services_.lights.lookup(light);
  return found && found->device->currentScene() &&
         found->device->currentScene() == viewModelFor(scene);
}

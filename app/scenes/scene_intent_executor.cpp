/*
 * Carries out what is wanted of a scene on the ready lights, and finds out from the lights which
 * scene they show. readyLights() joins the known devices with the snapshot of lights, and the
 * other steps choose from its list. Scenes are compared by the pointer of their view model, so
 * viewModelFor() has to hand out the one the lights were given. applyScene() and
 * setScenePlayback() answer with one future per light they addressed, next to its identity, and do
 * not wait for them.
 */
#include "scene_intent_executor.h"

#include <algorithm>

#include "log.h"

namespace {

// What a light refuses is an answer, too: the scene goes on with the others.
QCoro::Task<bool> setPlayback(std::shared_ptr<BleDevice> light, SceneModel scene, bool play) {
  // Light and scene are copies that live in the coroutine, as the caller goes on before the light
  // has answered.
  try {
    co_return co_await light->setCustomScene(scene, play);
  } catch (...) {
    appLog(QStringLiteral("[SceneRuntimeBridge] %1 failed on %2: %3")
               .arg(play ? QStringLiteral("startPlay") : QStringLiteral("stopPlay"),
                    light->deviceId(), describe(std::current_exception())));
  }
  co_return false;
}

// What a light gets that the scene's colours are lost on.
std::optional<KelvinTemperature> whiteFor(const BleDevice& light, const SceneModel& scene,
                                          const LightCommandPlan& plan) {
  const auto found = resolveLightTarget(capabilitiesOf(light), intentOf(scene), plan).accepted;
  const auto* white = found ? std::get_if<TemperatureColorTarget>(&found->colorTarget) : nullptr;
  return white ? std::optional(white->temperature) : std::nullopt;
}

}  // namespace

// Nothing is left unknown here, and a gradient light has its places filled in, so
// resolveLightTarget() does not reject it. Three colour points give a gradient with places 0, 1
// and 2, one point gives a single colour, and none leaves white and brightness.
LightCapabilities capabilitiesOf(const BleDevice& light) {
  constexpr auto yes = CapabilitySupport::Supported;
  const auto when = [](bool able) { return able ? yes : CapabilitySupport::Unsupported; };
  const int points = light.deviceInfo() ? light.deviceInfo()->colorPoints : kLightColors;
  LightCapabilities can{.identity = LightIdentity::forDevice(light.deviceId()),
                        .brightness = yes,
                        .color = when(points > 0),
                        .temperature = yes,
                        .gradient = when(points > 1)};
  if (points > 0) can.editableColorSlots.emplace();
  for (int slot = 0; slot < points; ++slot) can.editableColorSlots->insert(slot);
  return can;
}

SceneIntentExecutor::Answers SceneIntentExecutor::applyScene(const SceneKey& scene,
                                                             const QSet<LightIdentity>& lights,
                                                             SceneWish wish) {
  // Unknown scenes get no answers at all, which is also what comes back when no light matches.
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  if (!shown) return {};
  const bool playing = playsByItself(scene);
  Answers answers;
  for (const ReadyLight& light : readyLights()) {
    if (!lights.contains(light.identity.light())) continue;
    SceneApplyOptions options{.again = wish == SceneWish::IsTapped};
    // Saving must not make a lit light brighter. At 0.3 it stays there under a scene of 0.8, and
    // goes down to 0.2 under one of 0.2. A dark light gets no such limit.
    if (wish == SceneWish::IsSaved && light.device->power()) {
      options.brightness = std::min(shown->scene().brightness, light.device->brightness());
    }
    if (const auto white = whiteFor(*light.device, shown->scene(), {})) {
      options.white = white->kelvin();
    }
    answers << Answer{light.identity,
                      toFuture(light.device->applySceneWithResult(shown, playing, options))};
  }
  return answers;
}

bool SceneIntentExecutor::playsByItself(const SceneKey& scene) const {
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  // The setting alone is not enough: colours that look alike on the lights give nothing to play.
  return shown && shown->scene().autoPlay && canMove(shown->scene());
}

SceneIntentExecutor::Answers SceneIntentExecutor::setScenePlayback(
    bool play, const SceneKey& scene, const QSet<VersionedLightIdentity>& lights) {
  const std::shared_ptr<SceneViewModel> shown = viewModelFor(scene);
  // Stopping is let through for a scene that can't move, so that lights still playing it come to
  // rest.
  if (!shown || (play && !canMove(shown->scene()))) return {};
  if (play) {
    appLog(QStringLiteral("SceneViewModel.resetAnimationState: %1 - 重置动画状态")
               .arg(shown->scene().name));
  }
  Answers answers;
  for (const ReadyLight& light : readyLights()) {
    // The identity has to match in its version, too, and the light must still show this scene. One
    // that has gone on to another is left alone.
    if (!lights.contains(light.identity) || light.device->currentScene() != shown) continue;
    answers << Answer{light.identity, toFuture(setPlayback(light.device, shown->scene(), play))};
  }
  return answers;
}

void SceneIntentExecutor::stopDynamicPlayback(const ActiveSceneSession& session,
                                              const QSet<LightIdentity>& except) {
  if (session.status() != ScenePlaybackStatus::DynamicPlaying) return;
  // Meant for the state a lent light returns to. It changes that only if the state belongs to this
  // scene, so another scene there keeps playing.
  const LookChange rests = [shown = viewModelFor(session.scene())](LightLook& look) {
    if (look.scene == shown) look.scenePlaying = false;
  };
  QSet<VersionedLightIdentity> moving;
  for (const ReadyLight& light : readyLights()) {
    if (!session.members().contains(light.identity) || except.contains(light.identity.light())) {
      continue;
    }
    // Asked for each member that is not excepted, whether lit or not. A lent light gets no command
    // now, as it is busy with a try; it comes to rest when it is given back.
    const bool isLent = services_.loans.changeReturn(light.device->deviceId(), rests);
    // One that falls asleep just now comes to rest by itself, and would be lit again.
    const bool isBusy = light.device->isFading() || light.device->isTimerDue();
    if (!isLent && !isBusy && light.device->power()) moving << light.identity;
  }
  // The answers can be let go, since setPlayback() logs a failure itself.
  setScenePlayback(false, session.scene(), moving);
}

QCoro::Task<void> SceneIntentExecutor::hearOut(ActiveSceneSession session) const {
  const auto underWay = services_.devices.beginRestoration();  // The program does not end before.
  // All are started before the first is awaited, so the waiting takes as long as the slowest light
  // and not the sum of them.
  QList<QFuture<void>> heard;
  for (const ReadyLight& light : readyLights()) {
    if (session.members().contains(light.identity)) heard << toFuture(light.device->hearOut());
  }
  for (const QFuture<void>& each : std::as_const(heard)) co_await each;
}

std::optional<ActiveSceneSession> SceneIntentExecutor::findShown() const {
  // Lights that are dark, without colours or silent about their look neither prove a scene nor
  // speak against it.
  QList<ReadyLight> lit = readyLights();
  lit.removeIf([](const ReadyLight& light) {
    return !light.device->hasToldLook() || !light.device->power() || !light.device->hasColors();
  });
  for (const ReadyLight& light : std::as_const(lit)) {
    const auto scene = light.device->currentScene();
    // What is not among the stored scenes can't become a session.
    if (!scene || !services_.scenes.findById(scene->scene().id)) continue;
    const auto& own = scene->scene().activeDeviceIds;
    const bool moves = light.device->scenePlaying();
    bool isShown = true;
    QSet<VersionedLightIdentity> members;
    for (const auto& [device, identity] : std::as_const(lit)) {
      // If A and B show a scene and C shows another, the scene still counts when its own list
      // leaves C out. Without a list, C speaks against it.
      if (own && !own->contains(device->deviceId())) continue;
      isShown &= device->look().isInScene() && device->currentScene() == scene &&
                 device->scenePlaying() == moves;
      members << identity;
    }
    // There may be no members although a light shows the scene, when that light is not in the
    // scene's own list.
    if (!isShown || members.isEmpty()) continue;
    const auto status = moves ? ScenePlaybackStatus::DynamicPlaying : ScenePlaybackStatus::Active;
    return ActiveSceneSession(homeAllScope(), sceneKeyOf(scene->scene().id), status, members, 0);
  }
  return std::nullopt;
}

bool SceneIntentExecutor::canPlay(const SceneModel& scene,
                                  const QSet<LightIdentity>& lights) const {
  if (scene.colors.isEmpty()) return false;
  return std::ranges::any_of(readyLights(), [&](const ReadyLight& light) {
    return lights.contains(light.identity.light()) &&
           (light.device->hasColors() || scene.isWhiteProgram() ||
            whiteFor(*light.device, scene, services_.planForScene(scene)));
  });
}

SceneRefreshEvaluation SceneIntentExecutor::evaluate(const SceneModel& scene,
                                                     const QSet<LightIdentity>& lights,
                                                     const ActiveSceneSession* session) const {
  // Lights without colours do not count for movement. With a session, a light has to be a member
  // as well; without one, being among the given lights is enough.
  const auto moves = [&](const ReadyLight& light) {
    return lights.contains(light.identity.light()) && light.device->hasColors() &&
           (!session || session->members().contains(light.identity));
  };
  return {.playable = canPlay(scene, lights),
          .dynamicPlayable = canMove(scene) && std::ranges::any_of(readyLights(), moves)};
}

// Whether there is anything to see when lights move through its colours.
bool SceneIntentExecutor::canMove(const SceneModel& scene) const {
  return scene.isMultiColor() && planHasMultipleColours(services_.planForScene(scene));
}

// Without sockets and switches, which are devices but no lights.
QList<SceneIntentExecutor::ReadyLight> SceneIntentExecutor::readyLights() const {
  const auto& lights = services_.lights.snapshot().lights;
  QList<ReadyLight> ready;
  for (const std::shared_ptr<BleDevice>& device : services_.devices.devices()) {
    // A device needs an entry in the snapshot, which also supplies the versioned identity that
    // sessions are compared by.
    const auto light = lights.find(LightIdentity::forDevice(device->deviceId()));
    if (light == lights.end() || !services_.status.isDeviceReady(*device)) continue;
    ready << ReadyLight{device, light->state.identity};
  }
  return ready;
}

std::shared_ptr<SceneViewModel> SceneIntentExecutor::viewModelFor(const SceneKey& scene) const {
  const int sceneId = scene.sceneId().toInt();
  // The cache goes first so that the pointer is the same as the one on the lights. The result is
  // null when the store does not know the scene either.
  if (const auto known = services_.viewModels.cached(sceneId)) return known;
  const std::optional<SceneModel> model = services_.scenes.findById(sceneId);
  return model ? services_.viewModels.viewModelFor(*model) : nullptr;
}

bool SceneIntentExecutor::isShownOn(const VersionedLightIdentity& light,
                                    const SceneKey& scene) const {
  const auto found = services_.lights.lookup(light);
  // Without the check for a scene, a light that shows none would match a scene that is unknown,
  // since both pointers are null.
  return found && found->device->currentScene() &&
         found->device->currentScene() == viewModelFor(scene);
}

/*
 * Ties the scene runtime to the devices, areas, scenes and cards of the app. Taps and other
 * requests are narrowed to a set of lights and handed to the coordinator, whose updates come back
 * through onRuntimeUpdate, which stores the state and tells the view models what moves. Signals
 * about lost, returned or changed lights and scenes take the same way through the coordinator.
 * Beside this, a plan for each scene is cached and adjusted as lights come and go, and the
 * executor draws on it. Coroutines hold a QPointer to the store and check it after waiting, before
 * they touch members again.
 */
#include "scene_runtime_store.h"

#include <QPointer>
#include <algorithm>

namespace {

template <typename Ids>
QSet<LightIdentity> identitiesOf(const Ids& deviceIds) {
  QSet<LightIdentity> lights;
  for (const QString& id : deviceIds) lights << LightIdentity::forDevice(id);
  return lights;
}

// No value means that the scene is not bound to certain lights. An empty set means that it has
// none, so the two must be kept apart.
std::optional<QSet<LightIdentity>> ownLightsOf(const SceneModel& scene) {
  if (!scene.activeDeviceIds) return std::nullopt;
  return identitiesOf(*scene.activeDeviceIds);
}

}  // namespace

// The coordinator keeps a reference to the executor, so the executor has to outlive it. Both call
// back into the store, for plans and for the index of scopes.
SceneRuntimeStore::SceneRuntimeStore(Services services)
    : services_(services),
      executor_({.devices = services.devices,
                 .lights = services.lights,
                 .status = services.status,
                 .loans = services.loans,
                 .scenes = services.scenes,
                 .viewModels = services.viewModels,
                 .planForScene = [this](const auto& scene) { return planForScene(scene); }}),
      coordinator_(executor_, [this] { return buildLightingScopeIndex(); }),
      refreshIndex_([this] { coordinator_.refreshIndex(); }) {
  connect(&coordinator_, &SceneRuntimeCoordinator::updates, this,
          &SceneRuntimeStore::onRuntimeUpdate);
  connect(&services.lights, &LightRegistry::changed, this, &SceneRuntimeStore::detachLostLights);
  connect(&services.loans, &LightLoans::scenesLeft, this,
          [this](const QStringList& ids) { coordinator_.releaseLights(identitiesOf(ids)); });
  connect(&services.lightServices, &LightServices::wentDark, this,
          [this](const QString& id) { coordinator_.detachLights(identitiesOf(QStringList(id))); });
  connect(
      &services.lightServices, &LightServices::returnedInScene, this,
      [this](const QString& deviceId) { spawn(attachReturned(deviceId), "[SceneRuntimeStore]"); });
  const auto refresh = [this] { refreshIndex_.request(); };
  connect(&services.devices, &DeviceManager::devicesChanged, this, refresh);
  connect(&services.devices, &DeviceManager::devicesChanged, this,
          &SceneRuntimeStore::followDevices);
  // The signal reports only later changes, so the devices that are there already are taken in by
  // hand.
  followDevices();
  watch_.followAll(services.devices);
  connect(&services.areas, &AreaManager::areasChanged, this, refresh);
  connect(&services.areas, &AreaManager::areaDeviceIdsChanged, this, refresh);
  connect(&services.scenes, &SceneManager::sceneDeleted, this, [this](int sceneId) {
    planCache_.remove(sceneId);
    spawn(forgetScene(sceneId), "[SceneRuntime]");
  });
  // Lights and screens that know the scene see at once what became of it.
  connect(&services.scenes, &SceneManager::sceneChanged, this, [this](int sceneId) {
    // The plan is made from the scene, so it is dropped for every change, even when no view model
    // is cached.
    planCache_.remove(sceneId);
    const auto known = services_.viewModels.cached(sceneId);
    if (!known) return;
    // Taken before setScene replaces the scene, to compare afterwards. A change that leaves the
    // colour points as they were does not end the scene on its lights.
    const QList<PickedColor> before = known->scene().colorPointEntries();
    known->setScene(*services_.scenes.findById(sceneId));
    if (known->scene().colorPointEntries() == before) return;
    // Who has changed it may be about to show it anew.
    QMetaObject::invokeMethod(
        this, [=, this] { endUnlessShownAnew(sceneId); }, Qt::QueuedConnection);
  });
}

// ---- The card of a scene

QSet<LightIdentity> SceneRuntimeStore::lightsFor(const SceneModel& scene,
                                                 const LightingScopeKey& scope) const {
  const LightingScopeIndex index = buildLightingScopeIndex();
  const LightingScope* found = index.find(scope);
  // An unknown scope gives no lights. A room with lights 1, 2 and 3 and a scene of its own for 2
  // and 4 give 2; a scene without a list of its own gets all three.
  QSet<LightIdentity> lights = found ? found->members : QSet<LightIdentity>();
  if (const auto own = ownLightsOf(scene)) lights.intersect(*own);
  return lights;
}

SceneRefreshEvaluation SceneRuntimeStore::evaluateSceneDeviceRefresh(
    const SceneModel& scene, const LightingScopeKey& scope) const {
  const ActiveSceneSession* session = currentState().sessionOn(scope);
  // A scope may be showing another scene. Its session must not be taken for one of this scene, so
  // the executor then gets null.
  const bool isShown = session && session->scene() == sceneKeyOf(scene.id);
  return executor_.evaluate(scene, lightsFor(scene, scope), isShown ? session : nullptr);
}

SceneCardStatus SceneRuntimeStore::cardStatus(const SceneModel& scene, bool editing,
                                              const LightingScopeKey& scope) const {
  const SceneKey key = sceneKeyOf(scene.id);
  // Only a scene that is shown can begin to move, and to find out takes a plan for every light.
  const bool isShown = scenePlayState(currentState(), scope, key) != SceneCardPlayState::Inactive;
  const SceneRefreshEvaluation evaluation =
      isShown
          ? evaluateSceneDeviceRefresh(scene, scope)
          : SceneRefreshEvaluation{.playable = executor_.canPlay(scene, lightsFor(scene, scope))};
  return sceneCardStatus(evaluation, editing, currentState(), scope, key);
}

std::optional<int> SceneRuntimeStore::currentSceneId(const LightingScopeKey& scope) const {
  // A scene on its way counts before the one that is still shown, so a choice is current before
  // the lights have answered.
  if (const auto* intent = currentState().intentFor(scope)) return intent->scene.sceneId().toInt();
  const ActiveSceneSession* session = currentState().sessionOn(scope);
  return session ? std::optional(session->scene().sceneId().toInt()) : std::nullopt;
}

// A tap ends in one of three ways: lights that show the scene start or stop moving, the scene is
// applied and rests, or it is applied first and set moving afterwards.
QCoro::Task<SceneApplyOutcome> SceneRuntimeStore::toggleScenePlayback(int sceneId,
                                                                      LightingScopeKey scope) {
  const QPointer self(this);
  const std::optional<SceneModel> scene = services_.scenes.findById(sceneId);
  if (!scene) co_return SceneApplyOutcome::Overtaken;
  const SceneRefreshEvaluation evaluation = evaluateSceneDeviceRefresh(*scene, scope);
  if (!evaluation.playable) co_return SceneApplyOutcome::Refused;

  const SceneKey key = sceneKeyOf(sceneId);
  const ScenePlayAction action = decideScenePlayAction(scene->autoPlay, evaluation.dynamicPlayable,
                                                       scenePlayState(currentState(), scope, key));
  // Lights that have missed the scene get it first, and then move with the others.
  const bool isMissed =
      action == ScenePlayAction::StartDynamic && isMissedOnLitLights(*scene, scope);
  // isMissed can be true only for StartDynamic, so a stop always takes this short way and does not
  // send the scene again.
  if (!isMissed &&
      (action == ScenePlayAction::StartDynamic || action == ScenePlayAction::StopDynamic)) {
    co_return co_await setDynamicPlayback(key, scope, action == ScenePlayAction::StartDynamic);
  }
  // A tap on the scene that rests on the lights is for those that are lit. A phone may have changed
  // them without a word.
  const bool rests = action == ScenePlayAction::Apply;
  const bool isMarked =
      rests && sessionStatusFor(currentState(), scope, key) == ScenePlaybackStatus::Active;
  // An empty set does not mean no lights here: reapplySceneToDevices then falls back to all lights
  // of the scene.
  const QSet<LightIdentity> preferred = isMissed || isMarked ? litLights() : QSet<LightIdentity>();
  const SceneWish wish = rests ? SceneWish::IsTapped : SceneWish::IsPlayed;
  const SceneApplyOutcome outcome = co_await reapplySceneToDevices(*scene, scope, preferred, wish);
  // self comes first, because the state belongs to the store. If the scene moves already after
  // being applied, a second start would be superfluous.
  if (!self || outcome != SceneApplyOutcome::Applied || rests ||
      sessionStatusFor(currentState(), scope, key) == ScenePlaybackStatus::DynamicPlaying) {
    co_return outcome;
  }
  co_return co_await setDynamicPlayback(key, scope, true);
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeStore::setDynamicPlayback(SceneKey scene,
                                                                     LightingScopeKey scope,
                                                                     bool start) {
  const QPointer self(this);
  const ActiveSceneSession* session = currentState().sessionOn(scope);
  if (const auto shown = session ? services_.viewModels.cached(scene.sceneId().toInt()) : nullptr) {
    const LookChange change = [shown, start](LightLook& look) {
      look.showScene(shown, shown->scene(), start);
    };
    // The change of look is announced for each member before the coordinator is asked, so it does
    // not wait for an answer from the lights.
    for (const VersionedLightIdentity& member : session->members()) {
      emit services_.lightServices.deviceControlHook({member.light().device().deviceId(), change});
    }
  }
  const SceneApplyOutcome outcome = co_await coordinator_.setDynamicPlayback(scene, scope, start);
  // Looked up anew, because the list that the old pointer led into may have changed during the
  // wait.
  session = self ? currentState().sessionOn(scope) : nullptr;
  if (outcome == SceneApplyOutcome::Refused && session) {
    // One member speaks for all, so a refusal is reported once and not for each light. A QSet has
    // no order, so it can be any of them.
    const LightIdentity& light = session->members().begin()->light();
    emit services_.lightServices.changeRefused(light.device().deviceId());
  }
  co_return outcome;
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeStore::applyScene(int sceneId, LightingScopeKey scope,
                                                             QSet<LightIdentity> preferred,
                                                             SceneWish wish) {
  const std::optional<SceneModel> scene = services_.scenes.findById(sceneId);
  // An unknown scene counts as refused here, whereas toggleScenePlayback reports it as overtaken.
  if (!scene || !evaluateSceneDeviceRefresh(*scene, scope).playable) {
    co_return SceneApplyOutcome::Refused;
  }
  co_return co_await reapplySceneToDevices(*scene, scope, preferred, wish);
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeStore::makeSceneCurrentOnAllLights(int sceneId) {
  const DeviceList lights = services_.devices.connectedDevices();
  const bool isSomebodyAsleep = std::ranges::any_of(lights, &BleDevice::isFading);
  const QSet<LightIdentity> lit = litLights();
  // An empty set would not narrow anything further down, and the scene would reach the lights that
  // are fading. When nobody is lit and nobody fades, it does go to all lights of the scene.
  if (lit.isEmpty() && isSomebodyAsleep) co_return SceneApplyOutcome::Refused;
  co_return co_await applyScene(sceneId, homeAllScope(), lit, SceneWish::IsSaved);
}

QSet<LightIdentity> SceneRuntimeStore::litLights() const {
  QStringList lit;
  for (const auto& light : services_.devices.connectedDevices()) {
    // A light that fades still has power, but does not count as lit.
    const bool isLit = light->power() && !light->isFading();
    if (isLight(*light) && isLit) lit << light->deviceId();
  }
  return identitiesOf(lit);
}

// Those were without power when it was chosen, and have come back since.
bool SceneRuntimeStore::isMissedOnLitLights(const SceneModel& scene,
                                            const LightingScopeKey& scope) const {
  // With lights 1, 2 and 3 in the scene, 2 and 3 lit and only 2 in the session, 3 is left over and
  // has missed it. Light 1 is dark and does not count.
  QSet<LightIdentity> missing = lightsFor(scene, scope) & litLights();
  const ActiveSceneSession* session = currentState().sessionOn(scope);
  if (!session) return false;
  for (const VersionedLightIdentity& member : session->members()) missing.remove(member.light());
  return !missing.isEmpty();
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeStore::reapplySceneToDevices(
    const SceneModel& scene, const LightingScopeKey& scope, const QSet<LightIdentity>& preferred,
    SceneWish wish) {
  std::optional<QSet<LightIdentity>> lights = ownLightsOf(scene);
  // Preferred lights narrow the choice only if the scene has some of them in this scope. For a
  // scene with lights 1 and 2, preferring 2 and 3 gives 2; preferring only 3 gives nothing in
  // common, and 1 and 2 are kept.
  const QSet<LightIdentity> few = lightsFor(scene, scope) & preferred;
  if (!few.isEmpty()) lights = few;
  // Not awaited here: a QCoro task runs at once up to its first wait, so what it has changed by
  // then can be stored before the caller begins to wait.
  auto outcome = coordinator_.issueIntent(sceneKeyOf(scene.id), scope, lights, wish);
  storeState(currentState());  // A card answers to its tap in the same frame.
  return outcome;
}

void SceneRuntimeStore::onRuntimeUpdate(const SceneRuntimeUpdate& update) {
  storeState(update.state);
  QSet<SceneKey> scenes;
  QSet<SceneKey> moving;
  // Ended sessions are included so that their scenes are told to stop. Whether a scene moves is
  // judged by the present sessions alone: one that ended in a room but still moves in the whole
  // home stays marked as playing.
  for (const ActiveSceneSession& session : update.ended + update.state.sessions) {
    scenes << session.scene();
  }
  for (const ActiveSceneSession& session : update.state.sessions) {
    if (session.status() == ScenePlaybackStatus::DynamicPlaying) moving << session.scene();
  }
  for (const SceneKey& scene : scenes) {
    const auto known = services_.viewModels.cached(scene.sceneId().toInt());
    if (known) known->setPlayingState(moving.contains(scene));
  }
}

// ---- How colours are spread

LightCommandPlan SceneRuntimeStore::planForScene(const SceneModel& scene) {
  const auto known = planCache_.constFind(scene.id);
  if (known != planCache_.constEnd()) return known->plan;
  // The intent is kept beside the plan, because withLight needs it again for each light that is
  // added later.
  ScenePlan made{intentOf(scene), buildScenePlan(scene)};
  for (const LightCapabilities& can : knownLights_) {
    made.plan = made.plan.withLight(can, made.intent);
  }
  planCache_.insert(scene.id, made);
  return made.plan;
}

void SceneRuntimeStore::followDevices() {
  QSet<LightIdentity> gone;
  // Starts with all known lights and loses each one that is still there; what remains has left.
  // With 1 and 2 known and devices 2 and 3 present, 3 is added and 1 removed.
  for (const LightCapabilities& can : knownLights_) gone << can.identity;
  for (const std::shared_ptr<BleDevice>& light : services_.devices.devices()) {
    const bool isKnown = gone.remove(LightIdentity::forDevice(light->deviceId()));
    if (!isKnown && isLight(*light)) onLightAdded(*light);
  }
  for (const LightIdentity& light : gone) onLightRemoved(light);
}

void SceneRuntimeStore::onLightAdded(const BleDevice& light) {
  knownLights_ << capabilitiesOf(light);
  // Plans in the cache are extended rather than made anew, so they cover the same lights as one
  // that planForScene makes from now on.
  for (ScenePlan& known : planCache_) {
    known.plan = known.plan.withLight(knownLights_.last(), known.intent);
  }
}

void SceneRuntimeStore::onLightRemoved(const LightIdentity& light) {
  // It has to leave the known lights as well as the plans, or the next plan to be made would
  // include it again.
  knownLights_.removeIf([&](const LightCapabilities& can) { return can.identity == light; });
  for (ScenePlan& known : planCache_) known.plan = known.plan.withoutLight(light);
}

// ---- What happens to lights and scenes elsewhere

void SceneRuntimeStore::detachLostLights(const LightSnapshot& lights) {
  // A set, because a light may belong to the session of its room and to that of the home, and is
  // to be detached once.
  QSet<LightIdentity> lost;
  for (const ActiveSceneSession& session : currentState().sessions) {
    for (const VersionedLightIdentity& member : session.members()) {
      const auto light = lights.lights.find(member.light());
      if (light == lights.lights.end() || !light->availability.controllable) lost << member.light();
    }
  }
  // The registry also reports changes that cost no session a light, and those need not reach the
  // coordinator.
  if (!lost.isEmpty()) coordinator_.detachLights(lost);
}

QCoro::Task<void> SceneRuntimeStore::attachReturned(QString deviceId) {
  const QPointer self(this);
  adoptShown_.request();
  const auto light = services_.devices.findById(deviceId);
  if (!light) co_return;
  // One that lights itself to wake somebody says so last, and would be told to rest in its scene.
  co_await light->hearOut();
  if (!self || !light->look().isInScene()) co_return;
  // Read after the wait, so that the identity carries the version that the light has now.
  const auto& lights = services_.lights.snapshot().lights;
  const auto returned = lights.find(LightIdentity::forDevice(deviceId));
  if (returned == lights.end()) co_return;
  const VersionedLightIdentity& identity = returned->state.identity;
  // The light must be absent from the session and yet show its scene. One that came back with
  // another scene is not attached.
  const auto isMissing = [&](const ActiveSceneSession& session) {
    return !session.members().contains(identity) && executor_.isShownOn(identity, session.scene());
  };
  if (std::ranges::any_of(currentState().sessions, isMissing)) {
    coordinator_.attachLight(identity, light->scenePlaying());
  }
}

// Its lights go on with the colours of before.
void SceneRuntimeStore::endUnlessShownAnew(int sceneId) {
  QSet<LightIdentity> lights;
  for (const ActiveSceneSession& session : currentState().sessions) {
    // A scope with a pending intent is left alone, as its session is about to be replaced.
    if (session.scene() != sceneKeyOf(sceneId) || currentState().intentFor(session.scope())) {
      continue;
    }
    for (const VersionedLightIdentity& member : session.members()) lights << member.light();
  }
  if (!lights.isEmpty()) coordinator_.releaseLights(lights);
}

QCoro::Task<void> SceneRuntimeStore::forgetScene(int sceneId) {
  const QPointer self(this);
  // The coordinator makes its changes one after the other, so this may wait its turn. The bindings
  // of the lights and the view model stay until it is done.
  co_await coordinator_.forgetScene(sceneKeyOf(sceneId));
  if (!self) co_return;
  // Goes through all devices and not just the connected ones, since one that is away may still be
  // bound to the scene.
  for (const std::shared_ptr<BleDevice>& light : services_.devices.devices()) {
    const auto shown = light->currentScene();
    if (shown && shown->scene().id == sceneId) light->unbindCurrentScene();
  }
  services_.viewModels.evict(sceneId);
}

LightingScopeIndex SceneRuntimeStore::buildLightingScopeIndex() const {
  const auto& lights = services_.lights.snapshot().lights;
  const auto onlyLights = [&](QSet<LightIdentity> devices) {
    // The parameter is a copy: the comma expression first drops what the registry does not know as
    // a light and then yields the rest.
    return devices.removeIf([&](const auto& device) { return !lights.contains(device); }), devices;
  };
  QList<LightingScope> scopes{
      {homeAllScope(), LightingScopeKind::AllDevices, {lights.keyBegin(), lights.keyEnd()}}};
  const AreaDeviceIds members = services_.areas.areaDeviceIds();
  for (const AreaModel& area : services_.areas.areas()) {
    // Every type other than zone counts as a room. An area without known lights still gets its
    // scope, with no members.
    const bool isZone = area.areaType == QLatin1String("zone");
    scopes << LightingScope{LightingScopeKey(area.id),
                            isZone ? LightingScopeKind::Zone : LightingScopeKind::Room,
                            onlyLights(identitiesOf(members.value(area.id)))};
  }
  return LightingScopeIndex(scopes);
}

#include "moc_scene_runtime_store.cpp"

#pragma once

#include "area_manager.h"
#include "light_loans.h"
#include "lights_watch.h"
#include "scene_runtime_coordinator.h"

// Plays scenes on lights and knows which scene is on which. One object, for all screens.
//
// It hears by itself of lights that are changed by hand, come, go or move to another room, and of
// scenes that are changed or deleted.
class SceneRuntimeStore : public QObject {
  Q_OBJECT
  // For the screens: follows currentState() by one turn of the event loop.
  OBSERVABLE(SceneRuntimeStore, SceneRuntimeState, state, storeState)

 public:
  struct Services {
    DeviceManager& devices;
    DeviceStatusService& status;
    LightRegistry& lights;
    AreaManager& areas;
    SceneManager& scenes;
    SceneViewModelFactory& viewModels;
    LightServices& lightServices;
    LightLoans& loans;
  };
  explicit SceneRuntimeStore(Services services);

  const SceneRuntimeState& currentState() const { return coordinator_.state(); }

  // ---- The card of a scene

  // What the lights that are ready now can do with a scene; one that was made for some lights asks
  // only those. The answer may change with `state`, with the lights and with the scene.
  SceneRefreshEvaluation evaluateSceneDeviceRefresh(
      const SceneModel& scene, const LightingScopeKey& scope = homeAllScope()) const;
  SceneCardStatus cardStatus(const SceneModel& scene, bool editing,
                             const LightingScopeKey& scope = homeAllScope()) const;
  // The scene that the lights show together, or are about to show.
  std::optional<int> currentSceneId(const LightingScopeKey& scope = homeAllScope()) const;

  // A tap on the card: the lights show the scene, or move through its colours, or stand still
  // again. Refused: the card has sprung back. The lights' own refusals tell the person.
  QCoro::Task<SceneApplyOutcome> toggleScenePlayback(int sceneId,
                                                     LightingScopeKey scope = homeAllScope());
  // The lights show the scene, whatever they did before. Only the preferred ones do if any of them
  // can.
  QCoro::Task<SceneApplyOutcome> applyScene(int sceneId, LightingScopeKey scope,
                                            QSet<LightIdentity> preferred = {},
                                            SceneWish wish = SceneWish::IsPlayed);
  // For a scene that was just saved, copied or picked. That wakes no lamp that is off, unless all
  // are, and ends no program: a tap on the scene does.
  QCoro::Task<SceneApplyOutcome> makeSceneCurrentOnAllLights(int sceneId);

 private:
  LightingScopeIndex buildLightingScopeIndex() const;
  QSet<LightIdentity> lightsFor(const SceneModel& scene, const LightingScopeKey& scope) const;
  QCoro::Task<SceneApplyOutcome> reapplySceneToDevices(const SceneModel& scene,
                                                       const LightingScopeKey& scope,
                                                       const QSet<LightIdentity>& preferred = {},
                                                       SceneWish wish = SceneWish::IsPlayed);
  QSet<LightIdentity> litLights() const;  // Without those that wake somebody or let them sleep.
  bool isMissedOnLitLights(const SceneModel& scene, const LightingScopeKey& scope) const;
  QCoro::Task<SceneApplyOutcome> setDynamicPlayback(SceneKey scene, LightingScopeKey scope,
                                                    bool start);
  // How a scene's colours lie on all lights that are known.
  LightCommandPlan planForScene(const SceneModel& scene);
  void followDevices();
  void onLightAdded(const BleDevice& light);
  void onLightRemoved(const LightIdentity& light);
  void onRuntimeUpdate(const SceneRuntimeUpdate& update);
  void endUnlessShownAnew(int sceneId);
  void detachLostLights(const LightSnapshot& lights);
  QCoro::Task<void> attachReturned(QString deviceId);
  QCoro::Task<void> forgetScene(int sceneId);

  struct ScenePlan {
    LightIntent intent;
    LightCommandPlan plan;
  };

  const Services services_;
  QHash<int, ScenePlan> planCache_;       // By the scene's id.
  QList<LightCapabilities> knownLights_;  // In the order in which they came.
  SceneIntentExecutor executor_;
  SceneRuntimeCoordinator coordinator_;
  Coalesced refreshIndex_;
  Coalesced adoptShown_{[this] { coordinator_.adopt(executor_.findShown()); }};
  LightsWatch watch_{{.look = {&BleDevice::hasToldLookChanged, &BleDevice::powerChanged,
                               &BleDevice::deviceInfoChanged}},
                     [this] { adoptShown_.request(); }};
};

#pragma once

#include "scene_manager.h"
#include "scene_play_control.h"
#include "scene_view_model_factory.h"

class AreaManager;
class DeviceManager;
class DeviceStatusService;
class LightRegistry;
class SceneRuntimeCoordinator;
struct LightServices;

// Plays scenes on lights and knows which scene is on which. One object, for all screens.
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
  };
  explicit SceneRuntimeStore(Services services);
  ~SceneRuntimeStore() override;

  const SceneRuntimeState& currentState() const;

  // ---- The card of a scene

  // Asks the lights that are ready now, and of those only the scene's own. It changes with
  // `state`, with the lights that come and go, and with the scene.
  SceneRefreshEvaluation evaluateSceneDeviceRefresh(const SceneModel& scene,
                                                    const LightingScopeKey& scope = homeAllScope());
  SceneCardStatus cardStatus(const SceneModel& scene, bool editing,
                             const LightingScopeKey& scope = homeAllScope());
  // The scene that lights show or are about to show together.
  std::optional<int> currentSceneId(const LightingScopeKey& scope = homeAllScope()) const;

  // A tap on the card: shows the scene, or lets it move, or stands still again. False: no light has
  // taken it, and no newer tap is the reason.
  QCoro::Task<bool> toggleScenePlayback(int sceneId, LightingScopeKey scope = homeAllScope());
  // Shows a scene on all its lights; false as above. One that was just saved, copied or picked.
  QCoro::Task<bool> makeSceneCurrentOnAllLights(SceneModel scene);

  // ---- What happens to lights and scenes elsewhere

  // Changed by hand: every scene that one of them was part of is over.
  void releaseLights(const QStringList& deviceIds);
  // Gone offline: they leave their scenes, which go on without them.
  void detachLights(const QStringList& deviceIds);
  // Lights or rooms are others now.
  void publishScopeIndex();
  // Deleted.
  void removeScene(int sceneId);

 private:
  const Services services_;
  std::unique_ptr<SceneRuntimeCoordinator> coordinator_;
};

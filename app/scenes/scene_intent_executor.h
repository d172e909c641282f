#pragma once

#include "light_command_plan.h"
#include "light_loans.h"
#include "light_registry.h"
#include "scene_manager.h"
#include "scene_play_control.h"
#include "scene_view_model_factory.h"

// What scenes count on. A light that has not told yet gets the benefit of the doubt.
LightCapabilities capabilitiesOf(const BleDevice& light);

// Why a scene is shown.
enum class SceneWish {
  IsPlayed,  // Lights that show it already need not be told.
  IsTapped,  // They are told again: another app may have changed them without a word.
  IsSaved,   // Nobody has asked for more light: a night light stays as dim as it is.
};

// The scene runtime's hands: finds the lights that are meant, and tells them what to show. All of
// them at once, in the order of the list; none waits for another.
class SceneIntentExecutor {
 public:
  struct Services {
    DeviceManager& devices;
    LightRegistry& lights;
    DeviceStatusService& status;
    LightLoans& loans;
    SceneManager& scenes;
    SceneViewModelFactory& viewModels;
    std::function<LightCommandPlan(const SceneModel&)> planForScene;
  };
  explicit SceneIntentExecutor(Services services) : services_(services) {}

  // What a light will have said to it. False: it did not take it.
  struct Answer {
    VersionedLightIdentity light;
    QFuture<bool> taken;
  };
  using Answers = QList<Answer>;

  Answers applyScene(const SceneKey& scene, const QSet<LightIdentity>& lights, SceneWish wish);
  // Whether lights that get the scene will move through its colours by themselves.
  bool playsByItself(const SceneKey& scene) const;
  // Only to lights that show the scene.
  Answers setScenePlayback(bool play, const SceneKey& scene,
                           const QSet<VersionedLightIdentity>& lights);

  // When a scene is over, its lights no longer move, and those that are off stay off. Who has
  // borrowed one gives it back so.
  void stopDynamicPlayback(const ActiveSceneSession& session,
                           const QSet<LightIdentity>& except = {});
  // Returns once the lights of a session have said what they show.
  QCoro::Task<void> hearOut(ActiveSceneSession session) const;
  // Whether the light counts as showing it, though it may not have answered yet.
  bool isShownOn(const VersionedLightIdentity& light, const SceneKey& scene) const;

  // The scene that all of its lights show that are on, and in the same way. Those without colours
  // can't tell.
  std::optional<ActiveSceneSession> findShown() const;

  // Whether any of these lights is ready to show it.
  bool canPlay(const SceneModel& scene, const QSet<LightIdentity>& lights) const;
  // `session`: the scene's own, if it has one.
  SceneRefreshEvaluation evaluate(const SceneModel& scene, const QSet<LightIdentity>& lights,
                                  const ActiveSceneSession* session) const;

 private:
  struct ReadyLight {
    std::shared_ptr<BleDevice> device;
    VersionedLightIdentity identity;
  };
  QList<ReadyLight> readyLights() const;
  std::shared_ptr<SceneViewModel> viewModelFor(const SceneKey& scene) const;
  bool canMove(const SceneModel& scene) const;

  const Services services_;
};

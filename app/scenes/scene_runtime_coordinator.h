#pragma once

#include <QObject>

#include "scene_intent_executor.h"
#include "scene_runtime_changes.h"
#include "tasks.h"

enum class SceneApplyOutcome {
  Applied,
  Refused,    // No light took it.
  Overtaken,  // Something newer was asked for.
};

// Changes the state of the scene runtime, one change after the other. A change that waits for its
// lights goes on as soon as something newer is asked for: a slow light holds up nobody, and counts
// as having taken what it was told until it says otherwise.
class SceneRuntimeCoordinator : public QObject {
  Q_OBJECT

 public:
  using MakeIndex = std::function<LightingScopeIndex()>;
  SceneRuntimeCoordinator(SceneIntentExecutor& executor, MakeIndex makeIndex)
      : executor_(executor), makeIndex_(std::move(makeIndex)) {}

  const SceneRuntimeState& state() const { return state_; }
  // Shows a scene on the lights of a scope, or on those of them that are given. It is pending until
  // they have answered.
  QCoro::Task<SceneApplyOutcome> issueIntent(SceneKey scene, LightingScopeKey scope,
                                             std::optional<QSet<LightIdentity>> lights,
                                             SceneWish wish = SceneWish::IsPlayed);
  // Whether the scene moves on its lights. The state says so at once, and takes it back when no
  // light did it.
  QCoro::Task<SceneApplyOutcome> setDynamicPlayback(SceneKey scene, LightingScopeKey scope,
                                                    bool start);

  // What the lights are found with, at the start or when all of a scene's have been away. It counts
  // until somebody wants another.
  void adopt(const std::optional<ActiveSceneSession>& found);

  void releaseLights(const QSet<LightIdentity>& lights);
  void detachLights(const QSet<LightIdentity>& lights);
  // It shows a scene, and is part of it again if the others still do: it moves or rests as they do.
  void attachLight(const VersionedLightIdentity& light, bool moves);
  QCoro::Task<void> forgetScene(SceneKey scene);
  // Lights or rooms are others now.
  void refreshIndex();

 signals:
  // Every change, after the current event.
  void updates(const SceneRuntimeUpdate& update);

 private:
  QCoro::Task<SceneApplyOutcome> apply(PendingSceneIntent intent,
                                       std::optional<QSet<LightIdentity>> only, SceneWish wish,
                                       qint64 request);
  QCoro::Task<SceneApplyOutcome> play(SceneKey scene, LightingScopeKey scope, bool start,
                                      qint64 request);
  QCoro::Task<void> change(std::function<void()> change);
  SceneRuntimeUpdate withNewIndex();

  template <typename T>
  QCoro::Task<T> enqueue(std::function<QCoro::Task<T>(qint64 request)> task);
  QCoro::Task<void> answered(SceneIntentExecutor::Answers answers, qint64 request);
  QCoro::Task<void> followLateAnswer(SceneIntentExecutor::Answer answer, SceneKey scene);

  // Publishes a change and lets the lights of the sessions that it ended come to rest.
  void finish(const SceneRuntimeUpdate& update, const QSet<LightIdentity>& notToStop = {});
  void publish(const SceneRuntimeUpdate& update);
  // Whoever is told to rest is lit, too. Lights that go off together say so one after the other,
  // and some don't say what another app has changed. So all are asked first.
  QCoro::Task<void> letRest(ActiveSceneSession session, QSet<LightIdentity> except);

  SceneIntentExecutor& executor_;
  const MakeIndex makeIndex_;
  LightingScopeIndex index_;
  SceneRuntimeState state_;
  bool isEngaged_ = false;
  SerialQueue queue_;
  qint64 lastRequest_ = 0;
  qint64 lastIntent_ = 0;
  std::optional<Deferred<void>> waiting_;  // Of the change that waits for its lights.
};

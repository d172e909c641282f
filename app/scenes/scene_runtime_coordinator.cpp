/*
 * Runs requests about scenes on lights one after the other and keeps state_, the sessions and
 * intents that cards show. A request enters through enqueue(), which also ends the wait of the one
 * before, so a slow light holds up nobody. Its turn come, it brings commands to the executor,
 * waits in answered() and publishes the new state. Sessions that ended while moving are then
 * stopped by letRest(), except on lights that have the scene from elsewhere. Code that goes on
 * after a wait first checks that the coordinator still exists.
 */
#include "scene_runtime_coordinator.h"

#include <QPointer>

namespace {

using Answer = SceneIntentExecutor::Answer;
using Answers = SceneIntentExecutor::Answers;

// An answer that is still open is no refusal. result() is asked only once there is one.
bool isRefused(const Answer& answer) { return answer.taken.isFinished() && !answer.taken.result(); }

}  // namespace

// ---- Scenes on lights

QCoro::Task<SceneApplyOutcome> SceneRuntimeCoordinator::issueIntent(
    SceneKey scene, LightingScopeKey scope, std::optional<QSet<LightIdentity>> lights,
    SceneWish wish) {
  isEngaged_ = true;
  const PendingSceneIntent intent{scope, scene, ++lastIntent_};
  SceneRuntimeState pending = state_;
  // A scope has one intent at most; the newest replaces the one before.
  pending.pendingIntents.removeIf([&](const auto& other) { return other.scope == scope; });
  pending.pendingIntents << intent;
  // Published before the request has its turn, so that the card reacts at once.
  publish({.state = pending, .ended = {}});
  return enqueue<SceneApplyOutcome>([this, intent, lights, wish](qint64 request) {
    return apply(intent, lights, wish, request);
  });
}

// Everything is passed by value, because the caller's variables may be gone when this continues
// after a wait.
QCoro::Task<SceneApplyOutcome> SceneRuntimeCoordinator::apply(
    PendingSceneIntent intent, std::optional<QSet<LightIdentity>> only, SceneWish wish,
    qint64 request) {
  const QPointer self(this);
  // Scopes may have changed while the request stood in the queue. Sessions that this concerns end
  // before the new scene goes out.
  finish(withNewIndex());
  const auto settle = [this, intent](SceneApplyOutcome outcome) {
    publish({.state = clearPendingIntent(state_, intent), .ended = {}});
    return outcome;
  };
  // lastIntent_ counts across all scopes: if 5 was issued while 4 still waited, 4 sends nothing.
  if (intent.intentId != lastIntent_) co_return settle(SceneApplyOutcome::Overtaken);

  const LightingScope* scope = index_.find(intent.scope);
  QSet<LightIdentity> lights = scope ? scope->members : QSet<LightIdentity>();
  if (only) lights.intersect(*only);
  const bool plays = executor_.playsByItself(intent.scene);
  const Answers answers = executor_.applyScene(intent.scene, lights, wish);
  co_await answered(answers, request);
  if (!self) co_return SceneApplyOutcome::Overtaken;
  // Asked again, because the wait also ends when a newer request comes in.
  if (intent.intentId != lastIntent_) co_return settle(SceneApplyOutcome::Overtaken);

  QSet<VersionedLightIdentity> members;
  QSet<LightIdentity> shining;
  for (const Answer& answer : answers) {
    if (isRefused(answer)) continue;
    // Lights that haven't answered are counted in for now. followLateAnswer() takes them out again
    // if they refuse.
    members << answer.light;
    shining << answer.light.light();
    if (!answer.taken.isFinished()) spawn(followLateAnswer(answer, intent.scene), "[SceneRuntime]");
  }
  // Also the way out when the scope is unknown or holds none of the wanted lights.
  if (members.isEmpty()) co_return settle(SceneApplyOutcome::Refused);
  const auto status = plays ? ScenePlaybackStatus::DynamicPlaying : ScenePlaybackStatus::Active;
  // Intent and session change in one step. Published one by one, there would be a moment with
  // neither, and the card would flicker to inactive. The lights in shining already have the new
  // scene, so ending an older session mustn't stop them.
  finish(activateSceneSession(clearPendingIntent(state_, intent), index_,
                              {intent.scope, intent.scene, status, members, intent.intentId}),
         shining);
  co_return SceneApplyOutcome::Applied;
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeCoordinator::setDynamicPlayback(SceneKey scene,
                                                                           LightingScopeKey scope,
                                                                           bool start) {
  isEngaged_ = true;
  return enqueue<SceneApplyOutcome>(
      [this, scene, scope, start](qint64 request) { return play(scene, scope, start, request); });
}

QCoro::Task<SceneApplyOutcome> SceneRuntimeCoordinator::play(SceneKey scene, LightingScopeKey scope,
                                                             bool start, qint64 request) {
  const QPointer self(this);
  // Points into state_, which publish() replaces. It must not be used after that, so what is
  // needed later is copied into moved.
  const ActiveSceneSession* session = state_.sessionOn(scope);
  if (!session || session->scene() != scene) co_return SceneApplyOutcome::Overtaken;
  const bool moved = session->status() == ScenePlaybackStatus::DynamicPlaying;
  const Answers answers = executor_.setScenePlayback(start, scene, session->members());
  if (answers.isEmpty()) co_return SceneApplyOutcome::Refused;
  // Shown before the lights have answered, and taken back below if all of them refuse.
  publish(applyDynamicPlaybackChange(state_, scope, scene, start));
  co_await answered(answers, request);
  if (!self) co_return SceneApplyOutcome::Overtaken;
  // One light that took it, or hasn't answered yet, is enough.
  if (!std::all_of(answers.begin(), answers.end(), isRefused)) co_return SceneApplyOutcome::Applied;
  // Goes back to what was shown before, not simply to the opposite of start. If the scope has
  // another scene by now, nothing changes.
  publish(applyDynamicPlaybackChange(state_, scope, scene, moved));
  co_return SceneApplyOutcome::Refused;
}

// ---- What happens to lights and scenes elsewhere

void SceneRuntimeCoordinator::adopt(const std::optional<ActiveSceneSession>& found) {
  // A session found on the lights counts only until something has been asked for here; it must not
  // overwrite a newer choice.
  if (isEngaged_) return;
  index_ = makeIndex_();
  SceneRuntimeState state;
  if (found) state.sessions << *found;
  publish({.state = state, .ended = {}});
}

void SceneRuntimeCoordinator::releaseLights(const QSet<LightIdentity>& lights) {
  isEngaged_ = true;
  // The lights are also passed as those not to stop: they show something else by now, which a stop
  // meant for the old scene could disturb.
  spawn(change([this, lights] { finish(::releaseLights(state_, index_, lights), lights); }),
        "[SceneRuntime]");
}

void SceneRuntimeCoordinator::detachLights(const QSet<LightIdentity>& lights) {
  const auto detach = [this, lights] {
    const SceneRuntimeUpdate update = ::detachLights(state_, lights);
    finish(update);
    // When the last session is gone and no intent is left, adopt() may take over again what the
    // lights show.
    if (!update.ended.isEmpty() && state_ == SceneRuntimeState()) isEngaged_ = false;
  };
  spawn(change(detach), "[SceneRuntime]");
}

void SceneRuntimeCoordinator::attachLight(const VersionedLightIdentity& light, bool moves) {
  const auto attach = [this, light, moves] {
    SceneRuntimeState state = state_;
    for (ActiveSceneSession& session : state.sessions) {
      const LightingScope* scope = index_.find(session.scope());
      const bool isInScope = scope && scope->members.contains(light.light());
      // A light joins only when it belongs to the scope and still shows this very scene, as it may
      // have been given another while it was away.
      if (!isInScope || !executor_.isShownOn(light, session.scene())) continue;
      session = session.with(session.members() + QSet{light});
      const bool shouldMove = session.status() == ScenePlaybackStatus::DynamicPlaying;
      // Brings the newcomer in line with the session, and sends nothing when it already is.
      if (shouldMove != moves) executor_.setScenePlayback(shouldMove, session.scene(), {light});
    }
    publish({.state = state, .ended = {}});
  };
  spawn(change(attach), "[SceneRuntime]");
}

void SceneRuntimeCoordinator::refreshIndex() {
  spawn(change([this] { finish(withNewIndex()); }), "[SceneRuntime]");
}

QCoro::Task<void> SceneRuntimeCoordinator::forgetScene(SceneKey scene) {
  isEngaged_ = true;
  return change([this, scene] {
    const SceneRuntimeUpdate update = removeSceneFromRuntimeState(state_, scene);
    // Not through finish(), which would wait in letRest() before it stops the lights.
    publish(update);
    // At once: nobody knows its colours afterwards.
    for (const ActiveSceneSession& session : update.ended) executor_.stopDynamicPlayback(session);
  });
}

// For changes that need no answer from the lights. They still take their turn, so they never run
// in the middle of another request's step.
QCoro::Task<void> SceneRuntimeCoordinator::change(std::function<void()> change) {
  return enqueue<void>([change](qint64) -> QCoro::Task<void> {
    change();
    co_return;
  });
}

SceneRuntimeUpdate SceneRuntimeCoordinator::withNewIndex() {
  // index_ is replaced right away, so the caller has to publish the result. Otherwise sessions on
  // scopes that are gone would stay in the state.
  const LightingScopeIndex old = std::exchange(index_, makeIndex_());
  return reduceScopeChange(state_, old, index_);
}

// ---- One after the other

template <typename T>
QCoro::Task<T> SceneRuntimeCoordinator::enqueue(std::function<QCoro::Task<T>(qint64)> task) {
  // The number goes up before the wait is ended. If request 7 waits in answered(), this makes 8
  // the newest and wakes 7, which finishes and lets 8 begin.
  const qint64 request = ++lastRequest_;
  if (waiting_) waiting_->complete();
  // The queue may reach the task after the coordinator is gone, so it holds only a QPointer and
  // gives up.
  return queue_.run<T>([self = QPointer(this), task, request]() -> QCoro::Task<T> {
    if (!self) throw GivenUpError("The application ends");
    return task(request);
  });
}

// Ends with the last answer, or with a newer request.
QCoro::Task<void> SceneRuntimeCoordinator::answered(Answers answers, qint64 request) {
  // A newer request is already in the queue, and its call to end the wait has passed. Waiting now
  // would hold it up until the last light has answered.
  if (request != lastRequest_) co_return;
  Deferred<void> done;
  waiting_ = done;
  // Captures nothing and takes parameters instead, since these live as long as the coroutine,
  // unlike the captures of a lambda that is gone.
  const auto waitForAll = [](Answers answers, Deferred<void> done) -> QCoro::Task<void> {
    for (const Answer& answer : answers) co_await answer.taken;
    done.complete();
  };
  spawn(waitForAll(answers, done), "[SceneRuntime]");
  co_await done.future();
}

// A light that refuses after all is no longer part of the scene.
QCoro::Task<void> SceneRuntimeCoordinator::followLateAnswer(Answer answer, SceneKey scene) {
  const QPointer self(this);
  const bool taken = co_await answer.taken;
  // The light may have got the scene in another way since, and then it stays in the session.
  if (self && !taken && !executor_.isShownOn(answer.light, scene)) {
    detachLights({answer.light.light()});
  }
}

void SceneRuntimeCoordinator::finish(const SceneRuntimeUpdate& update,
                                     const QSet<LightIdentity>& notToStop) {
  publish(update);
  for (const ActiveSceneSession& session : update.ended) {
    // A session that stood still has no movement to stop.
    if (session.status() != ScenePlaybackStatus::DynamicPlaying) continue;
    spawn(letRest(session, notToStop), "[SceneRuntime]");
  }
}

QCoro::Task<void> SceneRuntimeCoordinator::letRest(ActiveSceneSession session,
                                                   QSet<LightIdentity> except) {
  const QPointer self(this);
  // The stop waits until the executor is done with this session, and by then the state may be
  // another. That is why the exceptions are gathered only afterwards.
  co_await executor_.hearOut(session);
  if (!self) co_return;
  // Somebody may have chosen it again.
  for (const ActiveSceneSession& other : std::as_const(state_.sessions)) {
    if (other.scene() != session.scene()) continue;
    for (const VersionedLightIdentity& member : other.members()) except << member.light();
  }
  for (const PendingSceneIntent& intent : std::as_const(state_.pendingIntents)) {
    const LightingScope* const scope = index_.find(intent.scope);
    // Which lights will take the pending scene isn't known yet, so all of its scope are spared.
    if (scope && intent.scene == session.scene()) except += scope->members;
  }
  executor_.stopDynamicPlayback(session, except);
}

void SceneRuntimeCoordinator::publish(const SceneRuntimeUpdate& update) {
  // Ended sessions are news even when the state is equal, because listeners learn of them only
  // here.
  const bool isNews = update.state != state_ || !update.ended.isEmpty();
  state_ = update.state;
  // The update is captured by copy: by the time the signal goes out, state_ may have moved on.
  if (isNews) soon(this, [this, update] { emit updates(update); });
}

#include "moc_scene_runtime_coordinator.cpp"

/*
 * Derives what a scene's card shows from the session and the pending intent on a scope, and from
 * that what a tap does. An intent outweighs the session, so cards follow the person's choice
 * before the lights have answered. Nothing here changes the state.
 */
#include "scene_play_control.h"

ScenePlaybackStatus sessionStatusFor(const SceneRuntimeState& state, const LightingScopeKey& scope,
                                     const SceneKey& scene) {
  // A session of another scene on the same scope counts as Idle for this one.
  const ActiveSceneSession* session = state.sessionOn(scope);
  return session && session->scene() == scene ? session->status() : ScenePlaybackStatus::Idle;
}

SceneCardPlayState scenePlayState(const SceneRuntimeState& state, const LightingScopeKey& scope,
                                  const SceneKey& scene) {
  const PendingSceneIntent* pending = state.intentFor(scope);
  // Another scene is on its way, so this one is inactive at once, even while its session still
  // runs.
  if (pending && pending->scene != scene) return SceneCardPlayState::Inactive;
  switch (sessionStatusFor(state, scope, scene)) {
    case ScenePlaybackStatus::DynamicPlaying:
      return SceneCardPlayState::DynamicPalette;
    case ScenePlaybackStatus::Active:
      return SceneCardPlayState::Static;
    case ScenePlaybackStatus::Idle:
      break;
  }
  // Chosen but not yet confirmed by a session: the card shows the scene as still until the lights
  // have answered.
  return pending ? SceneCardPlayState::Static : SceneCardPlayState::Inactive;
}

SceneCardStatus sceneCardStatus(const SceneRefreshEvaluation& evaluation, bool editing,
                                const SceneRuntimeState& state, const LightingScopeKey& scope,
                                const SceneKey& scene) {
  // Only playable is passed on; playState stays Inactive, so a running scene doesn't show as such
  // either.
  if (editing) return {.playable = evaluation.playable};
  const PendingSceneIntent* pending = state.intentFor(scope);
  const SceneCardPlayState playState = scenePlayState(state, scope, scene);
  return {
      .playState = playState,
      .current = pending && pending->scene == scene,
      .playable = evaluation.playable,
      .dynamicPlayable = playState != SceneCardPlayState::Inactive && evaluation.dynamicPlayable};
}

ScenePlayAction decideScenePlayAction(bool autoPlay, bool dynamicPlayable,
                                      SceneCardPlayState playState) {
  switch (playState) {
    case SceneCardPlayState::DynamicPalette:
      // Those that moved may be gone.
      return dynamicPlayable ? ScenePlayAction::StopDynamic : ScenePlayAction::Apply;
    case SceneCardPlayState::Static:
      return dynamicPlayable ? ScenePlayAction::StartDynamic : ScenePlayAction::Apply;
    case SceneCardPlayState::Inactive:
      break;
  }
  // An inactive scene has to be applied in any case. autoPlay only adds the movement, and only
  // where some light can move.
  return autoPlay && dynamicPlayable ? ScenePlayAction::ApplyAndPlay : ScenePlayAction::Apply;
}

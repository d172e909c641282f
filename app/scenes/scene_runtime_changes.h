#pragma once

#include "scene_runtime_state.h"

// How the state of the scene runtime changes. Each takes the state and answers with the new one and
// the sessions that it ended.

// A light shows one scene at a time: a new session ends all that share a light with its scope.
SceneRuntimeUpdate activateSceneSession(const SceneRuntimeState& state,
                                        const LightingScopeIndex& index,
                                        const ActiveSceneSession& session);

// They show something else by now. Ends every session on a scope that holds one of them.
SceneRuntimeUpdate releaseLights(const SceneRuntimeState& state, const LightingScopeIndex& index,
                                 const QSet<LightIdentity>& lights);

// They can't be reached. Their sessions go on with the others.
SceneRuntimeUpdate detachLights(const SceneRuntimeState& state, const QSet<LightIdentity>& lights);

// Ends the sessions that concern a light which came to a scope or left one.
SceneRuntimeUpdate reduceScopeChange(const SceneRuntimeState& state, const LightingScopeIndex& old,
                                     const LightingScopeIndex& current);

SceneRuntimeUpdate removeSceneFromRuntimeState(const SceneRuntimeState& state,
                                               const SceneKey& scene);

// Nothing changes unless the scope shows this scene.
SceneRuntimeUpdate applyDynamicPlaybackChange(const SceneRuntimeState& state,
                                              const LightingScopeKey& scope, const SceneKey& scene,
                                              bool start);

// A newer intent for the scope stays.
SceneRuntimeState clearPendingIntent(SceneRuntimeState state, const PendingSceneIntent& intent);

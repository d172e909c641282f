#pragma once

#include "scene_runtime_state.h"

// What a scene's card shows of it, and what a tap on the card does.

// What the lights that are ready could do with a scene.
struct SceneRefreshEvaluation {
  bool playable = false;         // Some can show it.
  bool dynamicPlayable = false;  // Some can move through its colours.

  bool operator==(const SceneRefreshEvaluation&) const = default;
};

// Static: the lights show it, still. DynamicPalette: they move through its colours.
enum class SceneCardPlayState { Inactive, Static, DynamicPalette };

struct SceneCardStatus {
  SceneCardPlayState playState = SceneCardPlayState::Inactive;
  bool current = false;  // On its way to the lights.
  bool playable = false;
  bool dynamicPlayable = false;

  bool operator==(const SceneCardStatus&) const = default;
};

enum class ScenePlayAction { Apply, ApplyAndPlay, StartDynamic, StopDynamic };

ScenePlaybackStatus sessionStatusFor(const SceneRuntimeState& state, const LightingScopeKey& scope,
                                     const SceneKey& scene);
SceneCardPlayState scenePlayState(const SceneRuntimeState& state, const LightingScopeKey& scope,
                                  const SceneKey& scene);
// While the home page is being edited, its cards don't play.
SceneCardStatus sceneCardStatus(const SceneRefreshEvaluation& evaluation, bool editing,
                                const SceneRuntimeState& state, const LightingScopeKey& scope,
                                const SceneKey& scene);
ScenePlayAction decideScenePlayAction(bool autoPlay, bool dynamicPlayable,
                                      SceneCardPlayState playState);

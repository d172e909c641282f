#pragma once

#include "observable.h"
#include "scene_model.h"

// The one object that a scene's screens and its lights share while it is shown or played.
class SceneViewModel : public QObject {
  Q_OBJECT
  OBSERVABLE(SceneViewModel, SceneModel, scene, setScene)
  OBSERVABLE(SceneViewModel, bool, isPlaying, storePlaying, false)

 public:
  explicit SceneViewModel(SceneModel scene) { setScene(scene); }

  // Only scenes that move: a single colour and a light's built-in program have nothing to play.
  bool isPlayable() const { return scene().isMultiColor(); }
  // Follows what the lights do.
  void setPlayingState(bool playing) {
    if (!playing || isPlayable()) storePlaying(playing);
  }
};

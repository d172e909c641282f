#pragma once

#include <QHash>

#include "scene_view_model.h"

// One view model for each stored scene, so that all screens and lights share it.
class SceneViewModelFactory {
 public:
  // A known scene's view model shows the newer copy from now on. That of a preview is always new.
  std::shared_ptr<SceneViewModel> viewModelFor(const SceneModel& scene);
  // None when nobody has asked for it yet.
  std::shared_ptr<SceneViewModel> cached(int sceneId) const { return cache_.value(sceneId); }
  void evict(int sceneId) { cache_.remove(sceneId); }

 private:
  QHash<int, std::shared_ptr<SceneViewModel>> cache_;
};

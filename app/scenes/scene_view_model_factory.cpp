/*
 * Finds view models by scene id and renews a known one in place, so whoever holds it sees the
 * change.
 */
#include "scene_view_model_factory.h"

#include "log.h"

std::shared_ptr<SceneViewModel> SceneViewModelFactory::viewModelFor(const SceneModel& scene) {
  if (scene.id == SceneModel::previewId) {
    appLog(QStringLiteral("[SceneViewModelFactory] 预览场景不进缓存: ") + scene.name);
    return std::make_shared<SceneViewModel>(scene);
  }
  // An unknown id gets a null entry here, which is filled through the reference.
  std::shared_ptr<SceneViewModel>& known = cache_[scene.id];
  if (known) {
    known->setScene(scene);
  } else {
    known = std::make_shared<SceneViewModel>(scene);
  }
  return known;
}

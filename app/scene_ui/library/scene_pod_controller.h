#pragma once

#include "container.h"
#include "device_preview_service.h"
#include "library_covers.h"
#include "scene_library_repository.h"
#include "scene_runtime_store.h"

// The page of the scene library: which scenes there are, and what becomes of one that a person
// looks at. The lights show it for a try until finishPreview().
class ScenePodController : public PageController {
  Q_OBJECT
  // In the order of the page. Complete from the start; the server may send others later.
  OBSERVABLE(ScenePodController, QList<SceneGroup>, groups, storeGroups)

 public:
  enum class PreviewResult { Cancelled, AppliedOnce, Saved };
  struct Services {
    SceneLibraryRepository& library;
    LibraryCovers& covers;
    DevicePreviewService& previews;
    SceneManager& scenes;
    SceneRuntimeStore& runtime;
  };
  explicit ScenePodController(Services services) : services_(services) {}

  // Of all groups, one after the other.
  QList<LibraryScene> allLibraryScenes() const;

  void applyLibraryPreview(const LibraryScene& scene);
  // Adds the scene to the user's own. None when it could not be saved, or when one is being saved
  // already.
  QCoro::Task<std::optional<SceneModel>> saveTemplateToMyScenes(LibraryScene scene);
  // `saved`: the scene that was kept. The lights show that one from now on.
  void finishPreview(PreviewResult result, const std::optional<SceneModel>& saved = {});

 protected:
  void onInit() override;
  void onClose() override;

 private:
  void showSnapshot(const SceneLibrarySnapshot& snapshot);
  void loadRemainingGroups();
  void loadGroup(const QString& key);
  QCoro::Task<void> revalidateRemoteScenes();

  const Services services_;
  SceneLibrarySource shown_ = SceneLibrarySource::Local;
  bool isPreviewing_ = false;
  bool isAdding_ = false;  // It takes a few seconds at most.
};

#pragma once

#include "clock.h"
#include "library_tile.h"
#include "navigator.h"
#include "notices.h"
#include "scene_pod_controller.h"

// What the page of the scene library shows, and the preview on top of it: the lights show each
// scene that a person looks at, until one is kept or all of it is taken back.
class SceneLibraryView : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  OBSERVABLE(SceneLibraryView, QList<LibrarySection>, sections, storeSections)
  // All scenes, one after the other, as the preview turns through them.
  OBSERVABLE(SceneLibraryView, QList<LibraryTile>, tiles, storeTiles)
  OBSERVABLE(SceneLibraryView, int, current, storeCurrent, -1)  // -1: no preview is open.
  OBSERVABLE(SceneLibraryView, bool, isSaving, storeSaving, false)

 public:
  struct Services {
    Navigator& navigator;
    Notices& notices;
    Clock& clock;
  };
  SceneLibraryView(std::shared_ptr<ScenePodController> pod, Services services);

  Q_INVOKABLE void preview(int place);
  // The colours move on by one place; the lights follow after a moment.
  Q_INVOKABLE void shuffle();
  Q_INVOKABLE void save();
  Q_INVOKABLE void applyOnce();
  Q_INVOKABLE void cancel();
  // As they are now: once a preview is out of sight, what came or was shuffled meanwhile.
  Q_INVOKABLE void showGroups();

 protected:
  void onInit() override;
  void onClose() override;

 private:
  void flush();
  void leave(const QString& result);
  QCoro::Task<void> keep();

  const std::shared_ptr<ScenePodController> pod_;
  const Services services_;
  QList<LibraryScene> scenes_;
  Timer pause_;  // After a shuffle.
};

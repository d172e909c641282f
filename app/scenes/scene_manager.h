#pragma once

#include <QCoroTask>
#include <QObject>

#include "clock.h"
#include "scene_model.h"
#include "scene_thumbnail_cache.h"
#include "scenes_dao.h"
#include "tasks.h"

using SceneList = QList<SceneModel>;

// The scenes that the user keeps, in the user's order. What changes here is in the database before
// anybody hears of it; when it can't be written, nothing changes and the caller gets the
// SqliteError.
class SceneManager : public QObject {
  Q_OBJECT
  OBSERVABLE(SceneManager, SceneList, scenes, storeScenes)

 public:
  SceneManager(AppDatabase& database, SceneThumbnailCache& thumbnails, const Clock& clock);

  // A row that nobody understands stays in the database and out of the list.
  void initialize();

  std::optional<SceneModel> findById(int sceneId) const;

  // Adds a scene behind all others and returns it with its id. Its thumbnail is made of `picture`,
  // a file of any format; a picture that can't be read leaves the scene without one.
  QCoro::Task<SceneModel> createCustomScene(SceneModel scene, QByteArray picture = {});
  // Without a new picture it keeps the old one. A scene that was deleted meanwhile stays deleted.
  QCoro::Task<void> updateScene(SceneModel scene, QByteArray picture = {});
  // `sceneIds` in their new order. Scenes that it leaves out come last.
  void reorderScenes(const QList<int>& sceneIds);
  // Only the scene itself: SceneDeviceBinding::deleteScene also takes it off the lights.
  void deleteScene(int sceneId);

  // For QML: a new address whenever the picture changes. Empty when the scene has none.
  QUrl thumbnailUrl(const SceneModel& scene) const { return thumbnails_.url(scene.iconKey); }

 signals:
  // Also when only its picture has changed.
  void sceneChanged(int sceneId);
  void sceneDeleted(int sceneId);

 private:
  int nextSceneId() const;
  int nextSortOrder() const;
  int indexOf(int sceneId) const;
  void save(const SceneModel& scene, const QByteArray& thumbnail);

  SceneThumbnailCache& thumbnails_;
  const Clock& clock_;
  ScenesDao dao_;
  SerialQueue changes_;
};

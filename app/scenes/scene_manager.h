#pragma once

#include "clock.h"
#include "observable.h"
#include "scene_model.h"
#include "scene_thumbnail_cache.h"
#include "scenes_dao.h"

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
  // What a scene is shown by: the picture it was made from, or that of its preset. Empty: its
  // colours have to do. The address is another one when the picture has changed.
  QUrl pictureOf(const SceneModel& scene) const;

  // Adds a scene behind all others and returns it as it is kept: with its id, its place and five
  // colours. `thumbnail` comes from prepareSceneThumbnail(). Throws std::invalid_argument for what
  // validateScene() refuses.
  SceneModel createCustomScene(SceneModel scene, const QByteArray& thumbnail = {});
  // A copy under another name, with the same picture.
  SceneModel saveSceneAs(const SceneModel& source, const QString& name);
  // The same for a known scene, which without a new thumbnail keeps the one it has. One that was
  // deleted meanwhile stays deleted.
  SceneModel updateScene(SceneModel scene, const QByteArray& thumbnail = {});
  // `sceneIds` in their new order. Scenes that it leaves out come last.
  void reorderScenes(const QList<int>& sceneIds);
  // All of them or none. Lights that show one forget it, too.
  void deleteScenes(const QList<int>& sceneIds);
  void deleteScene(int sceneId) { deleteScenes({sceneId}); }

 signals:
  // Also when only its picture has changed.
  void sceneChanged(int sceneId);
  void sceneDeleted(int sceneId);

 private:
  int indexOf(int sceneId) const;
  void save(const SceneModel& scene, const QByteArray& thumbnail);

  SceneThumbnailCache& thumbnails_;
  const Clock& clock_;
  ScenesDao dao_;
};

#pragma once

#include "app_database.h"

// A scene with its colours, as it is stored.
struct SceneRowBundle {
  db::Scene scene;
  QList<db::SceneColor> colors;
};

class ScenesDao {
 public:
  explicit ScenesDao(AppDatabase& database) : database_(database) {}

  // In the user's order, the colours by position.
  QList<SceneRowBundle> loadAll() const;
  // Replaces all colours the scene had.
  void upsertScene(const SceneRowBundle& bundle);
  void deleteScenes(const QList<int>& sceneIds);
  // Numbers the scenes from 1, in the order given.
  void writeSortOrders(const QList<int>& sceneIds, qint64 now);
  // Of all rows, also those that loadAll() can't make sense of. 0 when there is none.
  int largestId() const;

 private:
  void deleteColors(int sceneId);

  AppDatabase& database_;
};

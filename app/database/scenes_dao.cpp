/*
 * Stores scenes and their colours, which lie in two tables and are joined here by scene id. Each
 * method that writes does so in one Transaction, so an exception halfway leaves the earlier rows
 * in place.
 */
#include "scenes_dao.h"

QList<SceneRowBundle> ScenesDao::loadAll() const {
  QHash<int, QList<db::SceneColor>> colors;
  for (const auto& color : database_.select<db::SceneColor>(QStringLiteral("ORDER BY position"))) {
    colors[color.sceneId].append(color);
  }
  QList<SceneRowBundle> bundles;
  for (const auto& scene : database_.select<db::Scene>(QStringLiteral("ORDER BY sort_order"))) {
    // A scene without colours gets an empty list.
    bundles.append({scene, colors.value(scene.id)});
  }
  return bundles;
}

void ScenesDao::upsertScene(const SceneRowBundle& bundle) {
  Transaction transaction(database_.sqlite());
  database_.upsert(bundle.scene);
  // The old colours must go first, or the new ones would collide with them on scene_id and
  // position.
  deleteColors(bundle.scene.id);
  for (const db::SceneColor& color : bundle.colors) database_.insert(color);
  transaction.commit();
}

void ScenesDao::deleteScenes(const QList<int>& sceneIds) {
  Transaction transaction(database_.sqlite());
  for (const int id : sceneIds) {
    // Colours refer to their scene, so they go before it.
    deleteColors(id);
    database_.sqlite().execute(QStringLiteral("DELETE FROM scenes WHERE id = ?"), {id});
  }
  transaction.commit();
}

void ScenesDao::writeSortOrders(const QList<int>& sceneIds, qint64 now) {
  Transaction transaction(database_.sqlite());
  for (qsizetype i = 0; i < sceneIds.size(); ++i) {
    const auto changes =
        ScenesCompanion().with(&db::Scene::sortOrder, int(i) + 1).with(&db::Scene::updatedAt, now);
    database_.update(changes, QStringLiteral("WHERE id = ?"), {sceneIds[i]});
  }
  transaction.commit();
}

int ScenesDao::largestId() const {
  // max() over no rows still gives one row, holding NULL, which toInt() turns into 0.
  return database_.sqlite().select(QStringLiteral("SELECT max(id) FROM scenes"))[0][0].toInt();
}

void ScenesDao::deleteColors(int sceneId) {
  database_.sqlite().execute(QStringLiteral("DELETE FROM scene_colors WHERE scene_id = ?"),
                             {sceneId});
}

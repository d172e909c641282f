#include "scenes_dao.h"

QList<SceneRowBundle> ScenesDao::loadAll() const {
  QHash<int, QList<db::SceneColor>> colors;
  for (const auto& color : database_.select<db::SceneColor>(QStringLiteral("ORDER BY position"))) {
    colors[color.sceneId].append(color);
  }
  QList<SceneRowBundle> bundles;
  for (const auto& scene : database_.select<db::Scene>(QStringLiteral("ORDER BY sort_order"))) {
    bundles.append({scene, colors.value(scene.id)});
  }
  return bundles;
}

void ScenesDao::upsertScene(const SceneRowBundle& bundle) {
  Transaction transaction(database_.sqlite());
  database_.upsert(bundle.scene);
  deleteColors(bundle.scene.id);
  for (const db::SceneColor& color : bundle.colors) database_.insert(color);
  transaction.commit();
}

void ScenesDao::deleteScene(int sceneId) {
  Transaction transaction(database_.sqlite());
  deleteColors(sceneId);
  database_.sqlite().execute(QStringLiteral("DELETE FROM scenes WHERE id = ?"), {sceneId});
  transaction.commit();
}

void ScenesDao::deleteColors(int sceneId) {
  database_.sqlite().execute(QStringLiteral("DELETE FROM scene_colors WHERE scene_id = ?"),
                             {sceneId});
}

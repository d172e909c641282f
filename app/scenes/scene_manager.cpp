/*
 * Keeps the user's scenes in a list that others can watch and in the database, with their pictures
 * beside them. initialize() fills the list from the table; after that a change is written through
 * dao_ first and published with storeScenes() second, so a write that throws leaves the list as it
 * was. Creating and updating share save(), which marks row and picture with the same time. Signals
 * come last, when the list already shows the change.
 */
#include "scene_manager.h"

#include "log.h"
#include "preset_scenes.h"
#include "scene_rows.h"
#include "scene_rules.h"

namespace {

// Keeps new ids clear of the small numbers by which SceneMemory knows the presets. A largest id of
// 41 gives 100 for the next scene, one of 100 gives 101.
constexpr int firstCustomId = 100;

}  // namespace

SceneManager::SceneManager(AppDatabase& database, SceneThumbnailCache& thumbnails,
                           const Clock& clock)
    : thumbnails_(thumbnails), clock_(clock), dao_(database) {}

void SceneManager::initialize() {
  SceneList loaded;
  QHash<QString, qint64> savedAt;
  // Each row is converted on its own, so that one which throws costs only itself.
  for (const SceneRowBundle& rows : dao_.loadAll()) {
    try {
      loaded << sceneFromRows(rows);
      // save() gave prepare() this same time, which lets the cache match a prepared picture with
      // the row that was really stored.
      savedAt[loaded.last().iconKey] = rows.scene.updatedAt;
    } catch (const std::exception& error) {
      appLog(QStringLiteral("[SceneManager] Left out scene %1: %2")
                 .arg(rows.scene.id)
                 .arg(QString::fromUtf8(error.what())));
    }
  }
  thumbnails_.finishSaving(savedAt);
  storeScenes(loaded);
  appLog(QStringLiteral("[SceneManager] Initialized with %1 scenes").arg(loaded.size()));
}

std::optional<SceneModel> SceneManager::findById(int sceneId) const {
  const int index = indexOf(sceneId);
  return index < 0 ? std::nullopt : std::optional(scenes()[index]);
}

QUrl SceneManager::pictureOf(const SceneModel& scene) const {
  if (scene.sceneType == SceneType::Preset) {
    return QUrl(QStringLiteral("qrc:/qt/qml/Vantrel/scene_ui/kit/images/") +
                presetSceneImageAsset(scene));
  }
  return thumbnails_.url(scene.iconKey);
}

// ---- Changing the list

SceneModel SceneManager::createCustomScene(SceneModel scene, const QByteArray& thumbnail) {
  validateScene(scene);
  // Settles sceneType, on which the icon key below depends. It comes after the check because it
  // can't make up colours for a scene that has none.
  scene = completeScene(scene);
  // Asks the table: a row that isn't in the list keeps its id, too.
  scene.id = std::max(firstCustomId, dao_.largestId() + 1);
  // Behind the largest place, not the count: places 1, 2 and 7 give 8, and an empty list gives 1.
  scene.sortOrder = 1;
  for (const SceneModel& other : scenes()) {
    scene.sortOrder = std::max(scene.sortOrder, other.sortOrder + 1);
  }
  const QString key = QString::number(scene.id);
  scene.iconKey = scene.sceneType == SceneType::Preset ? QString() : key;
  thumbnails_.remove(key);  // Of a scene that had this id before.
  save(scene, thumbnail);
  storeScenes(scenes() << scene);
  appLog(
      QStringLiteral("Added scene: ID=%1, SortOrder=%2, colorTemperature=%3K, activeDeviceIds=%4")
          .arg(scene.id)
          .arg(scene.sortOrder)
          .arg(scene.colorTemperature)
          .arg(scene.activeDeviceIds ? scene.activeDeviceIds->join(u',') : QStringLiteral("null")));
  return scene;
}

// The id, place and icon key of the source don't survive createCustomScene(). The picture is
// therefore read under the old key here and stored again under that of the copy, so that deleting
// one scene leaves the other its picture.
SceneModel SceneManager::saveSceneAs(const SceneModel& source, const QString& name) {
  SceneModel copy = source;
  copy.name = name;
  return createCustomScene(copy, thumbnails_.load(source.iconKey));
}

SceneModel SceneManager::updateScene(SceneModel scene, const QByteArray& thumbnail) {
  validateScene(scene);
  scene = completeScene(scene);
  const int index = indexOf(scene.id);
  // Nothing is written and no signal sent for an id that the list doesn't have.
  if (index < 0) return scene;
  SceneList changed = scenes();
  // The place comes from the list, so an edit that began before a reordering can't undo it.
  scene.sortOrder = changed[index].sortOrder;
  if (scene.sceneType == SceneType::Preset) {
    scene.iconKey.clear();
  } else if (scene.iconKey.isEmpty() || !thumbnail.isEmpty()) {
    scene.iconKey = QString::number(scene.id);
  }
  save(scene, thumbnail);
  changed[index] = scene;
  storeScenes(changed);
  emit sceneChanged(scene.id);
  appLog(QStringLiteral("场景更新成功: %1 (ID: %2)").arg(scene.name).arg(scene.id));
  return scene;
}

// With scenes 7, 8, 9 and the ids 9, 7 the result is 9, 7, 8 with places 1, 2, 3. Scenes left out
// all get the same place behind the others, and the stable sort keeps their order. Ids that the
// list doesn't know have no effect.
void SceneManager::reorderScenes(const QList<int>& sceneIds) {
  SceneList ordered = scenes();
  const auto place = [&](const SceneModel& scene) {
    const qsizetype index = sceneIds.indexOf(scene.id);
    return index < 0 ? sceneIds.size() : index;
  };
  std::stable_sort(ordered.begin(), ordered.end(),
                   [&](const auto& one, const auto& other) { return place(one) < place(other); });
  QList<int> ids;
  for (SceneModel& scene : ordered) {
    ids << scene.id;
    scene.sortOrder = int(ids.size());
  }
  dao_.writeSortOrders(ids, clock_.now().toMSecsSinceEpoch());
  storeScenes(ordered);
}

void SceneManager::deleteScenes(const QList<int>& sceneIds) {
  SceneList rest = scenes(), deleted;
  // Copied before the list changes: names and ids are still needed for the signals and the log.
  for (const int id : sceneIds) {
    const int index = indexOf(id);
    if (index >= 0) deleted << scenes().at(index);
  }
  if (deleted.isEmpty()) return;
  dao_.deleteScenes(sceneIds);
  rest.removeIf([&](const SceneModel& scene) { return sceneIds.contains(scene.id); });
  storeScenes(rest);
  for (const SceneModel& scene : std::as_const(deleted)) {
    thumbnails_.remove(QString::number(scene.id));
    emit sceneDeleted(scene.id);
    appLog(QStringLiteral("场景删除成功: %1 (ID: %2)").arg(scene.name).arg(scene.id));
  }
}

int SceneManager::indexOf(int sceneId) const {
  const SceneList scenes = this->scenes();
  const auto found = std::find_if(scenes.begin(), scenes.end(),
                                  [&](const SceneModel& scene) { return scene.id == sceneId; });
  return found == scenes.end() ? -1 : int(found - scenes.begin());
}

// The new picture takes its place only after the row: whenever the program ends, a scene and its
// picture belong together.
void SceneManager::save(const SceneModel& scene, const QByteArray& thumbnail) {
  // One reading of the clock serves the row and its picture; finishSaving() needs the time that
  // prepare() got.
  const SceneRowBundle rows = toRows(scene, clock_.now());
  // When the picture can't be prepared, the scene is saved all the same, without it.
  const bool hasPicture = !thumbnail.isEmpty() && !scene.iconKey.isEmpty() &&
                          thumbnails_.prepare(scene.iconKey, thumbnail, rows.scene.updatedAt);
  dao_.upsertScene(rows);
  if (hasPicture) thumbnails_.finishSaving({{scene.iconKey, rows.scene.updatedAt}});
}

#include "moc_scene_manager.cpp"

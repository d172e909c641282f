#include "home_scene_controller.h"

#include <QTimer>
#include <algorithm>
#include <limits>

#include "save_or_tell.h"
#include "scene_rules.h"
#include "tasks.h"
#include "translate.h"

// ---- The rows

int HomeSceneController::Tiles::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(tiles_.size());
}

QVariant HomeSceneController::Tiles::data(const QModelIndex& index, int) const {
  return QVariant::fromValue(tiles_.at(index.row()));
}

QList<int> HomeSceneController::Tiles::ids() const {
  QList<int> ids;
  for (const SceneTile& tile : tiles_) ids << tile.id;
  return ids;
}

// ---- What they show

HomeSceneController::HomeSceneController(Services services) : services_(services) {}

void HomeSceneController::onInit() {
  const auto refresh = [this] { refresh_.request(); };
  connect(&services_.scenes, &SceneManager::scenesChanged, this, refresh);
  connect(&services_.scenes, &SceneManager::sceneChanged, this, refresh);
  connect(&services_.runtime, &SceneRuntimeStore::stateChanged, this, refresh);
  connect(this, &HomeSceneController::selectedSceneIdsChanged, this, [this] { checkSelection(); });
  watch_.followAll(services_.devices);
  this->refresh();
}

SceneTile HomeSceneController::tileOf(const SceneModel& scene) const {
  const SceneCardStatus status = services_.runtime.cardStatus(scene, editing_);
  const std::chrono::milliseconds period =
      sceneColorCycleDuration(scene.speed, int(scene.colors.size()));
  return {.id = scene.id,
          .name = translate(scene.name),
          .picture = services_.scenes.pictureOf(scene),
          .colors = scene.orderedColors(),
          .brightness = scene.brightness,
          .period = int(period.count()),
          .shown = status.current || status.playState != SceneCardPlayState::Inactive,
          .moving = status.playState == SceneCardPlayState::DynamicPalette,
          .playable = status.playable,
          .movable = status.dynamicPlayable};
}

void HomeSceneController::refresh() {
  if (isClosed()) return;  // Its services may have gone.
  const SceneList scenes = services_.scenes.scenes();
  QList<SceneTile> tiles;
  for (const SceneModel& scene : scenes.first(std::min<qsizetype>(cardsMade_, scenes.size()))) {
    tiles << tileOf(scene);
  }
  list_.show(tiles);
  QList<int> ids;
  for (const SceneModel& scene : scenes) ids << scene.id;
  const QList<int> before = std::exchange(known_, ids);
  if (!before.isEmpty() && ids.size() > before.size() && !before.contains(ids.last())) {
    storePendingScrollRequest(++scrollRequests_);
  }
  storeCount(int(ids.size()));
  if (opened_ && (editing_ || !ids.contains(*opened_) || canPlay(*opened_))) opened_.reset();
  const auto current = editing_ ? std::nullopt : services_.runtime.currentSceneId();
  storeCurrentRow(int(list_.ids().indexOf(opened_.value_or(current.value_or(-1)))));
  checkSelection();
}

// Cards out of sight don't hold up the first frame: they follow it, a few at a time.
void HomeSceneController::showMore() {
  const bool isMore = cardsMade_ < known_.size();
  cardsMade_ = isMore ? cardsMade_ + 4 : std::numeric_limits<int>::max();
  refresh();
  if (isMore) QTimer::singleShot(0, this, &HomeSceneController::showMore);
}

// A scene that has gone is not chosen any more.
void HomeSceneController::checkSelection() {
  QList<int> chosen = selectedSceneIds();
  chosen.removeIf([this](int id) { return !known_.contains(id); });
  storeSelectedSceneIds(chosen);
  storeAllSelected(!chosen.isEmpty() && chosen.size() == known_.size());
}

void HomeSceneController::clearPendingScrollRequest(int request) {
  if (pendingScrollRequest() == request) storePendingScrollRequest(0);
}

// ---- What a tap does

bool HomeSceneController::canPlay(int sceneId) const {
  const auto scene = services_.scenes.findById(sceneId);
  return scene && services_.runtime.cardStatus(*scene, editing_).playable;
}

void HomeSceneController::toggle(int sceneId) {
  const bool isOpen = opened_ == sceneId;
  opened_.reset();
  if (canPlay(sceneId)) {
    spawn(play(sceneId), "[SceneCard]");
  } else if (!isOpen) {
    opened_ = sceneId;
  }
  refresh();
}

QCoro::Task<void> HomeSceneController::play(int sceneId) {
  const auto alive = keepAlive();
  const SceneApplyOutcome outcome = co_await services_.runtime.toggleScenePlayback(sceneId);
  if (outcome == SceneApplyOutcome::Refused) {
    services_.notices.toast(translate(QStringLiteral("lightRefusedChange")));
  }
}

void HomeSceneController::copyScene(int sceneId, const QString& name) {
  const auto scene = services_.scenes.findById(sceneId);
  if (!scene) return;
  SceneModel copy;
  const QString newName = newSceneName(name, translate(scene->name));
  if (!saveOrTell(services_.notices, "[HomePage]",
                  [&] { copy = services_.scenes.saveSceneAs(*scene, newName); })) {
    return;
  }
  spawn(services_.runtime.makeSceneCurrentOnAllLights(copy.id), "[HomeSceneController]");
  services_.notices.toast(
      translateWithParams(QStringLiteral("sceneSavedToast"), {{QStringLiteral("name"), newName}}));
}

void HomeSceneController::deleteScene(int sceneId) { remove({sceneId}); }

bool HomeSceneController::remove(const QList<int>& sceneIds) {
  if (!saveOrTell(services_.notices, "[HomePage]",
                  [&] { services_.scenes.deleteScenes(sceneIds); })) {
    return false;
  }
  services_.notices.toast(translate(QStringLiteral("sceneDeletedToast")));
  return true;
}

void HomeSceneController::reorder(int from, int to) {
  QList<int> ids = known_;
  ids.move(from, to);
  saveOrTell(services_.notices, "[HomePage]", [&] { services_.scenes.reorderScenes(ids); });
  refresh();  // At once, or the tile would be seen on its way back.
}

QCoro::Task<bool> HomeSceneController::openScenePod() {
  if (services_.devices.connectedDevices().isEmpty()) co_return false;
  const QFuture<QVariant> visit = services_.navigator.push(QStringLiteral("/scene-pod"));
  co_await visit;
  co_return true;
}

// ---- Editing the page

void HomeSceneController::setEditing(bool editing) {
  editing_ = editing;
  if (!editing) clearSelection();
  refresh();
}

void HomeSceneController::toggleSelection(int sceneId) {
  QList<int> chosen = selectedSceneIds();
  if (!chosen.removeOne(sceneId)) chosen << sceneId;
  storeSelectedSceneIds(chosen);
}

void HomeSceneController::toggleSelectAll() {
  storeSelectedSceneIds(allSelected() ? QList<int>() : known_);
}

QStringList HomeSceneController::selectedNames() const {
  QStringList names;
  for (const SceneModel& scene : services_.scenes.scenes()) {
    if (isSelected(scene.id)) names << translate(scene.name);
  }
  return names;
}

bool HomeSceneController::deleteSelectedScenes() {
  const QList<int> chosen = selectedSceneIds();
  if (chosen.isEmpty()) return true;
  if (!remove(chosen)) return false;
  clearSelection();
  return true;
}

#include "moc_home_scene_controller.cpp"

#include "home_scene_controller.h"

#include <algorithm>

#include "color_maths.h"
#include "log.h"
#include "tasks.h"
#include "translate.h"

// ---- The rows

void HomeSceneController::Tiles::show(const QList<SceneTile>& tiles) {
  const auto isWanted = [&](const SceneTile& old) {
    return std::ranges::any_of(tiles, [&](const SceneTile& tile) { return tile.id == old.id; });
  };
  for (int row = int(tiles_.size()) - 1; row >= 0; --row) {
    if (isWanted(tiles_[row])) continue;
    beginRemoveRows({}, row, row);
    tiles_.removeAt(row);
    endRemoveRows();
  }
  for (int row = 0; row < int(tiles.size()); ++row) {
    const auto known = std::find_if(tiles_.begin() + row, tiles_.end(),
                                    [&](const SceneTile& old) { return old.id == tiles[row].id; });
    if (known == tiles_.end()) {
      beginInsertRows({}, row, row);
      tiles_.insert(row, tiles[row]);
      endInsertRows();
      continue;
    }
    const int from = int(known - tiles_.begin());
    if (from != row) {
      beginMoveRows({}, from, from, {}, row);
      tiles_.move(from, row);
      endMoveRows();
    }
    if (tiles_[row] == tiles[row]) continue;
    tiles_[row] = tiles[row];
    emit dataChanged(index(row), index(row));
  }
}

int HomeSceneController::Tiles::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : int(tiles_.size());
}

QVariant HomeSceneController::Tiles::data(const QModelIndex& index, int) const {
  return QVariant::fromValue(tiles_.at(index.row()));
}

// ---- What they show

HomeSceneController::HomeSceneController(Services services) : services_(services) {}

void HomeSceneController::onInit() {
  const auto refresh = [this] { refresh_.request(); };
  connect(&services_.scenes, &SceneManager::scenesChanged, this, refresh);
  connect(&services_.scenes, &SceneManager::sceneChanged, this, refresh);
  connect(&services_.runtime, &SceneRuntimeStore::stateChanged, this, refresh);
  connect(&services_.devices, &DeviceManager::devicesChanged, this, [this] { followLights(); });
  followLights();
  this->refresh();
}

// Which scenes can be played depends on the lights that are there.
void HomeSceneController::followLights() {
  lightWatch_ = std::make_unique<QObject>();
  for (const auto& light : services_.devices.devices()) {
    connect(&services_.status.watchPresence(*light), &DeviceStatus::linkStateChanged,
            lightWatch_.get(), [this] { refresh_.request(); });
  }
  refresh_.request();
}

SceneTile HomeSceneController::tileOf(const SceneModel& scene) const {
  const SceneCardStatus status = services_.runtime.cardStatus(scene, false);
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
  QList<SceneTile> tiles;
  for (const SceneModel& scene : services_.scenes.scenes()) tiles << tileOf(scene);
  list_.show(tiles);
  storeCount(int(tiles.size()));
}

// ---- What a tap does

void HomeSceneController::toggle(int sceneId) { spawn(play(sceneId), "[SceneCard]"); }

QCoro::Task<void> HomeSceneController::play(int sceneId) {
  const auto alive = keepAlive();
  const SceneApplyOutcome outcome = co_await services_.runtime.toggleScenePlayback(sceneId);
  if (outcome == SceneApplyOutcome::Refused) {
    services_.notices.toast(translate(QStringLiteral("lightRefusedChange")));
  }
}

void HomeSceneController::copyScene(int sceneId) {
  const auto scene = services_.scenes.findById(sceneId);
  if (scene) change([&] { services_.scenes.saveSceneAs(*scene, translate(scene->name)); });
}

void HomeSceneController::deleteScene(int sceneId) {
  change([&] { services_.scenes.deleteScene(sceneId); });
}

void HomeSceneController::change(const std::function<void()>& change) {
  try {
    change();
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[HomeSceneController] ") + QString::fromUtf8(error.what()));
    services_.notices.toast(translate(QStringLiteral("changeNotSaved")));
  }
}

#include "moc_home_scene_controller.cpp"

#pragma once

#include "container.h"
#include "lights_watch.h"
#include "navigator.h"
#include "notices.h"
#include "scene_runtime_store.h"
#include "scene_tile.h"
#include "steady_list_model.h"

// The user's scenes on the home page, in the user's order. A tap on one plays it, or opens its card
// when no light can show it; while the page is edited, it chooses the scene.
class HomeSceneController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QAbstractItemModel* scenes READ scenes CONSTANT)
  OBSERVABLE(HomeSceneController, int, count, storeCount, 0)
  // The row of the open card, which leads to what can be done with its scene: of the one that the
  // lights show, unless another was opened. Or -1.
  OBSERVABLE(HomeSceneController, int, currentRow, storeCurrentRow, -1)
  OBSERVABLE(HomeSceneController, QList<int>, selectedSceneIds, storeSelectedSceneIds)
  OBSERVABLE(HomeSceneController, bool, allSelected, storeAllSelected)
  // Above 0, the end of the list wants to be seen: a scene has been added there. A newer request is
  // another number.
  OBSERVABLE(HomeSceneController, int, pendingScrollRequest, storePendingScrollRequest, 0)

 public:
  struct Services {
    SceneManager& scenes;
    SceneRuntimeStore& runtime;
    DeviceManager& devices;
    DeviceStatusService& status;
    Navigator& navigator;
    Notices& notices;
  };
  explicit HomeSceneController(Services services);

  QAbstractItemModel* scenes() { return &list_; }

  Q_INVOKABLE void toggle(int sceneId);
  // A copy under this name, or under the next one when it is the scene's own. The lights show it.
  Q_INVOKABLE void copyScene(int sceneId, const QString& name);
  Q_INVOKABLE void deleteScene(int sceneId);
  // Takes the scene at one place out and puts it in at the other.
  Q_INVOKABLE void reorder(int from, int to);
  Q_INVOKABLE void clearPendingScrollRequest(int request);
  // Ends when the library is left. False: no light is there to try its scenes on.
  QCoro::Task<bool> openScenePod();

  // Scenes don't play while the page is edited. Nothing stays chosen afterwards.
  void setEditing(bool editing);
  QStringList selectedNames() const;
  Q_INVOKABLE bool isSelected(int sceneId) const { return selectedSceneIds().contains(sceneId); }
  Q_INVOKABLE void toggleSelection(int sceneId);
  Q_INVOKABLE void toggleSelectAll();
  void clearSelection() { storeSelectedSceneIds({}); }
  // False when one could not be deleted: it and those behind it are still there.
  bool deleteSelectedScenes();

 protected:
  void onInit() override;
  void onReady() override { showMore(); }

 private:
  class Tiles : public SteadyListModel {
   public:
    void show(const QList<SceneTile>& tiles) { bringInLine(tiles_, tiles, &SceneTile::id); }
    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "tile"}}; }
    QList<int> ids() const;

   private:
    QList<SceneTile> tiles_;
  };

  void refresh();
  void showMore();
  bool canPlay(int sceneId) const;
  SceneTile tileOf(const SceneModel& scene) const;
  QCoro::Task<void> play(int sceneId);
  bool remove(const QList<int>& sceneIds);
  void checkSelection();

  const Services services_;
  Tiles list_;
  QList<int> known_;   // All scenes, also those whose cards are still to come.
  int cardsMade_ = 8;  // As many as the first frame shows.
  bool editing_ = false;
  std::optional<int> opened_;  // A scene that no light can show.
  int scrollRequests_ = 0;
  Coalesced refresh_{[this] { refresh(); }};
  // Which scenes can be played depends on the lights that are there.
  LightsWatch watch_{{.links = &services_.status}, [this] { refresh_.request(); }};
};

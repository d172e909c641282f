#pragma once

#include <QAbstractListModel>

#include "container.h"
#include "notices.h"
#include "scene_runtime_store.h"
#include "scene_tile.h"

// The user's scenes on the home page, in the user's order. A tap on one plays it.
class HomeSceneController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QAbstractItemModel* scenes READ scenes CONSTANT)
  OBSERVABLE(HomeSceneController, int, count, storeCount, 0)

 public:
  struct Services {
    SceneManager& scenes;
    SceneRuntimeStore& runtime;
    DeviceManager& devices;
    DeviceStatusService& status;
    Notices& notices;
  };
  explicit HomeSceneController(Services services);

  QAbstractItemModel* scenes() { return &list_; }

  Q_INVOKABLE void toggle(int sceneId);
  Q_INVOKABLE void copyScene(int sceneId);
  Q_INVOKABLE void deleteScene(int sceneId);

 protected:
  void onInit() override;

 private:
  // Rows that stay the same while others come, go and change.
  class Tiles : public QAbstractListModel {
   public:
    void show(const QList<SceneTile>& tiles);
    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override { return {{Qt::UserRole, "tile"}}; }

   private:
    QList<SceneTile> tiles_;
  };

  void refresh();
  void followLights();
  SceneTile tileOf(const SceneModel& scene) const;
  QCoro::Task<void> play(int sceneId);
  void change(const std::function<void()>& change);

  const Services services_;
  Tiles list_;
  std::unique_ptr<QObject> lightWatch_;
  Coalesced refresh_{[this] { refresh(); }};
};

#pragma once

#include <QtQml/qqml.h>

#include "container.h"
#include "device_manager.h"
#include "home_card.h"
#include "notices.h"
#include "scene_manager.h"

// Which light a home-screen card controls, and with which actions.
class HomeCardEditorController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool hasCard READ hasCard NOTIFY cardChanged)
  Q_PROPERTY(QString deviceName READ deviceName NOTIFY cardChanged)
  Q_PROPERTY(QString deviceImage READ deviceImage NOTIFY cardChanged)
  // One for each slot, as HomeCardAction.
  Q_PROPERTY(QVariantList actions READ actions NOTIFY cardChanged)
  OBSERVABLE(HomeCardEditorController, bool, saving, storeSaving, false)

 public:
  HomeCardEditorController(HomeCardStore store, DeviceManager& devices, SceneManager& scenes,
                           Notices& notices)
      : store_(std::move(store)), devices_(devices), scenes_(scenes), notices_(notices) {}

  bool hasCard() const { return card_.has_value(); }
  QString deviceName() const { return card_ ? card_->deviceName : QString(); }
  QString deviceImage() const { return card_ ? card_->deviceImage : QString(); }
  QVariantList actions() const;

  // Moves an action in front of the one at `to`, or behind all.
  Q_INVOKABLE void reorderActions(int from, int to);
  Q_INVOKABLE void clearActionSlot(int slot);
  Q_INVOKABLE void setPowerAction(int slot, bool on);
  Q_INVOKABLE void setSceneAction(int slot, int sceneId);
  Q_INVOKABLE void chooseLight(const QString& deviceId);
  Q_INVOKABLE void save();

  // To choose from: maps with "id", "name" and "picture".
  Q_INVOKABLE QVariantList lights() const;
  Q_INVOKABLE QVariantList scenes() const;

 signals:
  void cardChanged();
  void saved();

 protected:
  void onInit() override;

 private:
  void setActionSlot(int slot, const HomeCardAction& action);
  QCoro::Task<void> saveCard();
  void tell(const char* message);

  const HomeCardStore store_;
  DeviceManager& devices_;
  SceneManager& scenes_;
  Notices& notices_;
  std::optional<HomeCardConfig> card_;
};

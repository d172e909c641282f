#pragma once

#include <QUrl>

#include "container.h"
#include "device_preview_service.h"
#include "navigator.h"
#include "notices.h"
#include "paired_light_list.h"
#include "scene_draft.h"
#include "scene_runtime_store.h"

// The page on which a person makes a scene of a photo's colours, or changes one of their own. The
// lights show every change at once. Whoever leaves without saving finds them as they were.
class SceneCreationController : public PageController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(bool isEdit READ isEdit CONSTANT)  // Or the scene is a new one.
  Q_PROPERTY(QUrl picture READ picture CONSTANT)
  Q_PROPERTY(QAbstractItemModel* lights READ lights CONSTANT)
  OBSERVABLE(SceneCreationController, QString, name, storeName)
  OBSERVABLE(SceneCreationController, QList<QColor>, colors, storeColors)
  OBSERVABLE(SceneCreationController, double, brightnessPercent, storeBrightnessPercent, 100)
  OBSERVABLE(SceneCreationController, int, speed, storeSpeed, 9)
  OBSERVABLE(SceneCreationController, bool, autoPlay, storeAutoPlay, false)
  OBSERVABLE(SceneCreationController, QStringList, checkedDeviceIds, storeCheckedDeviceIds)
  // Grows when the lights get other colours all at once.
  OBSERVABLE(SceneCreationController, int, revision, storeRevision, 0)
  OBSERVABLE(SceneCreationController, bool, hasUnsavedChanges, storeUnsavedChanges, false)
  OBSERVABLE(SceneCreationController, bool, isBusy, storeBusy, false)

 public:
  struct Services {
    DeviceManager& devices;
    DevicePreviewService& previews;
    SceneManager& scenes;
    SceneRuntimeStore& runtime;
    Navigator& navigator;
    Notices& notices;
    LightServices& lightServices;
    QAbstractItemModel* lightCards;  // Of all devices.
  };
  // What the colours were taken from.
  struct Photo {
    QString file;
    QList<SceneColorPoint> colors;
    int colorTemperature = 4000;
  };
  SceneCreationController(Services services, const Photo& photo);
  SceneCreationController(Services services, const SceneModel& scene);

  bool isEdit() const { return scene_.has_value(); }
  QUrl picture() const;
  QAbstractItemModel* lights() { return &lights_; }

  Q_INVOKABLE void rename(const QString& name);
  Q_INVOKABLE void setBrightnessPercent(double percent);
  Q_INVOKABLE void setSpeed(int speed);
  Q_INVOKABLE void setAutoPlay(bool autoPlay);
  Q_INVOKABLE void toggleDeviceChecked(const QString& deviceId, bool checked);
  Q_INVOKABLE void shuffleColors();
  Q_INVOKABLE void resetToSaved();
  // What is picked there becomes part of the scene, for all of its lights. Whoever switches lights
  // there puts them into the scene or takes them out.
  Q_INVOKABLE void openColorPicker(PairedLight* light);
  // What was changed is lost, as the person wants it.
  Q_INVOKABLE void confirmDiscard();
  // These two end the page once they have worked.
  Q_INVOKABLE void save();
  Q_INVOKABLE void deleteScene();

 protected:
  void onInit() override;
  void onReady() override;
  void onClose() override;

 private:
  SceneCreationController(Services services, const SceneDraft& draft);

  std::optional<QStringList> chosenLights() const;
  SceneModel editedScene() const;
  void show();
  void applyPreview();
  QCoro::Task<void> colorLight(std::shared_ptr<BleDevice> light);
  void followSwitches(const QObject& watch);
  void beginFromSaved();
  QCoro::Task<void> keep(SceneModel scene);
  void showSaved(const SceneModel& scene);
  void leave();

  const Services services_;
  FittingLights lights_;  // Switches and sockets take part in no scene.
  QString photoFile_;
  std::optional<SceneModel> scene_;  // As it is kept. None: it is a new one.
  SceneEditSession session_;
  const QSet<QString> firstLights_;  // Those that were in the scene when it was opened.
  bool isDone_ = false;              // Saved or deleted: the lights need no restoring.
  bool isSavedInPicker_ = false;
};

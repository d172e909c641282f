#pragma once

#include "area_manager.h"
#include "scene_global_controller.h"

// One room: its name, and its lights as one. Without an id it is none yet.
class AreaLights : public SceneGlobalController {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Comes with its page")
  Q_PROPERTY(QString areaId READ areaId CONSTANT)
  OBSERVABLE(AreaLights, QString, name, storeName)
  OBSERVABLE(AreaLights, QString, picture, storePicture)
  // "off", "phone" or "device": who listens to the music.
  OBSERVABLE(AreaLights, QString, rhythmMode, storeRhythmMode, QStringLiteral("off"))

 public:
  struct Services {
    AreaManager& areas;
    DeviceManager& devices;
    DeviceStatusService& status;
  };
  AreaLights(Services services, const QString& areaId);

  const QString& areaId() const { return areaId_; }
  // In the user's order.
  DeviceList members() const;

 signals:
  void membersChanged();

 protected:
  void onInit() override;

 private:
  void refreshArea();

  const Services services_;
  const QString areaId_;
};

// The picture for what a room is: the newest names of the kinds, or those of before.
QString areaIconForKey(const QString& iconKey);

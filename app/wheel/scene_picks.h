#pragma once

#include "device_manager.h"

// What was picked for a light, and the colour of the scene on which its pin lay before.
struct ScenePick {
  std::shared_ptr<BleDevice> light;
  QList<SceneColorPoint> colors;  // As many as the light shows: five or one.
  SceneColorPoint before;
};

// The colours of a scene that takes over what was picked for some of its lights, the last one last.
// What others of `lights` show as well stays.
QList<SceneColorPoint> sceneColorsWith(QList<ScenePick> picks, SceneModel scene,
                                       const DeviceList& lights);

// Knows the lights that a person colours while a scene is changed.
class ScenePicks : public QObject {
  Q_OBJECT

 public:
  ScenePicks(DeviceManager& devices, LightServices& services);

  // Nothing is picked yet, and each light's pin lies on its colour of this scene.
  void begin(const SceneModel& scene);
  const SceneModel& scene() const { return scene_; }
  // It has shown the scene, until somebody coloured it.
  bool hasBegunWith(const BleDevice& light) const { return shownOn_.contains(light.deviceId()); }
  // What the wheel shows of a light.
  ScenePick pick(const std::shared_ptr<BleDevice>& light,
                 const QList<SceneColorPoint>& colors) const {
    return {light, colors, before_.value(light->deviceId())};
  }
  // What the lights show by now. Who was switched off again shows nothing; one that was lost still
  // counts.
  QList<ScenePick> picks(const SceneModel& scene) const;

 private:
  DeviceManager& devices_;
  LightServices& services_;
  SceneModel scene_;
  QSet<QString> shownOn_;
  DeviceList colored_;                          // The last one last.
  QHash<QString, QList<XyPoint>> shownBefore_;  // Until they were coloured.
  QHash<QString, SceneColorPoint> before_;
};

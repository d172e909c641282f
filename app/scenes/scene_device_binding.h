#pragma once

#include "device_manager.h"
#include "scene_runtime_store.h"

// What concerns scenes and lights alike.
class SceneDeviceBinding {
 public:
  SceneDeviceBinding(SceneManager& scenes, DeviceManager& devices, DeviceStatusService& status,
                     SceneRuntimeStore& runtime)
      : scenes_(scenes), devices_(devices), status_(status), runtime_(runtime) {}

  DeviceList readyDevices() const;
  // Gone from the list, from the database and from all lights. Throws SqliteError when it can't be
  // deleted; then all is as before.
  void deleteScene(int sceneId);

 private:
  SceneManager& scenes_;
  DeviceManager& devices_;
  DeviceStatusService& status_;
  SceneRuntimeStore& runtime_;
};

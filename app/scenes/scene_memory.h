#pragma once

#include "lights_watch.h"
#include "preset_scenes.h"
#include "scene_manager.h"
#include "scene_view_model_factory.h"
#include "turns.h"

class Preferences;

// Remembers for the next start which scene each light is in. The light itself tells only that it is
// in one, and of those that it knows by number not even the colours.
class SceneMemory {
 public:
  struct Services {
    Preferences& preferences;
    DeviceManager& devices;
    SceneManager& scenes;
    SceneViewModelFactory& viewModels;
    ColorToColorPoint colorToColorPoint;
  };
  explicit SceneMemory(Services services);

  // A preview has no id. One of the lights' own scenes is known by its number, which no id has.
  static int numberOf(const SceneModel& scene);
  std::shared_ptr<SceneViewModel> sceneWith(int number);

 private:
  void refresh();

  const Services services_;
  Coalesced refresh_{[this] { refresh(); }};
  LightsWatch watch_{{.look = {&BleDevice::hasToldLookChanged, &BleDevice::currentSceneChanged}},
                     [this] { refresh_.request(); }};
};

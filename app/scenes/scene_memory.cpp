/*
 * Notes in the preferences, as "deviceId=number", which scene each light shows, and gives a light
 * without a scene the noted one back. Changes in the lights reach refresh() through watch_ and
 * refresh_. numberOf() and sceneWith() are each other's reverse and have to agree on the numbers.
 */
#include "scene_memory.h"

#include "preferences.h"
#include "scene_rules.h"

static const QString kScenes = QStringLiteral("scenes_on_lights");

// As a light is known that was lost for a while. One that was just added has told its look already.
static void remind(BleDevice& light, const std::shared_ptr<SceneViewModel>& scene) {
  light.hear([&](LightLook& look) {
    look.scene = scene;
    // Speed and playing are what the light itself reported; only the scene comes from memory.
    if (light.hasToldLook()) {
      look.hearScene(look.sceneSpeed, look.scenePlaying);
    } else if (!scene->scene().presetId) {
      look.colors = scene->scene().colorsForLight();
    }
  });
}

SceneMemory::SceneMemory(Services services) : services_(std::move(services)) {
  watch_.followAll(services_.devices);
}

int SceneMemory::numberOf(const SceneModel& scene) {
  // A preview of preset 3 gives 3. One without a preset gives 0, which refresh() doesn't note.
  return scene.id == SceneModel::previewId ? scene.presetId.value_or(0) : scene.id;
}

void SceneMemory::refresh() {
  const QStringList known = services_.preferences.texts(kScenes);
  QStringList scenes = known;
  for (const auto& light : services_.devices.devices()) {
    const QString begin = light->deviceId() + QLatin1Char('=');
    const auto scene = light->currentScene();
    if (const QStringList entry = known.filter(begin);
        !scene && !light->lightMode() && !entry.isEmpty()) {
      const auto remembered = sceneWith(entry.first().mid(begin.size()).toInt());
      if (remembered) remind(*light, remembered);
    } else if (light->hasToldLook()) {
      // Only a light that has told its look may replace its entry. Otherwise one that is merely
      // silent would lose what is remembered of it.
      scenes.removeIf([&](const QString& entry) { return entry.startsWith(begin); });
      const int number = scene ? numberOf(scene->scene()) : 0;
      if (number > 0) scenes << begin + QString::number(number);
    }
  }
  // Sorted, so that the order of the lights alone doesn't cause a write.
  scenes.sort();
  if (scenes != known) services_.preferences.set(kScenes, scenes);
}

std::shared_ptr<SceneViewModel> SceneMemory::sceneWith(int number) {
  const auto own = services_.scenes.findById(number);
  if (own) return services_.viewModels.viewModelFor(*own);
  // Kept scenes go first. Preset numbers count from 1: number 1 is presets[0], and text that was
  // no number arrives as 0 and finds nothing.
  const QList<SceneModel> presets = builtInPresetScenes(services_.colorToColorPoint);
  if (number < 1 || number > presets.size()) return nullptr;
  return services_.viewModels.viewModelFor(buildPreviewScene(presets[number - 1]));
}

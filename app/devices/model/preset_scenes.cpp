#include "preset_scenes.h"

#include "translate.h"

namespace {

LibraryScene presetSceneToLibraryScene(const SceneModel& scene) {
  return {.localImageName = presetSceneImageAsset(scene),
          .name = scene.name,
          .colors = scene.colorPointEntries(),
          .brightness = scene.brightness,
          .statedTemperature = scene.colorTemperature,
          .presetId = scene.presetId};
}

}  // namespace

QList<SceneModel> builtInPresetScenes(const ColorToColorPoint& colorToColorPoint) {
  const struct {
    const char* name;
    QColor color;
    double brightness;
  } presets[] = {
      {"Inject Energy", {140, 209, 225}, 1},
      {"Relax and Rest", {251, 185, 65}, 0.56},
      {"Calm Reading", {254, 236, 160}, 1},
      {"Focus Mind", {164, 225, 236}, 1},
      {"Reset", {219, 107, 9}, 0.35},
      {"Night Light", {180, 65, 21}, 0.1},
      {"Bright Cool Light", {211, 242, 244}, 1},
      {"Bright", {254, 219, 151}, 1},
      {"Dimming", {136, 91, 32}, 0.3},
  };
  QList<SceneModel> scenes;
  for (const auto& preset : presets) {
    const int id = int(scenes.size()) + 1;
    scenes.append({.id = id,
                   .name = translate(QString::fromLatin1(preset.name)),
                   .colors = {colorToColorPoint(preset.color).point},
                   .brightness = preset.brightness,
                   .sortOrder = id,
                   .sceneType = SceneType::Preset,
                   .presetId = id});
  }
  return scenes;
}

QList<LibraryScene> presetLibraryScenes(const ColorToColorPoint& colorToColorPoint) {
  QList<LibraryScene> scenes;
  for (const SceneModel& scene : builtInPresetScenes(colorToColorPoint)) {
    scenes.append(presetSceneToLibraryScene(scene));
  }
  return scenes;
}

QString presetSceneImageAsset(const SceneModel& scene) {
  const auto hasPicture = [](int number) { return number >= 1 && number <= 9; };
  const int preset = scene.presetId.value_or(0);
  const int number = hasPicture(preset) ? preset : hasPicture(scene.id) ? scene.id : 1;
  return QStringLiteral("scenes/prescene_%1.svg").arg(number);
}

/*
 * Holds the rules that scenes from the user, the library and the database share. validateScene()
 * refuses, completeScene() repairs, and whoever stores a scene from outside calls them in that
 * order. completeScene() can be repeated without changing its result.
 */
#include "scene_rules.h"

#include <stdexcept>

#include "device_capabilities.h"
#include "translate.h"

namespace {
// For library scenes that name no speed, or one outside 1 to 12.
constexpr int usualSpeed = 9;
}  // namespace

void validateScene(const SceneModel& scene) {
  const auto require = [](bool isRight, const char* text) {
    if (!isRight) throw std::invalid_argument(text);
  };
  require(!scene.name.trimmed().isEmpty(), "场景名称不能为空");
  require(!scene.colors.isEmpty(), "颜色列表不能为空");
  // Both ends are allowed. Written as what must hold, so that NaN is refused, too.
  require(scene.brightness >= 0.0001 && scene.brightness <= 1, "亮度值必须在 0.0001 到 1.0 之间");
  require(scene.speed >= 1 && scene.speed <= 12, "播放速度必须在 1 到 12 之间");
}

SceneModel completeScene(SceneModel scene) {
  scene.name = scene.name.trimmed();
  // Returns before the filling below, so a preset keeps its single colour. With two colours the
  // same scene becomes a gradient and loses its presetId.
  if (scene.presetId && scene.colors.size() == 1) {
    scene.sceneType = SceneType::Preset;
    return scene;
  }
  scene.sceneType = SceneType::Gradient;
  scene.presetId.reset();
  // last() needs at least one colour.
  if (scene.colors.isEmpty()) return scene;
  while (scene.colors.size() < kLightColors) scene.colors << scene.colors.last();
  // Cuts what is too many; two colours A, B have become A, B, B, B, B above.
  scene.colors.resize(kLightColors);
  return scene;
}

QString newSceneName(const QString& typed, const QString& offered) {
  const QString name = typed.trimmed();
  return name == offered.trimmed() ? name + QStringLiteral(" 2") : name;
}

SceneModel buildPreviewScene(SceneModel scene) {
  scene = completeScene(scene);
  scene.id = SceneModel::previewId;
  scene.autoPlay = false;
  return scene;
}

SceneModel sceneFromLibrary(const LibraryScene& scene) {
  SceneModel model{.name = translate(scene.name),
                   .colorTemperature = scene.colorTemperature(),
                   .brightness = scene.brightness,
                   .speed = usualSpeed,
                   .autoPlay = scene.autoPlay,
                   .presetId = scene.presetId};
  // A missing speed compares as less than 1, so it is not read and the usual one stays.
  if (scene.speed >= 1 && scene.speed <= 12) model.speed = *scene.speed;
  for (const PickedColor& color : scene.colors) model.colors << color.point;
  return completeScene(model);
}

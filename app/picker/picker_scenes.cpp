// How the colour picker keeps what its wheel shows as a scene.
#include <algorithm>

#include "color_maths.h"
#include "color_picker_controller.h"
#include "log.h"
#include "notices.h"
#include "palette_source.h"
#include "scene_manager.h"
#include "scene_rules.h"
#include "translate.h"

namespace {

constexpr int kUsualKelvin = 4000;
constexpr int kUsualSpeed = 9;

// What nobody has moved stays as the scene has it. A place on the scene's own wheel would mean
// another colour elsewhere.
SceneColorPoint toKeep(const PickedColor& color, const QList<PickedColor>& shown, WheelKind wheel,
                       ColorBridge& colors) {
  const auto untouched = std::ranges::find(shown, color.xy(), &PickedColor::xy);
  if (untouched != shown.end()) return untouched->point;
  return wheel == WheelKind::Standard ? color.point : colors.colorOfXy(color.xy()).point;
}

}  // namespace

// The light may show a scene that the user doesn't keep, such as one that is only tried out. One
// that has left its scene for a colour from here still belongs to it.
void ColorPickerController::followEditedScene(bool clear) {
  int sceneId = picks_.hasBegunWith(*light()) ? picks_.scene().id : 0;
  if (const auto shown = scene()) {
    sceneId = shown->id;
    const auto kept = services_.scenes.findById(sceneId);
    if (sceneId != picks_.scene().id) picks_.begin(kept.value_or(*shown));
  }
  const bool isKept = services_.scenes.findById(sceneId).has_value();
  if (isKept || clear) storeEditedSceneId(isKept ? sceneId : 0);
}

QString ColorPickerController::editedSceneName() const {
  const auto edited = services_.scenes.findById(editedSceneId());
  return edited ? translate(edited->name) : QString();
}

QString ColorPickerController::defaultSceneName() const {
  if (const QString edited = editedSceneName(); !edited.isEmpty()) return edited;
  const auto shown = scene();
  return translate(shown ? shown->name : QStringLiteral("新场景"));
}

QList<SceneColorPoint> ColorPickerController::colorsOnWheel() const {
  QList<SceneColorPoint> colors;
  if (const auto wheel = activeWheelController()) {
    const auto scene = this->scene();
    const auto shown = scene ? scene->colorPointEntries() : QList<PickedColor>();
    const bool isWhite = light()->lightMode() == LightMode::Temperature;
    const auto kelvin = isWhite ? light()->colorTemperature() : std::nullopt;
    for (const PickedColor& color : wheel->palette()->wheelColorPoints()) {
      // A white pin looks as screens show that white, not as it shines.
      colors << (kelvin ? services_.picker.colors.colorOfXy(whiteToXy(*kelvin)).point
                        : toKeep(color, shown, wheel->colors().kind(), services_.picker.colors));
    }
  }
  return colors;
}

QList<SceneColorPoint> ColorPickerController::colorsToSave() const {
  const QList<SceneColorPoint> colors = colorsOnWheel();
  const auto edited = services_.scenes.findById(editedSceneId());
  if (colors.isEmpty() || !(edited || picks_.hasBegunWith(*light()))) return colors;
  const SceneModel scene = edited.value_or(picks_.scene());
  QList<ScenePick> picks = picks_.picks(scene);
  picks.removeIf([&](const ScenePick& pick) {  // A white is not on the wheel.
    return pick.light == light() || pick.light->lightMode() != LightMode::Color;
  });
  picks << picks_.pick(light(), colors);
  return sceneColorsWith(picks, scene, services_.picker.devices.devices());
}

SceneModel ColorPickerController::withWhatIsShown(SceneModel scene, const QStringList& on) const {
  scene.colors = colorsToSave();
  scene.brightness = std::clamp(light()->brightness(), 0.01, 1.0);
  scene.presetId.reset();  // Its colours are no longer those of the lights' own program.
  scene.slotOrder.reset();
  if (scene.activeDeviceIds) {
    *scene.activeDeviceIds << on;
    scene.activeDeviceIds->removeDuplicates();
  }
  return scene;
}

void ColorPickerController::savePickerScene() {
  const auto edited = services_.scenes.findById(editedSceneId());
  if (!edited) return;
  const SceneModel changed = withWhatIsShown(*edited, selectedIds());
  const bool isShown = !services_.isInEditor && services_.isShown(changed.id);
  const bool isSaved = saveScene([&] { return services_.scenes.updateScene(changed); },
                                 QStringLiteral("sceneUpdatedToast"));
  if (!isSaved) return services_.notices.toast(translate(QStringLiteral("sceneSaveFailed")));
  if (isShown) services_.showScene(changed.id);
}

bool ColorPickerController::savePickerSceneAs(const QString& name) {
  const QString newName = newSceneName(name, defaultSceneName());
  const auto edited = services_.scenes.findById(editedSceneId());
  QStringList lit = selectedIds();
  for (const auto& light : services_.picker.devices.devices()) {
    if (isLight(*light) && light->power()) lit << light->deviceId();
  }
  lit.removeDuplicates();
  SceneModel scene = withWhatIsShown(
      edited.value_or(SceneModel{.colorTemperature = kUsualKelvin, .speed = kUsualSpeed}), lit);
  // A light that has left its scene is saved as it shines, whatever was picked for others.
  const auto onWheel = colorsOnWheel();
  const bool hasLeft = !services_.isInEditor && !light()->look().isInScene();
  if (hasLeft && !onWheel.isEmpty()) scene.colors = onWheel;
  const bool isSaved = saveScene([&] { return services_.scenes.saveSceneAs(scene, newName); },
                                 QStringLiteral("sceneSavedToast"));
  if (isSaved && !services_.isInEditor) services_.showScene(editedSceneId());
  return isSaved;
}

bool ColorPickerController::saveScene(const std::function<SceneModel()>& save,
                                      const QString& toast) {
  try {
    const SceneModel saved = save();
    picks_.begin(saved);
    storeEditedSceneId(saved.id);
    services_.notices.toast(
        translateWithParams(toast, {{QStringLiteral("name"), translate(saved.name)}}));
    return true;
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[ColorPickerController] scene not saved: ") +
           QString::fromUtf8(error.what()));
    return false;
  }
}

#include "light_look.h"

#include "device_capabilities.h"

void LightLook::showColors(const QList<PickedColor>& picked) {
  mode = LightMode::Color;
  colors = picked;
  takenScene.reset();
  scenePlaying = false;
}

void LightLook::showTemperature(int kelvin) {
  leaveScene();
  mode = LightMode::Temperature;
  colorTemperature = kelvin;
}

void LightLook::showEffect(const EffectSelection& selection) {
  leaveScene();
  mode = LightMode::Effect;
  effect = selection;
  brightness = selection.brightness / 255.0;
}

void LightLook::showScene(const std::shared_ptr<SceneViewModel>& of, const SceneModel& model,
                          bool playing) {
  mode = LightMode::PreScene;
  scene = of;
  takenScene = model;
  scenePlaying = playing;
  sceneSpeed = model.speed;
  brightness = model.brightness;
  // As the light itself tells them.
  const QList<PickedColor> shown = model.colorsForLight().mid(0, kLightColors);
  if (!shown.isEmpty() && !model.isWhiteProgram()) colors = shown;
}

void LightLook::leaveScene() {
  scene.reset();
  takenScene.reset();
  scenePlaying = false;
}

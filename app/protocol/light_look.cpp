#include "light_look.h"

#include <cmath>

#include "device_capabilities.h"

void LightLook::showColors(const QList<PickedColor>& picked) {
  isCovered = false;
  mode = LightMode::Color;
  colors = picked;
  takenScene.reset();
  scenePlaying = false;
}

void LightLook::showTemperature(int kelvin) {
  leaveScene();
  isCovered = false;
  mode = LightMode::Temperature;
  colorTemperature = kelvin;
}

void LightLook::showEffect(const EffectSelection& selection) {
  leaveScene();
  isCovered = false;
  mode = LightMode::Effect;
  effect = selection;
  brightness = selection.brightness / 255.0;
}

void LightLook::showScene(const std::shared_ptr<SceneViewModel>& of, const SceneModel& model,
                          bool playing) {
  isCovered = false;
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

void LightLook::showWhiteOf(const SceneModel& model, int kelvin) {
  showTemperature(kelvin);
  takenScene = model;
}

void LightLook::leaveScene() {
  scene.reset();
  takenScene.reset();
  scenePlaying = false;
}

void LightLook::hearMode(LightMode told) {
  const bool isWhiteOfScene =
      told == LightMode::Temperature && takenScene && takenScene->isWhiteProgram();
  if (told == mode || isWhiteOfScene) return;
  if (mode == LightMode::PreScene || takenScene) leaveScene();
  mode = told;
  if (told == LightMode::Effect && effect) hearCoarseBrightness(effect->brightness / 255.0);
}

void LightLook::hearColors(const QList<PickedColor>& told) {
  // One that moves is between its colours, and the lights' own programs have colours of their own.
  const bool isProgram = (takenScene && takenScene->presetId) || (scene && scene->scene().presetId);
  const bool isAnother = colors && told != *colors && !scenePlaying && !isProgram;
  if (mode == LightMode::PreScene && isAnother) leaveScene();
  colors = told;
}

void LightLook::hearTemperature(int kelvin) {
  if (mode == LightMode::Temperature && kelvin != colorTemperature) leaveScene();
  colorTemperature = kelvin;
}

void LightLook::hearCoarseBrightness(double told) {
  if (std::abs(told - brightness) > 1 / 254.0) brightness = told;
}

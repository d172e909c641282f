#include "light_look.h"

#include <algorithm>
#include <cmath>

#include "device_capabilities.h"

namespace {

// Lights round what they are told, and show what they can of it.
bool isNear(const PickedColor& one, const PickedColor& other) {
  constexpr double kNear = 0.08;
  const XyPoint step = one.xy() - other.xy();
  return std::abs(step.x) < kNear && std::abs(step.y) < kNear;
}

// A light with fewer colours than it was told, or than it tells, shows the last one on the rest.
bool areNear(const std::optional<QList<PickedColor>>& one,
             const std::optional<QList<PickedColor>>& other) {
  if (!one || !other || one->isEmpty() != other->isEmpty()) return false;
  const qsizetype count = std::max(one->size(), other->size());
  for (qsizetype i = 0; i < count; ++i) {
    if (!isNear(one->value(i, one->last()), other->value(i, other->last()))) return false;
  }
  return true;
}

bool areNear(const std::optional<int>& kelvin, const std::optional<int>& other) {
  return kelvin && other && std::abs(*kelvin - *other) < 100;
}

bool areNear(const std::optional<EffectSelection>& one,
             const std::optional<EffectSelection>& other) {
  return one && other && one->effectType == other->effectType && isNear(one->color, other->color);
}

bool haveLikeContent(const LightLook& one, const LightLook& other) {
  if (one.mode != other.mode) return false;
  if (one.mode == LightMode::Temperature) {
    return areNear(one.colorTemperature, other.colorTemperature);
  }
  if (one.mode == LightMode::Effect) return areNear(one.effect, other.effect);
  return one.mode != LightMode::Color || areNear(one.colors, other.colors);
}

}  // namespace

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

// One effect may follow another.
void LightLook::beginEffect() {
  if (mode == LightMode::Effect) return;
  auto before = std::make_shared<LightLook>(*this);
  before->beforeEffect.reset();
  beforeEffect = mode ? before : nullptr;
}

void LightLook::showEffect(const EffectSelection& selection) {
  beginEffect();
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

bool LightLook::isInProgram() const {
  return (takenScene && takenScene->presetId) || (scene && scene->scene().presetId);
}

void LightLook::hearMode(LightMode told) {
  if (isFade(told)) isCovered = false;  // It has begun by itself, whatever it followed.
  const bool isWhiteOfScene =
      told == LightMode::Temperature && takenScene && takenScene->isWhiteProgram();
  if (told == mode || isWhiteOfScene) return;
  if (told == LightMode::Effect) beginEffect();
  // Lights have no name for scenes: without a mode it may have been in one.
  if (!mode || mode == LightMode::PreScene || takenScene) leaveScene();
  if (isFade(told) && !isFade(mode)) modeBeforeFade = mode;
  mode = told;
  if (told == LightMode::Effect && effect) hearCoarseBrightness(effect->brightness / 255.0);
}

void LightLook::hearColors(const QList<PickedColor>& told) {
  // One that moves is between its colours.
  const bool isAnother = colors && told != *colors && !scenePlaying && !isInProgram();
  if (mode == LightMode::PreScene && isAnother) leaveScene();
  colors = told;
}

void LightLook::hearScene(int speed, bool playing) {
  sceneSpeed = std::clamp(speed, 1, 12);
  scenePlaying = playing && !isInProgram();
  // In a scene, a light tells no mode that has a name.
  if (mode || !scene) return;
  SceneModel shown = scene->scene();
  if (!isInProgram()) {
    if (colors != shown.colorsForLight().mid(0, kLightColors)) return;
    shown.speed = sceneSpeed;
  }
  const double dimmed = brightness;
  showScene(scene, shown, scenePlaying);
  brightness = dimmed;
}

void LightLook::hearTemperature(int kelvin) {
  if (mode == LightMode::Temperature && kelvin != colorTemperature) leaveScene();
  colorTemperature = kelvin;
}

void LightLook::hearCoarseBrightness(double told) {
  if (std::abs(told - brightness) > 1 / 254.0) brightness = told;
}

LightLook LightLook::withoutEffect() const {
  if (beforeEffect) return *beforeEffect;
  LightLook still = *this;
  still.mode = LightMode::Color;
  if (!colors && effect) still.colors = QList<PickedColor>(kLightColors, effect->color);
  return still;
}

bool LightLook::isLike(const LightLook& other) const {
  return power == other.power && std::abs(brightness - other.brightness) < 0.02 && showsLike(other);
}

bool LightLook::showsLike(const LightLook& other) const {
  return takenScene.has_value() == other.takenScene.has_value() && haveLikeContent(*this, other);
}

bool LightLook::mayStillBe(const LightLook& left, bool isSure) const {
  if (!isSure && (!mode || mode == LightMode::Color || mode == left.mode)) return true;
  return haveLikeContent(*this, left) || (!mode && left.mode == LightMode::PreScene);
}

bool LightLook::isAfterPowerCut(const PowerOnSettings& settings) const {
  if (!power || settings.option == PowerOnOption::LastUsed) return false;
  const bool isColor = settings.option == PowerOnOption::Custom;
  return mode == (isColor ? LightMode::Color : LightMode::Temperature) &&
         std::abs(brightness - settings.brightness / 255.0) < 0.02;
}

bool LightLook::mayOnlyTellItsCover(CommandType told, const LightLook& next) const {
  if (!isCovered || !power) return false;
  return told == CommandType::Color || told == CommandType::Brightness ||
         (told == CommandType::CurrentMode && next.mode == LightMode::Color);
}

std::optional<LightMode> modeChosenBy(const LookChange& change) {
  LightLook blank;
  change(blank);
  return blank.mode;
}

bool onlyDims(const LookChange& change) {
  LightLook blank{.brightness = -1};
  change(blank);
  return !blank.mode && blank.brightness >= 0;
}

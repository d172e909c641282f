#include "light_state_snapshot.h"

#include "command_requests.h"
#include "light_session.h"
#include "log.h"

namespace {

// What the light is told first. One that has not told its mode, or whose program is over, shows
// what is known of it.
std::optional<LightMode> contentOf(const LightLook& look) {
  const auto has = [&look](LightMode mode) {
    switch (mode) {
      case LightMode::Color:
        return look.colors && !look.colors->isEmpty();
      case LightMode::Temperature:
        return look.colorTemperature.has_value();
      case LightMode::PreScene:
        return look.takenScene.has_value();
      case LightMode::Effect:
        return look.effect.has_value();
      default:
        return false;
    }
  };
  const auto shown = isFade(look.mode) ? look.modeBeforeFade : look.mode;
  if (shown && has(*shown)) return shown;
  for (const LightMode mode : {LightMode::PreScene, LightMode::Color, LightMode::Temperature}) {
    if (has(mode)) return mode;
  }
  return std::nullopt;
}

// Each step answers whether the light was told.
class Restoration {
 public:
  Restoration(std::shared_ptr<BleDevice> light, LightLook look, SendGuard isValid)
      : light_(std::move(light)), look_(std::move(look)), isValid_(std::move(isValid)) {}

  QCoro::Task<bool> showContent() {
    switch (contentOf(look_).value_or(LightMode::Sleep)) {
      case LightMode::Color:
        return showColors();
      case LightMode::Temperature:
        return showTemperature();
      case LightMode::Effect:
        return showEffect();
      case LightMode::PreScene:
        return showScene();
      default:
        return refuse();
    }
  }

  QCoro::Task<bool> showBrightness() {
    return tell(brightnessRequest(look_.brightness, light_->capabilities().brightnessEncoding()),
                [before = look_.brightness](LightLook& look) { look.brightness = before; });
  }

  QCoro::Task<bool> showPower() {
    if (look_.power && light_->power()) co_return true;
    const LookChange shows = [on = look_.power](LightLook& look) { look.power = on; };
    co_return co_await tell(powerOnOffRequest(look_.power), shows);
  }

 private:
  // With an answer: the program may end right after it.
  QCoro::Task<bool> tell(BlePacket packet, LookChange shows) {
    const LookChange shines = [shows](LightLook& look) {
      look.power = true;  // Whatever it is told, but to switch itself off.
      shows(look);
    };
    const SendOptions options{.guard = isValid_, .shows = shines};
    co_return co_await light_->session().send(packet, options);
  }

  QCoro::Task<bool> showColors() {
    QList<XyPoint> points;
    for (const PickedColor& color : *look_.colors) points << color.xy();
    return tell(colorRequest(points), [before = look_](LightLook& look) {
      look.showColors(*before.colors);
      look.scene = before.scene;
    });
  }

  QCoro::Task<bool> showTemperature() {
    return tell(colorTemperatureRequest(*look_.colorTemperature),
                [before = look_](LightLook& look) {
                  look.showTemperature(*before.colorTemperature);
                  look.takenScene = before.takenScene;
                });
  }

  QCoro::Task<bool> showEffect() {
    return tell(effectRequest(*look_.effect), [before = look_](LightLook& look) {
      look.showEffect(*before.effect);
      look.beforeEffect = before.beforeEffect;
    });
  }

  // As it was: it may have been edited since.
  QCoro::Task<bool> showScene() {
    const bool isSame = look_.scene && look_.scene->scene() == *look_.takenScene;
    const auto scene = isSame ? look_.scene : std::make_shared<SceneViewModel>(*look_.takenScene);
    return light_->applySceneWithResult(
        scene, look_.scenePlaying,
        {.guard = isValid_, .skipControlHook = true, .brightness = look_.brightness});
  }

  static QCoro::Task<bool> refuse() { co_return false; }

  std::shared_ptr<BleDevice> light_;
  LightLook look_;
  SendGuard isValid_;
};

}  // namespace

std::optional<LightStateSnapshot> LightStateSnapshot::take(BleDevice& light,
                                                           DeviceStatusService& status) {
  if (!status.isDeviceReady(light)) return std::nullopt;
  LightLook look = light.look();
  // One that moved before the program started has told its colours and its pace.
  if (!look.mode && look.scenePlaying && look.colors) {
    SceneModel told{.id = SceneModel::previewId,
                    .brightness = look.brightness,
                    .speed = look.sceneSpeed,
                    .sceneType = SceneType::Gradient};
    for (const PickedColor& color : std::as_const(*look.colors)) told.colors << color.point;
    look.takenScene = told;
  }
  if (!contentOf(look)) return std::nullopt;
  if (light.isFading() && look.mode == LightMode::Sleep) look.power = false;
  return LightStateSnapshot{light.deviceId(), look};
}

QCoro::Task<bool> showLook(std::shared_ptr<BleDevice> light, LightLook look, SendGuard guard) {
  light->dropWaiting();  // Or the last try would come after it.
  // It can't be told to show the end of its sunrise again.
  if (look.mode == LightMode::Wakeup) look.showTemperature(kSunriseKelvin);
  Restoration restoration(light, std::move(look), guard);
  for (const auto step :
       {&Restoration::showContent, &Restoration::showBrightness, &Restoration::showPower}) {
    const bool sent = co_await (restoration.*step)();
    if (!sent || (guard && !guard())) co_return false;
  }
  co_return true;
}

QCoro::Task<bool> restoreLightSnapshot(LightStateSnapshot snapshot, DeviceManager& lights,
                                       DeviceStatusService& status, SendGuard guard) {
  const auto underWay = lights.beginRestoration();
  const auto isWanted = [guard] { return !guard || guard(); };
  if (!isWanted()) co_return true;
  const std::shared_ptr<BleDevice> light = lights.findById(snapshot.deviceId);
  if (!light || !status.isDeviceReady(*light)) co_return false;
  // A dark light would have to shine to be told anything, and a sunrise would end.
  const bool isHidden = light->power() && light->taken().isCovered;
  const LightLook shown = light->look();
  const bool fadesOn = isFade(shown.mode) && shown.mode == snapshot.look.mode;
  if ((shown == snapshot.look || fadesOn) && !isHidden) co_return true;
  const auto hasNothingToDo = [light, isWanted] {
    return !isWanted() || light->isBusyWithOwnMusic();
  };
  if (hasNothingToDo()) co_return true;

  const SendGuard isValid = [light, &lights, &status, hasNothingToDo,
                             session = light->sessionEpoch()] {
    return !hasNothingToDo() && session == light->sessionEpoch() && status.isDeviceReady(*light) &&
           lights.findById(light->deviceId()) == light;
  };
  bool isShown = false;
  try {
    isShown = co_await showLook(light, snapshot.look, isValid);
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Restoring %1 failed: %2")
               .arg(light->deviceId(), describe(std::current_exception())));
  }
  co_return isShown || hasNothingToDo();
}

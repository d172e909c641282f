#include "light_state_snapshot.h"

#include "command_requests.h"
#include "light_session.h"
#include "log.h"

namespace {

// What the light is told first. A light that has not told its mode shows what is known of it.
std::optional<LightMode> contentOf(const LightStateSnapshot& shown) {
  const auto has = [&shown](LightMode mode) {
    switch (mode) {
      case LightMode::Color:
        return !shown.colors.isEmpty();
      case LightMode::Temperature:
        return shown.colorTemperature.has_value();
      case LightMode::PreScene:
        return shown.scene != nullptr;
      case LightMode::Effect:
        return shown.effect.has_value();
      default:
        return false;
    }
  };
  if (shown.mode) return has(*shown.mode) ? shown.mode : std::nullopt;
  for (const LightMode mode : {LightMode::Color, LightMode::Temperature, LightMode::PreScene}) {
    if (has(mode)) return mode;
  }
  return std::nullopt;
}

// Each step answers whether the light was told.
class Restoration {
 public:
  Restoration(std::shared_ptr<BleDevice> light, LightStateSnapshot shown, SendGuard isValid)
      : light_(std::move(light)), shown_(std::move(shown)), isValid_(std::move(isValid)) {}

  QCoro::Task<bool> showContent() {
    switch (contentOf(shown_).value_or(LightMode::Sleep)) {
      case LightMode::Color:
        return showColors();
      case LightMode::Temperature:
        return showTemperature();
      case LightMode::Effect:
        return showEffect();
      case LightMode::PreScene:
        return light_->applySceneWithResult(shown_.scene, shown_.isScenePlaying,
                                            {.guard = isValid_, .skipControlHook = true});
      default:
        return refuse();
    }
  }

  QCoro::Task<bool> showBrightness() {
    const bool sent = co_await tell(
        brightnessRequest(shown_.brightness, light_->capabilities().brightnessEncoding()));
    if (sent) light_->storeBrightness(shown_.brightness);
    co_return sent;
  }

  QCoro::Task<bool> showPower() {
    if (shown_.power && light_->power()) co_return true;
    const SendOptions confirmed{.guard = isValid_};
    const bool sent = co_await light_->session().send(powerOnOffRequest(shown_.power), confirmed);
    if (sent) light_->storePower(shown_.power);
    co_return sent;
  }

 private:
  QCoro::Task<bool> tell(BlePacket packet) {
    const SendOptions options{.withoutResponse = true, .guard = isValid_};
    co_return co_await light_->session().send(packet, options);
  }

  QCoro::Task<bool> showColors() {
    QList<XyPoint> points;
    for (const PickedColor& color : shown_.colors) points << color.xy();
    const bool sent = co_await tell(colorRequest(points));
    if (!sent) co_return false;
    light_->storePickedColors(shown_.colors);
    leaveSceneFor(LightMode::Color);
    co_return true;
  }

  QCoro::Task<bool> showTemperature() {
    const bool sent = co_await tell(colorTemperatureRequest(*shown_.colorTemperature));
    if (!sent) co_return false;
    light_->storeColorTemperature(shown_.colorTemperature);
    leaveSceneFor(LightMode::Temperature);
    co_return true;
  }

  QCoro::Task<bool> showEffect() {
    const bool sent = co_await tell(effectRequest(*shown_.effect));
    if (!sent) co_return false;
    light_->storeCurrentEffect(shown_.effect);
    light_->storeEffectSpeed(shown_.effect->speed);
    light_->storeEffectPlayState(shown_.effect->playing ? 1 : 0);
    leaveSceneFor(LightMode::Effect);
    co_return true;
  }

  void leaveSceneFor(LightMode mode) {
    light_->unbindCurrentScene();
    light_->confirmLightMode(mode);
  }

  static QCoro::Task<bool> refuse() { co_return false; }

  std::shared_ptr<BleDevice> light_;
  LightStateSnapshot shown_;
  SendGuard isValid_;
};

}  // namespace

std::optional<LightStateSnapshot> LightStateSnapshot::take(BleDevice& light,
                                                           DeviceStatusService& status) {
  if (!status.isDeviceReady(light)) return std::nullopt;
  const LightStateSnapshot shown{
      .deviceId = light.deviceId(),
      .mode = light.lightMode(),
      .colors = light.pickedColors().value_or(QList<PickedColor>()),
      .colorTemperature = light.colorTemperature(),
      .effect = light.currentEffect(),
      .scene = light.currentScene(),
      .isScenePlaying = light.currentScene() && light.currentScene()->isPlaying(),
      .brightness = light.brightness(),
      .power = light.power()};
  return contentOf(shown) ? std::optional(shown) : std::nullopt;
}

QCoro::Task<bool> restoreLightSnapshot(LightStateSnapshot snapshot, DeviceManager& lights,
                                       DeviceStatusService& status, SendGuard guard) {
  const auto underWay = lights.beginRestoration();
  const auto isWanted = [guard] { return !guard || guard(); };
  if (!isWanted()) co_return true;
  const std::shared_ptr<BleDevice> light = lights.findById(snapshot.deviceId);
  if (!light || !status.isDeviceReady(*light)) co_return false;
  const auto hasNothingToDo = [light, isWanted] {
    return !isWanted() || light->isBusyWithOwnMusic();
  };
  if (hasNothingToDo()) co_return true;

  const SendGuard isValid = [light, &lights, &status, hasNothingToDo,
                             session = light->sessionEpoch()] {
    return !hasNothingToDo() && session == light->sessionEpoch() && status.isDeviceReady(*light) &&
           lights.findById(light->deviceId()) == light;
  };
  Restoration restoration(light, std::move(snapshot), isValid);
  try {
    for (const auto step :
         {&Restoration::showContent, &Restoration::showBrightness, &Restoration::showPower}) {
      const bool sent = co_await (restoration.*step)();
      if (!isValid()) co_return hasNothingToDo();
      if (!sent) co_return false;
    }
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Restoring %1 failed: %2")
               .arg(light->deviceId(), describe(std::current_exception())));
    co_return hasNothingToDo();
  }
  co_return true;
}

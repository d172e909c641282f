// Scenes on one light.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

using namespace std::chrono_literals;

namespace {

bool passes(const SendGuard& guard) { return !guard || guard(); }

bool isAsBright(const BleDevice& light, const SceneModel& scene) {
  constexpr double kStep = 1 / 254.0;
  return std::abs(light.brightness() - scene.brightness) <= kStep;
}

}  // namespace

std::optional<SceneModel> BleDevice::shownScene() const {
  if (takenScene_ || !currentScene()) return takenScene_;
  return currentScene()->scene();
}

void BleDevice::unbindCurrentScene() {
  if (!currentScene()) return;
  appLog(QStringLiteral("[BleDevice] 解绑当前场景: ") + currentScene()->scene().name);
  settle([](LightLook& look) { look.scene.reset(); });
}

QCoro::Task<bool> BleDevice::applySceneWithResult(std::shared_ptr<SceneViewModel> scene,
                                                  bool autoPlay, SceneApplyOptions options) {
  const auto alive = shared_from_this();
  if (!passes(options.guard)) co_return false;
  const SceneModel stored = scene->scene();
  SceneModel model = stored;
  model.brightness = options.brightness.value_or(stored.brightness);
  const LookChange shown = [scene, stored, autoPlay, now = model.brightness](LightLook& look) {
    look.showScene(scene, stored, autoPlay);
    look.brightness = now;
  };
  if (!options.skipControlHook) emit services_.deviceControlHook({deviceId_, shown});
  appLog(QStringLiteral("[BleDevice] applySceneWithResult: %1 autoPlay=%2")
             .arg(model.name, QVariant(autoPlay).toString()));
  dropWaiting();
  if (!hasColors() && !model.isWhiteProgram()) {
    showWhiteOf(model, options);
    co_return true;
  }
  if (!options.again && isShowingScene(model, autoPlay)) {
    learn([&](LightLook& look) { look.scene = scene; });
    co_return true;
  }

  const SendGuard isWanted = newestSceneRequest(options.guard);
  const int request = sceneRequests_;
  const LookChange shownAndOn = andOn(shown);
  std::shared_ptr<void> underWay = wish(options.guard ? shown : shownAndOn);
  const bool isTaken = co_await tellScene(model, autoPlay, isWanted, shownAndOn);
  // Whatever was chosen meanwhile stays.
  const bool isNewest =
      request == sceneRequests_ && currentScene() == scene && lightMode() == LightMode::PreScene;
  underWay.reset();
  if (!isTaken || !isWanted()) {
    if (isNewest && !options.skipControlHook) emit services_.changeRefused(deviceId_);
    co_return false;
  }
  co_return true;
}

QCoro::Task<bool> BleDevice::tellScene(SceneModel scene, bool playing, SendGuard guard,
                                       LookChange shows) {
  const auto alive = shared_from_this();
  try {
    if (scene.sceneType == SceneType::Gradient) {
      co_return co_await sendSceneColors(scene, playing, guard, shows);
    }
    if (scene.presetId) {
      co_return co_await sendPresetSceneProtocol(*scene.presetId, scene.brightness, guard, shows);
    }
    learn(shows);  // There is nothing to tell the light.
    co_return true;
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] applySceneWithResult failed: ") +
           describe(std::current_exception()));
  }
  co_return false;
}

void BleDevice::showWhiteOf(const SceneModel& scene, const SceneApplyOptions& options) {
  const int white = withinTemperatureRange(options.white);
  const bool isShown = !options.again && wishes_ == 0 && power() && !isCovered() &&
                       lightMode() == LightMode::Temperature && colorTemperature() == white;
  const LookChange shown = [scene, white](LightLook& look) { look.showWhiteOf(scene, white); };
  if (isShown) {
    learn(shown);
  } else {
    offer(temperatureWriter_, colorTemperatureRequest(white), shown);
  }
  lightModeConfirmed_ = true;
  if (!isShown || !isAsBright(*this, scene)) showBrightness(scene.brightness);
}

bool BleDevice::isShowingScene(const SceneModel& scene, bool playing) const {
  return wishes_ == 0 && look().isInScene() && !isCovered() && scenePlaying() == playing &&
         takenScene_->id == scene.id && takenScene_->sceneType == scene.sceneType &&
         takenScene_->presetId == scene.presetId && takenScene_->speed == scene.speed &&
         takenScene_->colorPointEntries() == scene.colorPointEntries() && isAsBright(*this, scene);
}

SendGuard BleDevice::newestSceneRequest(SendGuard guard) {
  return [this, guard, request = ++sceneRequests_] {
    return request == sceneRequests_ && passes(guard);
  };
}

QCoro::Task<bool> BleDevice::setCustomScene(SceneModel scene, std::optional<bool> autoPlay,
                                            SendGuard guard) {
  const auto alive = shared_from_this();
  const SendGuard isWanted = newestSceneRequest(guard);
  // A scene that is applied meanwhile must not count as shown already.
  const std::shared_ptr<void> underWay = wish([](LightLook&) {});
  if (currentScene() && currentScene()->scene().id == scene.id) {
    // Another app may have dimmed it, and some lights don't say so by themselves.
    const double known = taken().brightness;
    readBack(CommandType::Brightness);
    co_await session().answerTo(CommandType::Brightness, 500ms);
    const double told = taken().brightness;
    scene.brightness = told == known ? brightness() : told;
  }
  const bool playing = autoPlay.value_or(scene.autoPlay);
  const LookChange shown = andOn([scene, playing](LightLook& look) {
    const bool isBound = look.scene && look.scene->scene().id == scene.id;
    look.showScene(isBound ? look.scene : nullptr, scene, playing);
  });
  const std::shared_ptr<void> shownSoon = wish(shown);
  co_return co_await sendSceneColors(scene, playing, isWanted, shown);
}

QCoro::Task<bool> BleDevice::sendSceneColors(SceneModel scene, bool playing, SendGuard guard,
                                             LookChange shows) {
  const auto alive = shared_from_this();
  appLog(QStringLiteral("setCustomScene: %1 colorLength=%2 speed=%3 autoPlay=%4")
             .arg(scene.name)
             .arg(scene.colors.size())
             .arg(scene.speed)
             .arg(QVariant(playing).toString()));
  QList<XyPoint> colors;
  for (const PickedColor& entry : scene.colorsForLight()) colors << entry.xy();
  if (colors.isEmpty()) throw std::invalid_argument("A scene without colours");
  for (bool isRepeated = false;; isRepeated = true) {
    try {
      co_return co_await sendCustomSceneProtocol(colors, scene.speed, playing, scene.brightness,
                                                 guard, shows);
    } catch (...) {
      // One lost write must not leave a light behind that moves while the others rest. Nor may it
      // undo what somebody has chosen since.
      const bool isMeant = isAuthorized() && look().isInScene() && takenScene_->id == scene.id &&
                           isAsBright(*this, scene) && passes(guard);
      if (isRepeated || !isMeant) throw;
    }
  }
}

QCoro::Task<bool> BleDevice::sendCustomSceneProtocol(QList<XyPoint> colors, int speed, bool playing,
                                                     double brightness, SendGuard guard,
                                                     LookChange shows) {
  appLog(QStringLiteral("[BleDeviceProtocol] sendCustomSceneProtocol: colors=%1 playPause=%2")
             .arg(colors.size())
             .arg(int(playing)));
  return sendScene(customSceneRequest(colors, brightness, speed, playing), brightness, guard,
                   shows);
}

QCoro::Task<bool> BleDevice::sendPresetSceneProtocol(int presetId, double brightness,
                                                     SendGuard guard, LookChange shows) {
  appLog(QStringLiteral("[BleDeviceProtocol] sendPresetSceneProtocol: sceneId=%1 brightness=%2")
             .arg(presetId)
             .arg(brightness));
  return sendScene(presetSceneRequest(presetId, brightness), brightness, guard, shows);
}

QCoro::Task<bool> BleDevice::sendScene(BlePacket scene, double brightness, SendGuard guard,
                                       LookChange shows) {
  const auto alive = shared_from_this();
  const int epoch = ++brightnessWriteEpoch_;
  const SendGuard isNewest = [this, epoch, guard] {
    return epoch == brightnessWriteEpoch_ && passes(guard);
  };
  const QFuture<bool> sceneSent = toFuture(session_->send(scene, {.guard = guard, .shows = shows}));
  // Scenes carry their brightness in one byte, which is too coarse for the dimmest glow.
  QFuture<bool> glowSent;
  const bool isDim = capabilities_.supports2ByteBrightness() && brightness < 0.01;
  if (isDim) {
    // Also when the scene itself got lost.
    const LookChange glows = andOn([brightness](LightLook& look) { look.brightness = brightness; });
    glowSent =
        toFuture(session_->send(brightnessRequest(brightness, BrightnessEncoding::TwoBytes),
                                {.withoutResponse = true, .guard = isNewest, .shows = glows}));
  }
  bool sent = co_await sceneSent;
  if (isDim) {
    const bool glows = co_await glowSent;
    sent = sent && glows;
  }
  co_return sent;
}

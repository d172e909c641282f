// Scenes on one light.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

namespace {

constexpr int kWhiteOfScenes = 2700;

bool passes(const SendGuard& guard) { return !guard || guard(); }

// Two of the lights' own programs are made of colours; the others are white.
bool isWhiteProgram(const SceneModel& scene) {
  const int program = scene.presetId.value_or(0);
  return scene.sceneType == SceneType::Preset && program >= 1 && program <= 9 && program != 5 &&
         program != 6;
}

}  // namespace

void BleDevice::unbindCurrentScene() {
  if (!currentScene()) return;
  appLog(QStringLiteral("[BleDevice] 解绑当前场景: ") + currentScene()->scene().name);
  storeCurrentScene(nullptr);
  storeScenePlaying(false);
}

QCoro::Task<bool> BleDevice::applySceneWithResult(std::shared_ptr<SceneViewModel> scene,
                                                  bool autoPlay, SceneApplyOptions options) {
  const auto alive = shared_from_this();
  if (!passes(options.guard)) co_return false;
  if (!options.skipControlHook) services_.deviceControlHook.send(deviceId_);
  const SceneModel model = scene->scene();
  appLog(QStringLiteral("[BleDevice] applySceneWithResult: %1 autoPlay=%2")
             .arg(model.name, QVariant(autoPlay).toString()));
  if (!hasColors() && !isWhiteProgram(model)) {
    showWhiteOf(model);
    co_return true;
  }
  if (isShowingScene(model, autoPlay)) {
    storeCurrentScene(scene);
    scene->setPlayingState(autoPlay);
    co_return true;
  }

  const auto restore = [this, before = currentScene(), mode = lightMode(),
                        confirmed = lightModeConfirmed_, brightness = this->brightness(),
                        speed = sceneSpeed(), epoch = sessionEpoch_] {
    storeCurrentScene(before);
    storeLightMode(mode);
    if (epoch == sessionEpoch_) lightModeConfirmed_ = confirmed;
    storeBrightness(brightness);
    storeSceneSpeed(speed);
  };
  const int epoch = sessionEpoch_;
  const SendGuard isWanted = newestSceneRequest(options.guard);
  const int request = sceneRequests_;
  storeCurrentScene(scene);
  storeScenePlaying(false);
  storeLightMode(LightMode::PreScene);
  lightModeConfirmed_ = false;
  storeBrightness(model.brightness);
  storeSceneSpeed(model.speed);
  if (!options.guard) markPoweredOnIfAuthorised();

  bool shown = true;
  try {
    if (model.sceneType == SceneType::Gradient) {
      shown = co_await sendSceneColors(model, autoPlay, isWanted);
    } else if (model.presetId) {
      shown = co_await sendPresetSceneProtocol(*model.presetId, model.brightness, isWanted);
      if (shown) rememberScene(model, false);
    }
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] applySceneWithResult failed: ") +
           describe(std::current_exception()));
    shown = false;
  }
  // Whatever was chosen meanwhile stays.
  const bool isNewest =
      request == sceneRequests_ && currentScene() == scene && lightMode() == LightMode::PreScene;
  if (!shown || !isWanted()) {
    if (isNewest) {
      restore();
      if (!options.skipControlHook) services_.refusedChanges.send(deviceId_);
    }
    co_return false;
  }
  if (isNewest && epoch == sessionEpoch_) {
    confirmLightMode(LightMode::PreScene);
    markPoweredOnIfAuthorised();
  }
  co_return true;
}

void BleDevice::showWhiteOf(const SceneModel& scene) {
  unbindCurrentScene();
  showTemperature(kWhiteOfScenes);
  confirmLightMode(LightMode::Temperature);
  storeBrightness(scene.brightness);
  brightnessWriter_.offer(scene.brightness);
}

void BleDevice::rememberScene(const SceneModel& scene, bool playing) {
  takenScene_ = scene;
  takenScenePlays_ = playing;
}

bool BleDevice::isShowingScene(const SceneModel& scene, bool playing) const {
  constexpr double kBrightnessStep = 1 / 254.0;
  return power() && lightMode() == LightMode::PreScene && takenScene_ &&
         takenScenePlays_ == playing && takenScene_->id == scene.id &&
         takenScene_->sceneType == scene.sceneType && takenScene_->presetId == scene.presetId &&
         takenScene_->speed == scene.speed &&
         takenScene_->colorPointEntries() == scene.colorPointEntries() &&
         std::abs(brightness() - scene.brightness) <= kBrightnessStep;
}

SendGuard BleDevice::newestSceneRequest(SendGuard guard) {
  return [this, guard, request = ++sceneRequests_] {
    return request == sceneRequests_ && passes(guard);
  };
}

QCoro::Task<bool> BleDevice::setCustomScene(SceneModel scene, std::optional<bool> autoPlay,
                                            SendGuard guard) {
  const bool playing = autoPlay.value_or(scene.autoPlay);
  return sendSceneColors(std::move(scene), playing, newestSceneRequest(guard));
}

QCoro::Task<bool> BleDevice::sendSceneColors(SceneModel scene, bool playing, SendGuard guard) {
  const auto alive = shared_from_this();
  appLog(QStringLiteral("setCustomScene: %1 colorLength=%2 speed=%3 autoPlay=%4")
             .arg(scene.name)
             .arg(scene.colors.size())
             .arg(scene.speed)
             .arg(QVariant(playing).toString()));
  QList<XyPoint> colors;
  for (const PickedColor& entry : scene.colorPointEntries()) colors << entry.xy();
  if (colors.isEmpty()) throw std::invalid_argument("A scene without colours");
  if (colors.size() < kLightColors) {
    colors = QList<XyPoint>(kLightColors, colors.first());
  }
  const bool sent =
      co_await sendCustomSceneProtocol(colors, scene.speed, playing, scene.brightness, guard);
  if (!sent) co_return false;
  rememberScene(scene, playing);
  const std::shared_ptr<SceneViewModel> shown = currentScene();
  if (passes(guard) && shown && shown->scene().id == scene.id) shown->setPlayingState(playing);
  co_return true;
}

QCoro::Task<bool> BleDevice::sendCustomSceneProtocol(QList<XyPoint> colors, int speed, bool playing,
                                                     double brightness, SendGuard guard) {
  appLog(QStringLiteral("[BleDeviceProtocol] sendCustomSceneProtocol: colors=%1 playPause=%2")
             .arg(colors.size())
             .arg(int(playing)));
  return sendScene(customSceneRequest(colors, brightness, speed, playing), brightness, guard);
}

QCoro::Task<bool> BleDevice::sendPresetSceneProtocol(int presetId, double brightness,
                                                     SendGuard guard) {
  appLog(QStringLiteral("[BleDeviceProtocol] sendPresetSceneProtocol: sceneId=%1 brightness=%2")
             .arg(presetId)
             .arg(brightness));
  return sendScene(presetSceneRequest(presetId, brightness), brightness, guard);
}

QCoro::Task<bool> BleDevice::sendScene(BlePacket scene, double brightness, SendGuard guard) {
  const auto alive = shared_from_this();
  const int epoch = ++brightnessWriteEpoch_;
  const SendGuard isNewest = [this, epoch, guard] {
    return epoch == brightnessWriteEpoch_ && passes(guard);
  };
  const QFuture<bool> sceneSent = toFuture(session_->send(scene, {.guard = guard}));
  // Scenes carry their brightness in one byte, which is too coarse for the dimmest glow.
  QFuture<bool> glowSent;
  const bool isDim = capabilities_.supports2ByteBrightness() && brightness < 0.01;
  if (isDim) {
    glowSent = toFuture(session_->send(brightnessRequest(brightness, BrightnessEncoding::TwoBytes),
                                       {.withoutResponse = true, .guard = isNewest}));
  }
  bool sent = co_await sceneSent;
  if (isDim) {
    const bool glows = co_await glowSent;
    sent = sent && glows;
  }
  if (sent && isNewest()) storeBrightness(brightness);
  co_return sent;
}

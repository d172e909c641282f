// What a person does with a light: the screens follow at once, the light as soon as it can.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

// Whoever dims or colours a light wants it on, and it switches itself on.
void BleDevice::markPoweredOnIfAuthorised() {
  if (accessPhase() == BleAccessPhase::Authorized) storePower(true);
}

QCoro::Task<void> BleDevice::setPower(bool on, ControlOptions options) {
  const auto alive = shared_from_this();
  if (!options.skipControlHook) services_.deviceControlHook.send(deviceId_);
  const bool before = power();
  storePower(on);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备开关状态更新: %1 -> %2")
               .arg(name(), on ? QStringLiteral("开启") : QStringLiteral("关闭")));
    if (!options.skipControlHook) services_.sceneRuntimeReleaseHook.send({deviceId_});
    co_return;
  }
  // Or a light that is dimmed and switched off at once would shine again.
  brightnessWriter_.flush();
  colorsWriter_.flush();
  temperatureWriter_.flush();
  effectWriter_.flush();
  try {
    co_await session_->send(powerOnOffRequest(on));
  } catch (...) {
    if (power() == on) storePower(before);
    if (!options.skipControlHook) services_.refusedChanges.send(deviceId_);
    throw;
  }
  if (!options.skipControlHook) services_.sceneRuntimeReleaseHook.send({deviceId_});
  readPowerBack();
}

// The light has the last word.
void BleDevice::readPowerBack() {
  if (!isAuthorized()) return;
  const auto readBack = [](std::shared_ptr<BleDevice> device) -> QCoro::Task<void> {
    try {
      co_await device->session().send(readRequest(CommandType::PowerOnOff));
    } catch (...) {
      appLog(QStringLiteral("[BleDevice] Power 0x0009 readback failed for %1: %2")
                 .arg(device->deviceId(), describe(std::current_exception())));
    }
  };
  spawn(readBack(shared_from_this()), "[BleDevice]");
}

void BleDevice::tellRefusal() {
  services_.refusedChanges.send(deviceId_);
  readPowerBack();  // It counted as on since it was asked to shine.
}

void BleDevice::setBrightness(double brightness) {
  appLog(QStringLiteral("[BleDevice] set brightness %1").arg(brightness));
  if (brightness == this->brightness()) return;
  services_.deviceControlHook.send(deviceId_);
  const double before = this->brightness();
  storeBrightness(brightness);
  brightnessWriter_.offer(brightness, before);
  markPoweredOnIfAuthorised();
}

void BleDevice::setColors(const std::optional<QList<PickedColor>>& colors) {
  const std::optional<QList<PickedColor>> before = pickedColors();
  storePickedColors(colors);
  if (!colors) return;
  takenScene_.reset();
  services_.deviceControlHook.send(deviceId_);
  colorsWriter_.offer(*colors, before);
  markPoweredOnIfAuthorised();
}

void BleDevice::setColorTemperature(int kelvin) {
  if (kelvin == colorTemperature()) return;
  services_.deviceControlHook.send(deviceId_);
  showTemperature(kelvin);
}

void BleDevice::selectTemperatureMode(int kelvin, ControlOptions options) {
  if (!isAuthorized()) return;
  unbindCurrentScene();
  // Sent also when it is the temperature of before: the light shows something else by now.
  showTemperature(kelvin);
  confirmLightMode(LightMode::Temperature);
  if (!options.skipControlHook) tellManualChange();
}

void BleDevice::tellManualChange() {
  services_.sceneRuntimeReleaseHook.send({deviceId_});
  services_.deviceControlHook.send(deviceId_);
}

void BleDevice::showTemperature(int kelvin) {
  const std::optional<int> before = colorTemperature();
  storeColorTemperature(withinTemperatureRange(kelvin));
  temperatureWriter_.offer(*colorTemperature(), before);
  markPoweredOnIfAuthorised();
}

void BleDevice::setEffect(const EffectSelection& effect, ControlOptions options) {
  const std::optional<EffectSelection> before = currentEffect();
  unbindCurrentScene();
  confirmLightMode(LightMode::Effect);
  storeCurrentEffect(effect);
  storeBrightness(effect.brightness / 255.0);
  storeEffectSpeed(effect.speed);
  storeEffectPlayState(effect.playing ? 1 : 0);
  markPoweredOnIfAuthorised();
  if (!options.skipControlHook) tellManualChange();
  effectWriter_.offer(effect, before);
}

void BleDevice::applyMicSettings(const DeviceMicSettings& settings) {
  storeMicSettings(settings);
  storeHardwareRhythmActive(settings.mode == DeviceMicMode::Music);
  microphone_.hear(settings);
  if (settings.mode == DeviceMicMode::Disabled || settings.mode == DeviceMicMode::Sleep) {
    services_.hardwareRhythmStoppedHook.send(this);
  }
  appLog(QStringLiteral("[BleDevice] 设备麦克风配置已更新: %1 (isHardwareRhythmActive=%2)")
             .arg(settings.toString(), QVariant(isHardwareRhythmActive()).toString()));
}

// ---- The sends behind the throttles. Each waits until the light has confirmed it: a write without
// response counts as done at once, and a slow light would be told more and more that it has not
// taken yet. A failure is told here; the next value goes out all the same.

QCoro::Task<bool> BleDevice::sendBrightness(double brightness) {
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备亮度更新: %1 -> %2").arg(name()).arg(brightness));
    co_return true;
  }
  const int epoch = ++brightnessWriteEpoch_;
  const SendOptions ifNewest{.guard = [this, epoch] { return epoch == brightnessWriteEpoch_; }};
  try {
    co_await session_->send(brightnessRequest(brightness, capabilities_.brightnessEncoding()),
                            ifNewest);
    co_return true;
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Brightness write failed for %1: %2")
               .arg(deviceId_, describe(std::current_exception())));
  }
  co_return false;
}

QCoro::Task<bool> BleDevice::sendColors(QList<PickedColor> colors) {
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备颜色更新: %1 -> %2个颜色点")
               .arg(name())
               .arg(colors.size()));
    co_return true;
  }
  QList<XyPoint> points;
  for (const PickedColor& color : colors) points << color.xy();
  try {
    co_await session_->send(colorRequest(points));
    co_return true;
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Color write failed for %1: %2")
               .arg(deviceId_, describe(std::current_exception())));
  }
  co_return false;
}

QCoro::Task<bool> BleDevice::sendColorTemperature(int) {
  // The newest value, which may have moved on since it was offered.
  const std::optional<int> kelvin = colorTemperature();
  if (!kelvin) co_return true;
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备色温更新: %1 -> %2 K").arg(name()).arg(*kelvin));
    co_return true;
  }
  try {
    co_await session_->send(colorTemperatureRequest(*kelvin));
    co_return true;
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Temperature write failed for %1: %2")
               .arg(deviceId_, describe(std::current_exception())));
  }
  co_return false;
}

QCoro::Task<bool> BleDevice::sendEffect(EffectSelection effect) {
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备效果更新: %1 -> %2")
               .arg(name(), enumText(effect.effectType)));
    co_return true;
  }
  try {
    co_await session_->send(effectRequest(effect));
    co_return true;
  } catch (...) {
    appLog(QStringLiteral("[BleDevice] Effect write failed for %1: %2")
               .arg(deviceId_, describe(std::current_exception())));
  }
  co_return false;
}

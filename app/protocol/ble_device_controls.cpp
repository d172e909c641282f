// What a person does with a light: the screens follow at once, the light as soon as it can.
#include "ble_device.h"
#include "command_requests.h"
#include "light_session.h"
#include "log.h"

LookChange BleDevice::andOn(const LookChange& change) const {
  return [change, isThere = accessPhase() == BleAccessPhase::Authorized](LightLook& look) {
    change(look);
    if (isThere) look.power = true;
  };
}

QCoro::Task<void> BleDevice::setPower(bool on, ControlOptions options) {
  const auto alive = shared_from_this();
  const SendOptions sending{.shows = [on](LightLook& look) { look.power = on; }};
  if (!options.skipControlHook) emit services_.deviceControlHook({deviceId_, sending.shows});
  std::shared_ptr<void> underWay = wish(sending.shows);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备开关状态更新: %1 -> %2")
               .arg(name(), on ? QStringLiteral("开启") : QStringLiteral("关闭")));
    learn(sending.shows);
    underWay.reset();
    if (!options.skipControlHook) emit services_.sceneRuntimeReleaseHook({deviceId_});
    co_return;
  }
  // Or a light that is dimmed and switched off at once would shine again.
  brightnessWriter_.flush();
  colorsWriter_.flush();
  temperatureWriter_.flush();
  effectWriter_.flush();
  const SendGuard isMeant = [this, on] { return power() == on; };
  try {
    co_await session_->sendSurely(powerOnOffRequest(on), isMeant, sending);
  } catch (...) {
    underWay.reset();
    if (!options.skipControlHook) emit services_.changeRefused(deviceId_);
    throw;
  }
  underWay.reset();
  if (!options.skipControlHook) emit services_.sceneRuntimeReleaseHook({deviceId_});
  readBack(CommandType::PowerOnOff);
}

// The light has the last word.
void BleDevice::readBack(CommandType question, bool whenQuiet) {
  if (!isAuthorized() || doubted_.contains(question)) return;
  const auto ask = [](std::shared_ptr<BleDevice> device, CommandType question,
                      bool whenQuiet) -> QCoro::Task<void> {
    if (whenQuiet) {
      // While somebody drags, the answer would be doubted again.
      device->doubted_ << question;
      do {
        co_await device->services_.clock.wait(kUnderWay);
      } while (device->hasJustTaken());
      device->doubted_.remove(question);
      if (!device->isAuthorized()) co_return;
    }
    co_await device->session().ask(readRequest(question), device->sessionEpoch());
  };
  spawn(ask(shared_from_this(), question, whenQuiet), "[BleDevice]");
}

QCoro::Task<void> BleDevice::hearOut() {
  const auto alive = shared_from_this();
  for (const auto question :
       {CommandType::PowerOnOff, CommandType::Brightness, CommandType::CurrentMode}) {
    readBack(question);
  }
  co_await services_.clock.wait(std::chrono::milliseconds(500));
}

void BleDevice::offer(Writer& writer, const BlePacket& command, const LookChange& change) {
  const LookChange shows = andOn(change);
  writer.offer({command, shows, wish(shows)});
}

void BleDevice::setBrightness(double brightness) {
  appLog(QStringLiteral("[BleDevice] set brightness %1").arg(brightness));
  if (brightness == this->brightness()) return;
  const LookChange dimmed = andOn([brightness](LightLook& look) { look.brightness = brightness; });
  emit services_.deviceControlHook({deviceId_, dimmed});
  showBrightness(brightness);
}

void BleDevice::showBrightness(double brightness) {
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备亮度更新: %1 -> %2").arg(name()).arg(brightness));
  }
  offer(brightnessWriter_, brightnessRequest(brightness, capabilities_.brightnessEncoding()),
        [brightness](LightLook& look) { look.brightness = brightness; });
}

void BleDevice::setColors(const std::optional<QList<PickedColor>>& colors) {
  if (!colors) return learn([](LightLook& look) { look.colors.reset(); });
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备颜色更新: %1 -> %2个颜色点")
               .arg(name())
               .arg(colors->size()));
  }
  const LookChange colored = [picked = *colors](LightLook& look) { look.showColors(picked); };
  emit services_.deviceControlHook({deviceId_, colored});
  temperatureWriter_.drop();
  effectWriter_.drop();
  QList<XyPoint> points;
  for (const PickedColor& color : *colors) points << color.xy();
  offer(colorsWriter_, colorRequest(points), colored);
}

void BleDevice::setColorTemperature(int kelvin) {
  if (kelvin == colorTemperature()) return;
  emit services_.deviceControlHook({deviceId_, whiteOf(kelvin)});
  showTemperature(kelvin);
}

void BleDevice::selectTemperatureMode(int kelvin, ControlOptions options) {
  if (!isAuthorized()) return;
  // Sent also when it is the temperature of before: the light shows something else by now.
  showTemperature(kelvin);
  lightModeConfirmed_ = true;
  if (!options.skipControlHook) tellManualChange(whiteOf(kelvin));
}

void BleDevice::tellManualChange(const LookChange& change) {
  // One that is away has left its scene already, and takes nothing from the others.
  if (isAuthorized()) emit services_.sceneRuntimeReleaseHook({deviceId_});
  emit services_.deviceControlHook({deviceId_, change});
}

LookChange BleDevice::whiteOf(int kelvin) const {
  return [white = withinTemperatureRange(kelvin)](LightLook& look) { look.showTemperature(white); };
}

void BleDevice::showTemperature(int kelvin) {
  const int white = withinTemperatureRange(kelvin);
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备色温更新: %1 -> %2 K").arg(name()).arg(white));
  }
  colorsWriter_.drop();
  effectWriter_.drop();
  offer(temperatureWriter_, colorTemperatureRequest(white), whiteOf(white));
}

void BleDevice::setEffect(const EffectSelection& effect, ControlOptions options) {
  if (isMock()) {
    appLog(QStringLiteral("[BleDevice] Mock设备效果更新: %1 -> %2")
               .arg(name(), enumText(effect.effectType)));
  }
  const LookChange shown = [effect](LightLook& look) { look.showEffect(effect); };
  dropWaiting();
  offer(effectWriter_, effectRequest(effect), shown);
  lightModeConfirmed_ = true;
  if (!options.skipControlHook) tellManualChange(shown);
}

void BleDevice::dropWaiting() {
  ++sceneRequests_;  // One that got lost is not repeated.
  brightnessWriter_.drop();
  colorsWriter_.drop();
  temperatureWriter_.drop();
  effectWriter_.drop();
}

void BleDevice::applyMicSettings(const DeviceMicSettings& settings) {
  storeMicSettings(settings);
  storeHardwareRhythmActive(settings.mode == DeviceMicMode::Music);
  microphone_.hear(settings);
  if (settings.mode == DeviceMicMode::Disabled || settings.mode == DeviceMicMode::Sleep) {
    emit services_.hardwareRhythmStoppedHook(this);
  }
  appLog(QStringLiteral("[BleDevice] 设备麦克风配置已更新: %1 (isHardwareRhythmActive=%2)")
             .arg(settings.toString(), QVariant(isHardwareRhythmActive()).toString()));
}

// ---- Behind the throttles

BleDevice::Writer BleDevice::writerFor(Writer BleDevice::*writer, const char* what) {
  return Writer(
      services_.clock,
      [this, writer, what](Waiting waiting) {
        return deliver(this->*writer, what, std::move(waiting));
      },
      [this] { emit services_.changeRefused(deviceId_); });
}

SendGuard BleDevice::newestBrightness() {
  return [this, epoch = ++brightnessWriteEpoch_] { return epoch == brightnessWriteEpoch_; };
}

// Waits until the light has confirmed it: a write without response counts as done at once, and a
// slow light would be told more and more that it has not taken yet. The last value goes out once
// more when it gets lost; a light that was put out since stays dark.
QCoro::Task<bool> BleDevice::deliver(const Writer& writer, const char* what, Waiting waiting) {
  SendOptions options{.shows = waiting.shows};
  if (waiting.command.command() == CommandType::Brightness) options.guard = newestBrightness();
  const SendGuard isMeant = [&] {
    return !writer.isWaiting() && power() && (!options.guard || options.guard());
  };
  const Failure failure =
      co_await failureOf(session_->sendSurely(waiting.command, isMeant, options));
  waiting.wish.reset();  // The screens show again what the light does.
  if (!failure) co_return true;
  appLog(QStringLiteral("[BleDevice] %1 write failed for %2: %3")
             .arg(QLatin1String(what), deviceId_, failure.text()));
  co_return false;
}

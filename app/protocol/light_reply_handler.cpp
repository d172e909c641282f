#include "light_reply_handler.h"

#include <QTimeZone>
#include <algorithm>

#include "command_requests.h"
#include "device_row.h"
#include "light_abilities.h"
#include "light_replies.h"
#include "light_session.h"
#include "log.h"

void LightReplyHandler::handle(const BlePacket& packet) {
  // A light acknowledges each frame of music: only what is new is worth a write to the database.
  // In UTC, for which no time zone has to be looked up.
  const auto stored = [this] {
    return toRow(device_, 0, QDateTime::fromMSecsSinceEpoch(0, QTimeZone::utc()));
  };
  const db::Device before = stored();
  if (!apply(packet)) {
    appLog(QStringLiteral("[BleDevice] %1: invalid length or value, len=%2")
               .arg(enumText(packet.command()))
               .arg(packet.payload().size()));
  }
  if (stored() != before) emit services_.capabilitiesTold(device_);
}

bool LightReplyHandler::apply(const BlePacket& packet) {
  const QByteArray& payload = packet.payload();
  switch (packet.command()) {
    case CommandType::Brightness:
      return handleBrightness(payload);
    case CommandType::Color:
      return handleColors(payload);
    case CommandType::ColorTemperature:
      return handleColorTemperature(payload);
    case CommandType::CurrentMode:
      return handleMode(payload);
    case CommandType::Effect:
      return handleEffect(payload);
    case CommandType::DeviceVersion:
      return handleDeviceVersion(payload);
    case CommandType::GetBootVer:
      return handleBootVersion(payload);
    case CommandType::TimerWakeSleep:
      return handleTimerSlot(payload);

    case CommandType::PowerOnOff:
      return take(parseByte(payload), [this](int on) {
        device_.hearFromLight(CommandType::PowerOnOff,
                              [on](LightLook& look) { look.power = on == 1; });
      });
    case CommandType::PowerReaction:
      return take(parsePowerOnSettings(payload),
                  [this](const auto& settings) { device_.storePowerOnSettings(settings); });
    case CommandType::LightGradualTime:
      return take(parseFadeTime(payload), [this](const FadeTimeReply& reply) {
        reply.whenTurnedOn ? device_.storeTurnOnFadeTime(reply.fadeTime)
                           : device_.storeSecondFadeTime(reply.fadeTime);
      });
    case CommandType::SwitchType:
      return take(parseByte(payload), [this](int type) {
        device_.storeSwitchType(enumFromValue(type, SwitchType::RockerSwitch));
      });
    case CommandType::ZigbeeSN:
      return take(parseText(payload, 6),
                  [this](const QString& text) { device_.storeZigbeeSerialNumber(text); });
    case CommandType::MatterPairingCode:
      return take(parseText(payload, 11),
                  [this](const QString& text) { device_.storeMatterPairingCode(text); });
    case CommandType::MatterQRCode:
      if (!payload.startsWith("MT:")) return false;  // People scan it, and a web page would open.
      return take(parseText(payload, 22),
                  [this](const QString& text) { device_.storeMatterQrCode(text); });

    case CommandType::PhoneMicrophoneRhythm:
      device_.capabilities().setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
      return true;

    case CommandType::ReadTodayEnergy:
      return take(parseEnergy(payload),
                  [this](double kwh) { device_.energy().setTodayEnergyKwh(kwh); });
    case CommandType::ReadTotalEnergy:
      return take(parseEnergy(payload),
                  [this](double kwh) { device_.energy().setTotalEnergyKwh(kwh); });
    case CommandType::ReadDailyEnergy:
      return take(parseEnergy(payload), [this](double kwh) { device_.hearDailyEnergy(kwh); });
    case CommandType::ClearEnergyData:
      device_.energy().forget();
      return true;
    default:
      return hearAbility(packet);
  }
}

bool LightReplyHandler::hearAbility(const BlePacket& answer) {
  const std::span abilities = lightAbilities();
  const auto ability = std::ranges::find(abilities, answer.command(), &LightAbility::question);
  if (ability == abilities.end()) return true;  // An acknowledgement that tells nothing new.
  if (!ability->hear(device_, answer.payload())) return false;
  if (ability->setSupport) {
    (device_.capabilities().*ability->setSupport)(CapabilitySupport::Supported);
  }
  return true;
}

// Asked for its colours, a light repeats what it was told with them, also when it has been dimmed
// since. How bright it is, is a question of its own.
bool LightReplyHandler::isNews(CommandType told) const { return !session_.isAsked(told); }

// A light may shine in a colour beyond the wheel's edge. Only its pin lies there.
PickedColor LightReplyHandler::colorOf(XyPoint told) const {
  PickedColor color = services_.pickedColorFromXy(told);
  if (!isBleXyColorSendable(told)) return color;
  color.point.cieX = told.x;
  color.point.cieY = told.y;
  return color;
}

bool LightReplyHandler::handleBrightness(const QByteArray& payload) {
  const auto reply = parseBrightness(payload);
  if (!reply) return false;
  device_.capabilities().setBrightnessEncoding(reply->encoding);
  device_.hearFromLight(CommandType::Brightness,
                        [&](LightLook& look) { look.brightness = reply->brightness; });
  return true;
}

bool LightReplyHandler::handleColors(const QByteArray& payload) {
  const auto reply = parseColors(payload);
  if (!reply) return false;
  const bool tellsBrightness = isNews(CommandType::Color);
  const auto toColor = [this](XyPoint told) { return colorOf(told); };
  device_.hearFromLight(CommandType::Color, [&](LightLook& look) {
    // Colours that the light only repeats keep their place on the wheel.
    look.hearColors(mergeReportedColorPoints(reply->colors,
                                             look.colors.value_or(QList<PickedColor>()), toColor));
    if (!reply->scene) return;
    if (tellsBrightness) look.hearCoarseBrightness(reply->scene->brightness);
    look.hearScene(reply->scene->speed, reply->scene->playState == 1);
  });
  return true;
}

bool LightReplyHandler::handleColorTemperature(const QByteArray& payload) {
  const auto reply = parseColorTemperature(payload);
  if (!reply) return false;
  if (reply->range) device_.setTemperatureRange(reply->range->min, reply->range->max);
  if (reply->kelvin) {
    const int kelvin = device_.withinTemperatureRange(*reply->kelvin);
    device_.hearFromLight(CommandType::ColorTemperature,
                          [kelvin](LightLook& look) { look.hearTemperature(kelvin); });
  }
  return true;
}

bool LightReplyHandler::handleMode(const QByteArray& payload) {
  if (payload.size() != 1) return false;
  const auto mode = parseCurrentMode(payload);
  if (!mode && !device_.isLightModeConfirmed()) {
    device_.hear([](LightLook& look) { look.mode.reset(); });
  }
  device_.hearFromLight(CommandType::CurrentMode, [&](LightLook& look) {
    if (mode) look.hearMode(*mode);
  });
  session_.completeModeQuery(mode);
  return true;
}

bool LightReplyHandler::handleEffect(const QByteArray& payload) {
  const auto effect = parseEffect(payload, [this](XyPoint told) { return colorOf(told); });
  if (!effect) return false;
  const bool tellsBrightness = isNews(CommandType::Effect);
  device_.hearFromLight(CommandType::Effect, [&](LightLook& look) {
    look.effect = *effect;
    if (look.mode == LightMode::Effect && tellsBrightness) {
      look.hearCoarseBrightness(effect->brightness / 255.0);
    }
  });
  return true;
}

bool LightReplyHandler::handleDeviceVersion(const QByteArray& payload) {
  const auto info = parseDeviceInfo(payload);
  if (!info) return false;
  device_.storeDeviceInfo(*info);
  device_.capabilities().applyDeviceInfo(info->colorPoints, info->deviceType);
  emit services_.versionTold(device_.deviceId());
  appLog(QStringLiteral("CommandType.deviceVersion info=%1, triggered firmware check")
             .arg(info->toString()));
  if (!device_.capabilities().hasSwitchType()) return true;
  const auto querySwitchType = [](std::shared_ptr<BleDevice> device) -> QCoro::Task<void> {
    co_await device->session().send(readRequest(CommandType::SwitchType));
  };
  spawn(querySwitchType(device_.shared_from_this()), "[BleDevice]");
  return true;
}

bool LightReplyHandler::handleBootVersion(const QByteArray& payload) {
  const auto version = parseWord(payload);
  if (!version) return false;
  if (!device_.deviceInfo()) return true;
  DeviceInfo boot = *device_.deviceInfo();
  boot.softwareVersion = *version;
  boot.firmwareType = FirmwareType::Boot;
  device_.storeBootInfo(boot);
  emit services_.versionTold(device_.deviceId());
  return true;
}

bool LightReplyHandler::handleTimerSlot(const QByteArray& payload) {
  const auto slot = parseProgramScheduleData(payload);
  if (!slot) return false;
  ProgramSlots programs = device_.programSlots();
  if (slot->isEmpty()) {
    programs.remove(slot->index);
  } else {
    programs.insert(slot->index, *slot);
  }
  device_.storeProgramSlots(programs);
  return true;
}

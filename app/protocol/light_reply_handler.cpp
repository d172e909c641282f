#include "light_reply_handler.h"

#include "command_requests.h"
#include "device_row.h"
#include "light_replies.h"
#include "light_session.h"
#include "log.h"

void LightReplyHandler::handle(const BlePacket& packet) {
  // A light acknowledges each frame of music: only what is new is worth a write to the database.
  const auto stored = [this] { return toRow(device_, 0, {}); };
  const db::Device before = stored();
  apply(packet);
  if (stored() != before) services_.persistCapabilities(device_);
}

void LightReplyHandler::apply(const BlePacket& packet) {
  const QByteArray& payload = packet.payload();
  DeviceCapabilities& capabilities = device_.capabilities();
  switch (packet.command()) {
    case CommandType::Brightness:
      return handleBrightness(payload);
    case CommandType::Color:
      return handleColors(payload);
    case CommandType::ColorTemperature:
      return handleColorTemperature(payload);
    case CommandType::ColorTemperatureRange:
      return handleTemperatureRange(payload);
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
    case CommandType::DeviceMicrophone:
      return handleMicrophone(payload);
    case CommandType::ReadCurrentPower:
    case CommandType::ReadTodayEnergy:
    case CommandType::ReadTotalEnergy:
    case CommandType::ReadDailyEnergy:
    case CommandType::ClearEnergyData:
      return handleEnergy(packet);

    case CommandType::PowerOnOff:
      if (const auto on = parseByte(payload)) device_.storePower(*on == 1);
      return;
    case CommandType::PowerReaction:
      if (const auto settings = parsePowerOnSettings(payload)) {
        device_.storePowerOnSettings(*settings);
      }
      return;
    case CommandType::LightGradualTime:
      if (const auto reply = parseFadeTime(payload)) {
        reply->whenTurnedOn ? device_.storeTurnOnFadeTime(reply->fadeTime)
                            : device_.storeSecondFadeTime(reply->fadeTime);
      }
      return;
    case CommandType::SwitchType:
      if (const auto type = parseByte(payload)) {
        device_.storeSwitchType(enumFromValue(*type, SwitchType::RockerSwitch));
      }
      return;
    case CommandType::ZigbeeSN:
      if (const auto text = parseText(payload, 6)) device_.storeZigbeeSerialNumber(*text);
      return;
    case CommandType::MatterPairingCode:
      if (const auto text = parseText(payload, 11)) device_.storeMatterPairingCode(*text);
      return;
    case CommandType::MatterQRCode:
      if (const auto text = parseText(payload, 22)) device_.storeMatterQrCode(*text);
      return;

    case CommandType::GetProtocolVersion:
      if (const auto version = parseWord(payload)) capabilities.setProtocolVersion(*version);
      return;
    case CommandType::LightStripTotalLength:
      if (payload.isEmpty()) return;
      device_.storeLightStripLength(uint8_t(payload[0]));
      return capabilities.setLightStripLengthSupport(CapabilitySupport::Supported);
    case CommandType::PhoneMicrophoneRhythm:
      return capabilities.setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
    case CommandType::MusicModeColor:
      return capabilities.setMusicModeColorSupport(CapabilitySupport::Supported);
    case CommandType::GetRhythmSegmentCount:
      if (!payload.isEmpty()) capabilities.setRhythmSegmentCount(uint8_t(payload[0]));
      return;
    default:
      return;  // Acknowledgements that tell nothing new.
  }
}

void LightReplyHandler::handleBrightness(const QByteArray& payload) {
  const auto reply = parseBrightness(payload);
  if (!reply) return;
  device_.capabilities().setBrightnessEncoding(reply->encoding);
  device_.storeBrightness(reply->brightness);
}

void LightReplyHandler::handleColors(const QByteArray& payload) {
  const auto reply = parseColors(payload);
  if (!reply) return;
  // Colours that the light only repeats keep their place on the wheel.
  device_.storePickedColors(
      mergeReportedColorPoints(reply->colors, device_.pickedColors().value_or(QList<PickedColor>()),
                               services_.pickedColorFromXy));
  if (!reply->scene) return;
  device_.storeBrightness(reply->scene->brightness);
  device_.storeEffectSpeed(reply->scene->speed);
  device_.storeEffectPlayState(reply->scene->playState);
  device_.storeSceneSpeed(std::clamp(reply->scene->speed, 1, 12));
  device_.storeScenePlaying(reply->scene->playState == 1);
}

void LightReplyHandler::handleColorTemperature(const QByteArray& payload) {
  const auto reply = parseColorTemperature(payload);
  if (!reply) return;
  if (reply->range) device_.setTemperatureRange(reply->range->min, reply->range->max);
  if (reply->kelvin) {
    device_.storeColorTemperature(device_.withinTemperatureRange(*reply->kelvin));
  }
}

void LightReplyHandler::handleTemperatureRange(const QByteArray& payload) {
  const auto range = parseColorTemperatureRange(payload);
  if (!range) return;
  device_.setTemperatureRange(range->min, range->max);
  device_.capabilities().setTemperatureRangeSupport(CapabilitySupport::Supported);
}

void LightReplyHandler::handleMode(const QByteArray& payload) {
  if (payload.size() != 1) return;
  const auto mode = parseCurrentMode(payload);
  if (mode) {
    device_.confirmLightMode(*mode);
  } else if (!device_.isLightModeConfirmed()) {
    device_.storeLightMode(std::nullopt);
  }
  session_.completeModeQuery(mode);
}

void LightReplyHandler::handleEffect(const QByteArray& payload) {
  const auto effect = parseEffect(payload, services_.pickedColorFromXy);
  if (!effect) return;
  device_.storeCurrentEffect(*effect);
  device_.storeBrightness(effect->brightness / 255.0);
  device_.storeEffectSpeed(effect->speed);
  device_.storeEffectPlayState(effect->playing ? 1 : 0);
}

void LightReplyHandler::handleDeviceVersion(const QByteArray& payload) {
  const auto info = parseDeviceInfo(payload);
  if (!info) return;
  device_.storeDeviceInfo(*info);
  device_.capabilities().applyDeviceInfo(info->colorPoints, info->deviceType);
  appLog(QStringLiteral("CommandType.deviceVersion info=") + info->toString());
  if (!device_.capabilities().hasSwitchType()) return;
  const auto querySwitchType = [](std::shared_ptr<BleDevice> device) -> QCoro::Task<void> {
    co_await device->session().send(readRequest(CommandType::SwitchType));
  };
  spawn(querySwitchType(device_.shared_from_this()), "[BleDevice]");
}

void LightReplyHandler::handleBootVersion(const QByteArray& payload) {
  const auto version = parseWord(payload);
  if (!version || !device_.deviceInfo()) return;
  DeviceInfo boot = *device_.deviceInfo();
  boot.softwareVersion = *version;
  boot.firmwareType = FirmwareType::Boot;
  device_.storeBootInfo(boot);
}

void LightReplyHandler::handleTimerSlot(const QByteArray& payload) {
  const auto slot = parseProgramScheduleData(payload);
  if (!slot) return;
  ProgramSlots programs = device_.programSlots();
  if (slot->isEmpty()) {
    programs.remove(slot->index);
  } else {
    programs.insert(slot->index, *slot);
  }
  device_.storeProgramSlots(programs);
}

void LightReplyHandler::handleMicrophone(const QByteArray& payload) {
  const auto settings = parseDeviceMicSettings(payload);
  if (settings) {
    DeviceCapabilities& capabilities = device_.capabilities();
    if (capabilities.deviceMicrophoneSupport() == CapabilitySupport::Unknown) {
      capabilities.setDeviceMicrophoneSupport(CapabilitySupport::Supported);
    }
    capabilities.setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
  }
  device_.applyMicSettings(settings.value_or(DeviceMicSettings()));
}

void LightReplyHandler::handleEnergy(const BlePacket& packet) {
  EnergyStats& energy = device_.energy();
  if (packet.command() == CommandType::ClearEnergyData) return energy.forget();
  const auto value = parseEnergy(packet.payload());
  if (!value) return;
  switch (packet.command()) {
    case CommandType::ReadCurrentPower:
      energy.setCurrentPowerW(*value);
      return device_.capabilities().setPowerStatsSupport(CapabilitySupport::Supported);
    case CommandType::ReadTodayEnergy:
      return energy.setTodayEnergyKwh(*value);
    case CommandType::ReadTotalEnergy:
      return energy.setTotalEnergyKwh(*value);
    default:
      return device_.hearDailyEnergy(*value);
  }
}

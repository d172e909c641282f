#include "command_requests.h"

#include <QtEndian>
#include <algorithm>
#include <cmath>

namespace {

// 39 segments of 6 bytes, the closing byte and the frame fill the 244 bytes of one write.
constexpr qsizetype kMaxSegments = 39;

template <typename Number>
QByteArray bigEndian(Number value) {
  QByteArray bytes(sizeof(Number), Qt::Uninitialized);
  qToBigEndian(value, bytes.data());
  return bytes;
}

QByteArray word(int value) { return bigEndian(uint16_t(value)); }

QByteArray bytes(std::initializer_list<int> values) {
  QByteArray result;
  for (const int value : values) result.append(char(value));
  return result;
}

QByteArray encodeColors(const QList<XyPoint>& colors) {
  QByteArray result;
  for (const XyPoint& color : colors) result.append(encodeBleXyColor(color));
  return result;
}

int sceneBrightness(double brightness) { return int(std::clamp(brightness * 254, 1.0, 254.0)); }

}  // namespace

BlePacket readRequest(CommandType command) { return BlePacket(command); }

BlePacket readDailyEnergyRequest(int daysAgo) {
  return BlePacket(CommandType::ReadDailyEnergy, bytes({daysAgo}));
}

BlePacket readFadeTimeRequest(bool whenTurnedOn) {
  return BlePacket(CommandType::LightGradualTime, bytes({whenTurnedOn}));
}

BlePacket powerOnOffRequest(bool on) { return BlePacket(CommandType::PowerOnOff, bytes({on})); }

BlePacket brightnessRequest(double brightness, BrightnessEncoding encoding) {
  const auto steps = [brightness](int full) {
    return int(std::clamp(std::lround(brightness * full), 1l, long(full)));
  };
  return BlePacket(CommandType::Brightness, encoding == BrightnessEncoding::TwoBytes
                                                ? word(steps(10000))
                                                : bytes({steps(254)}));
}

BlePacket colorRequest(const QList<XyPoint>& colors) {
  return BlePacket(CommandType::Color, encodeColors(colors));
}

BlePacket colorTemperatureRequest(int kelvin) {
  return BlePacket(CommandType::ColorTemperature, word(kelvin));
}

BlePacket effectRequest(const EffectSelection& effect) {
  return BlePacket(CommandType::Effect,
                   bytes({int(effect.effectType), std::clamp(effect.brightness, 1, 254),
                          std::clamp(effect.speed, 1, 12), effect.playing}) +
                       encodeBleXyColor(effect.color.xy()));
}

BlePacket presetSceneRequest(int sceneId, double brightness) {
  return BlePacket(CommandType::PresetScene, bytes({sceneBrightness(brightness), sceneId}));
}

BlePacket customSceneRequest(const QList<XyPoint>& colors, double brightness, int speed,
                             bool playing) {
  return BlePacket(CommandType::CustomScene,
                   encodeColors(colors) + bytes({sceneBrightness(brightness), speed, playing}));
}

BlePacket phoneMicrophoneRhythmRequest(const QList<RhythmSegmentColor>& segments) {
  QByteArray payload;
  for (const RhythmSegmentColor& segment :
       segments.first(std::min(segments.size(), kMaxSegments))) {
    payload.append(char(segment.brightness)).append(char(segment.transition));
    payload.append(encodeBleXyColor(segment.color));
  }
  return BlePacket(CommandType::PhoneMicrophoneRhythm, payload.append(char(1)));
}

BlePacket powerReactionRequest(const PowerOnSettings& settings) {
  QByteArray payload;
  switch (settings.option) {
    case PowerOnOption::DefaultOption:
      payload = bytes({0});
      break;
    case PowerOnOption::LastUsed:
      payload = bytes({1});
      break;
    case PowerOnOption::PowerRecovery:
      payload = bytes({settings.brightness}) + word(settings.colorTemp);
      break;
    case PowerOnOption::Custom:
      payload = bytes({settings.brightness}) + encodeBleXyColor(settings.color);
      break;
  }
  return BlePacket(CommandType::PowerReaction, payload);
}

BlePacket fadeTimeRequest(bool whenTurnedOn, int fadeTime) {
  return BlePacket(CommandType::LightGradualTime, bytes({whenTurnedOn, fadeTime}));
}

BlePacket switchTypeRequest(SwitchType type) {
  return BlePacket(CommandType::SwitchType, bytes({int(type)}));
}

BlePacket stripLengthRequest(int length) {
  return BlePacket(CommandType::LightStripTotalLength, bytes({length}));
}

BlePacket deviceMicrophoneRequest(const QByteArray& settings) {
  return BlePacket(CommandType::DeviceMicrophone, settings);
}

BlePacket syncTimestampRequest(int64_t secondsSince1970) {
  return BlePacket(CommandType::SyncTimestamp, bigEndian(uint32_t(secondsSince1970)));
}

BlePacket setTimerRequest(const ProgramScheduleData& slot) {
  return BlePacket(CommandType::TimerWakeSleep,
                   bigEndian(uint32_t(slot.timestamp)) +
                       bytes({int(slot.wakeOrSleep), int(slot.fadeTime), int(slot.style),
                              slot.reserved, slot.enabled, slot.index}));
}

BlePacket deleteTimerRequest(int index) {
  return BlePacket(CommandType::TimerWakeSleep, bytes({index, 0}));
}

BlePacket queryTimerRequest(int index) {
  return BlePacket(CommandType::TimerWakeSleep, bytes({index}));
}

BlePacket clearEnergyRequest() { return BlePacket(CommandType::ClearEnergyData); }

BlePacket setFirmwareTypeRequest(FirmwareType type) {
  // One more than the number by which a light reports its own type.
  return BlePacket(CommandType::SetFirmwareType, bytes({int(type) + 1}));
}

BlePacket resetDeviceRequest(uint32_t confirmation) {
  return BlePacket(CommandType::ResetDevice, bigEndian(confirmation));
}

QByteArray encodeBleXyColor(XyPoint color) {
  const auto coordinate = [](double value) {
    return word(int(std::clamp(std::round(value * 65535), 0.0, 65535.0)));
  };
  return coordinate(color.x) + coordinate(color.y);
}

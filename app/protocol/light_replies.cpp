#include "light_replies.h"

#include <QtEndian>
#include <algorithm>
#include <cmath>

#include "device_capabilities.h"

namespace {

constexpr qsizetype kColorSize = 4;
constexpr qsizetype kColorsSize = kLightColors * kColorSize;

int byteAt(QByteArrayView bytes, qsizetype place) { return uint8_t(bytes.at(place)); }

int wordAt(QByteArrayView bytes, qsizetype place) {
  return qFromBigEndian<uint16_t>(bytes.sliced(place, 2).data());
}

XyPoint colorAt(QByteArrayView bytes, qsizetype place) {
  return {wordAt(bytes, place) / 65535.0, wordAt(bytes, place + 2) / 65535.0};
}

QList<XyPoint> fiveColorsAt(QByteArrayView bytes, qsizetype place) {
  QList<XyPoint> colors;
  for (qsizetype i = 0; i < kColorsSize; i += kColorSize) colors.append(colorAt(bytes, place + i));
  return colors;
}

double part(int value, int full) { return std::clamp(double(value) / full, 0.0, 1.0); }

std::optional<DeviceMicSettings> musicSettings(QByteArrayView payload) {
  DeviceMicSettings settings{DeviceMicMode::Music, byteAt(payload, 1)};
  if (payload.size() == 2 + kColorsSize) {
    settings.colors = fiveColorsAt(payload, 2);
  } else if (payload.size() == 3 + kColorsSize) {
    settings.brightness = byteAt(payload, 2);
    settings.colors = fiveColorsAt(payload, 3);
    if (*settings.brightness < 1 || *settings.brightness > 254) return {};
  } else {
    return {};
  }
  if (!std::all_of(settings.colors.begin(), settings.colors.end(), isBleXyColorSendable)) return {};
  return settings;
}

}  // namespace

std::optional<int> parseByte(QByteArrayView payload) {
  if (payload.size() != 1) return {};
  return byteAt(payload, 0);
}

std::optional<int> parseWord(QByteArrayView payload) {
  if (payload.size() != 2) return {};
  return wordAt(payload, 0);
}

std::optional<QString> parseText(QByteArrayView payload, int size) {
  if (payload.size() != size) return {};
  return QString::fromLatin1(payload);
}

std::optional<BrightnessReply> parseBrightness(QByteArrayView payload) {
  if (const auto value = parseByte(payload)) {
    return BrightnessReply{part(*value, 254), BrightnessEncoding::OneByte};
  }
  if (const auto value = parseWord(payload)) {
    return BrightnessReply{part(*value, 10000), BrightnessEncoding::TwoBytes};
  }
  return {};
}

std::optional<ColorReply> parseColors(QByteArrayView payload) {
  if (payload.size() != kColorsSize && payload.size() != kColorsSize + 3) return {};
  ColorReply reply{fiveColorsAt(payload, 0), {}};
  if (payload.size() > kColorsSize) {
    const QByteArrayView scene = payload.sliced(kColorsSize);
    reply.scene = {part(byteAt(scene, 0), 255), byteAt(scene, 1), byteAt(scene, 2)};
  }
  return reply;
}

std::optional<ColorTemperatureReply> parseColorTemperature(QByteArrayView payload) {
  const auto rangeAt = [payload](qsizetype place) {
    return ColorTemperatureReply::Range{wordAt(payload, place), wordAt(payload, place + 2)};
  };
  switch (payload.size()) {
    case 2:
      return ColorTemperatureReply{wordAt(payload, 0), {}};
    case 4:
      return ColorTemperatureReply{{}, rangeAt(0)};
    case 6:
      return ColorTemperatureReply{wordAt(payload, 0), rangeAt(2)};
    default:
      return {};
  }
}

std::optional<ColorTemperatureReply::Range> parseColorTemperatureRange(QByteArrayView payload) {
  if (payload.isEmpty()) return {};
  switch (byteAt(payload, 0)) {
    case 0:
      return ColorTemperatureReply::Range{2000, 6500};
    case 1:
      return ColorTemperatureReply::Range{1000, 20000};
    default:
      return {};
  }
}

std::optional<DeviceInfo> parseDeviceInfo(QByteArrayView payload) {
  if (payload.size() < 12) return {};
  return DeviceInfo{.colorPoints = byteAt(payload, 0),
                    .deviceType = byteAt(payload, 1),
                    .deviceIcon = byteAt(payload, 2),
                    .softwareVersion = wordAt(payload, 3),
                    .hardwareVersion = wordAt(payload, 5),
                    .modelNumber = QString::fromLatin1(payload.sliced(7, 4)),
                    .firmwareType = enumFromValue(byteAt(payload, 11), FirmwareType::Zigbee)};
}

std::optional<LightMode> parseCurrentMode(QByteArrayView payload) {
  const auto code = parseByte(payload);
  if (!code || !QMetaEnum::fromType<LightMode>().valueToKey(*code)) return {};
  return LightMode(*code);
}

std::optional<PowerOnSettings> parsePowerOnSettings(QByteArrayView payload) {
  switch (payload.size()) {
    case 1:
      return PowerOnSettings{byteAt(payload, 0) != 0 ? PowerOnOption::LastUsed
                                                     : PowerOnOption::DefaultOption};
    case 3:
      return PowerOnSettings{PowerOnOption::PowerRecovery, byteAt(payload, 0), wordAt(payload, 1)};
    case 5:
      return PowerOnSettings{.option = PowerOnOption::Custom,
                             .brightness = byteAt(payload, 0),
                             .color = colorAt(payload, 1)};
    default:
      return {};
  }
}

std::optional<ProgramScheduleData> parseProgramScheduleData(QByteArrayView payload) {
  if (payload.size() != 10) return {};
  return ProgramScheduleData{.timestamp = qFromBigEndian<uint32_t>(payload.data()),
                             .wakeOrSleep = enumFromValue(byteAt(payload, 4), WakeOrSleep::Wake),
                             .fadeTime = enumFromValue(byteAt(payload, 5), FadeTime::TenMinutes),
                             .style = enumFromValue(byteAt(payload, 6), TimerStyle::Sunrise),
                             .reserved = byteAt(payload, 7),
                             .enabled = byteAt(payload, 8) == 1,
                             .index = byteAt(payload, 9)};
}

std::optional<FadeTimeReply> parseFadeTime(QByteArrayView payload) {
  if (payload.size() != 2) return {};
  return FadeTimeReply{byteAt(payload, 0) != 0, byteAt(payload, 1)};
}

std::optional<DeviceMicSettings> parseDeviceMicSettings(QByteArrayView payload) {
  if (payload.isEmpty()) return {};
  switch (DeviceMicMode(byteAt(payload, 0))) {
    case DeviceMicMode::Disabled:
      if (payload.size() == 1) return DeviceMicSettings{DeviceMicMode::Disabled};
      return {};
    case DeviceMicMode::Music:
      return payload.size() > 1 ? musicSettings(payload) : std::nullopt;
    case DeviceMicMode::Sleep:
      if (payload.size() != 3) return {};
      return DeviceMicSettings{DeviceMicMode::Sleep, byteAt(payload, 1), byteAt(payload, 2)};
    default:
      return {};
  }
}

std::optional<double> parseEnergy(QByteArrayView payload) {
  if (payload.size() != 4) return {};
  return qFromBigEndian<uint32_t>(payload.data()) / 10000.0;
}

std::optional<EffectSelection> parseEffect(QByteArrayView payload, const ToPickedColor& pick) {
  if (payload.size() != 8) return {};
  const int type = byteAt(payload, 0);
  if (!QMetaEnum::fromType<EffectType>().valueToKey(type)) return {};
  return EffectSelection{.effectType = EffectType(type),
                         .brightness = std::clamp(byteAt(payload, 1), 1, 254),
                         .speed = std::clamp(byteAt(payload, 2), 1, 12),
                         .playing = byteAt(payload, 3) == 1,
                         .color = pick(colorAt(payload, 4))};
}

QList<PickedColor> mergeReportedColorPoints(const QList<XyPoint>& reported,
                                            const QList<PickedColor>& current,
                                            const ToPickedColor& pick) {
  const auto repeats = [](const PickedColor& known, XyPoint color) {
    const XyPoint step = known.xy() - color;
    return step.x * step.x + step.y * step.y <= 2.5e-5 && std::isfinite(known.displayPoint().x()) &&
           std::isfinite(known.displayPoint().y());
  };
  QList<PickedColor> merged;
  for (qsizetype i = 0; i < reported.size(); ++i) {
    const bool same = i < current.size() && repeats(current[i], reported[i]);
    merged.append(same ? current[i] : pick(reported[i]));
  }
  return merged;
}

bool isBleXyColorSendable(XyPoint color) {
  if (!std::isfinite(color.x) || !std::isfinite(color.y)) return false;
  const double x = std::round(color.x * 65535);
  const double y = std::round(color.y * 65535);
  return x > 0 && y > 0 && x + y < 65535;
}

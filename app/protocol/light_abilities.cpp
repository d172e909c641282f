#include "light_abilities.h"

#include "ble_device.h"
#include "light_replies.h"

namespace {

// Some answers may be longer than what they tell.
std::optional<int> firstByte(const QByteArray& answer) { return parseByte(answer.left(1)); }

bool hearProtocolVersion(BleDevice& light, const QByteArray& answer) {
  return take(parseWord(answer),
              [&](int version) { light.capabilities().setProtocolVersion(version); });
}

bool hearPowerStats(BleDevice& light, const QByteArray& answer) {
  return take(parseEnergy(answer), [&](double watts) { light.energy().setCurrentPowerW(watts); });
}

bool hearStripLength(BleDevice& light, const QByteArray& answer) {
  return take(firstByte(answer), [&](int length) { light.storeLightStripLength(length); });
}

bool hearTemperatureRange(BleDevice& light, const QByteArray& answer) {
  return take(parseColorTemperatureRange(answer),
              [&](const auto& range) { light.setTemperatureRange(range.min, range.max); });
}

bool hearMicrophone(BleDevice& light, const QByteArray& answer) {
  const auto settings = parseDeviceMicSettings(answer);
  if (settings) {
    DeviceCapabilities& capabilities = light.capabilities();
    if (capabilities.deviceMicrophoneSupport() == CapabilitySupport::Unknown) {
      capabilities.setDeviceMicrophoneSupport(CapabilitySupport::Supported);
    }
    capabilities.setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
  }
  light.applyMicSettings(settings.value_or(DeviceMicSettings()));
  return settings.has_value();
}

bool hearMusicColor(BleDevice&, const QByteArray&) { return true; }  // Any answer will do.

bool hearSegmentCount(BleDevice& light, const QByteArray& answer) {
  return take(firstByte(answer),
              [&](int count) { light.capabilities().setRhythmSegmentCount(count); });
}

using Can = DeviceCapabilities;
using Row = db::Device;

constexpr LightAbility kAbilities[] = {
    {.question = CommandType::GetProtocolVersion, .hear = hearProtocolVersion},
    {.question = CommandType::ReadCurrentPower,
     .hear = hearPowerStats,
     .support = &Can::powerStatsSupport,
     .setSupport = &Can::setPowerStatsSupport,
     .column = &Row::powerStatsAvailability},
    {.question = CommandType::LightStripTotalLength,
     .hear = hearStripLength,
     .support = &Can::lightStripLengthSupport,
     .setSupport = &Can::setLightStripLengthSupport,
     .column = &Row::lightStripLengthAvailability},
    {.question = CommandType::ColorTemperatureRange,
     .hear = hearTemperatureRange,
     .support = &Can::temperatureRangeSupport,
     .setSupport = &Can::setTemperatureRangeSupport},
    {.question = CommandType::DeviceMicrophone, .hear = hearMicrophone},
    {.question = CommandType::MusicModeColor,
     .hear = hearMusicColor,
     .support = &Can::musicModeColorSupport,
     .setSupport = &Can::setMusicModeColorSupport},
    {.question = CommandType::GetRhythmSegmentCount, .hear = hearSegmentCount},
};

}  // namespace

std::span<const LightAbility> lightAbilities() { return kAbilities; }

void assumeSupport(DeviceCapabilities& capabilities, CapabilitySupport support) {
  for (const LightAbility& ability : kAbilities) {
    if (ability.setSupport) (capabilities.*ability.setSupport)(support);
  }
}

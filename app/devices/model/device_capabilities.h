#pragma once

#include <algorithm>
#include <optional>

#include "light_enums.h"
#include "observable.h"

// A light has no colour of its own, one, or this many side by side.
inline constexpr int kLightColors = 5;

// What a light has told of its abilities, answer by answer. Starts with the least. Most of it is
// stored with the light. What follows for colours and scenes is in LightCapabilities.
class DeviceCapabilities : public QObject {
  Q_OBJECT
  OBSERVABLE(DeviceCapabilities, BrightnessEncoding, brightnessEncoding, setBrightnessEncoding,
             BrightnessEncoding::Unknown)
  OBSERVABLE(DeviceCapabilities, int, colorPointCount, storeColorPointCount, 1)
  OBSERVABLE(DeviceCapabilities, std::optional<int>, deviceType, storeDeviceType)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, powerStatsSupport, setPowerStatsSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, lightStripLengthSupport,
             setLightStripLengthSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, temperatureRangeSupport,
             setTemperatureRangeSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, deviceMicrophoneSupport,
             setDeviceMicrophoneSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, phoneMicrophoneRhythmSupport,
             setPhoneMicrophoneRhythmSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, musicModeColorSupport, setMusicModeColorSupport)
  OBSERVABLE(DeviceCapabilities, CapabilitySupport, rhythmGroupSupport, setRhythmGroupSupport)
  OBSERVABLE(DeviceCapabilities, std::optional<int>, protocolVersion, setProtocolVersion)
  OBSERVABLE(DeviceCapabilities, int, rhythmSegmentCount, storeRhythmSegmentCount, 1)

 public:
  bool supports2ByteBrightness() const {
    return brightnessEncoding() == BrightnessEncoding::TwoBytes;
  }
  bool hasSwitchType() const { return deviceType() && isAdjustableSwitch(*deviceType()); }

  void applyDeviceInfo(int colorPoints, int deviceType) {
    storeColorPointCount(std::clamp(colorPoints, 1, 255));
    storeDeviceType(deviceType);
  }
  // A light that counts segments also follows the computer's music.
  void setRhythmSegmentCount(int count) {
    storeRhythmSegmentCount(std::max(count, 1));
    setPhoneMicrophoneRhythmSupport(CapabilitySupport::Supported);
  }
};

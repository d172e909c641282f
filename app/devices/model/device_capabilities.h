#pragma once

#include <algorithm>
#include <optional>

#include "light_enums.h"
#include "observable.h"

// A light has no colour of its own, one, or this many side by side.
inline constexpr int kLightColors = 5;

// What a light can do, as far as it has told. Starts with the least.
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
  // Of the switches, only one kind can be told how it is pressed.
  bool hasSwitchType() const { return deviceType() == 4; }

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

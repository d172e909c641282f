#include "mock_light.h"

#include "light_abilities.h"

DeviceInfo mockDeviceInfo(int iconCode) {
  return {.colorPoints = kLightColors,
          .deviceType = 1,
          .deviceIcon = iconCode,
          .softwareVersion = 90,
          .hardwareVersion = 1,
          .modelNumber = QStringLiteral("00S2"),
          .firmwareType = FirmwareType::Matter};
}

QList<PickedColor> mockColors(const QString& deviceId) {
  const auto color = [](double x, double y, double wheelX, double wheelY, QRgb rgb) {
    return PickedColor::create({x, y}, {wheelX, wheelY}, QColor::fromRgb(rgb));
  };
  if (deviceId == QStringLiteral("mock-lamp-01")) {
    return {color(0.62, 0.34, -0.45, -0.2, 0xFF4D32), color(0.56, 0.38, -0.3, 0.0, 0xFF7A28),
            color(0.5, 0.43, -0.15, 0.25, 0xFFB020), color(0.45, 0.46, 0.05, 0.35, 0xFFD030),
            color(0.4, 0.48, 0.25, 0.4, 0xFFE840)};
  }
  if (deviceId == QStringLiteral("mock-lamp-02")) {
    return {color(0.18, 0.25, -0.25, -0.4, 0x3280FF), color(0.2, 0.32, 0.0, -0.35, 0x28B0FF),
            color(0.22, 0.4, 0.25, -0.2, 0x20E0D0), color(0.24, 0.5, 0.38, 0.05, 0x20E880),
            color(0.26, 0.58, 0.45, 0.3, 0x30F050)};
  }
  return {color(0.5, 0.32, 0.0, -0.45, 0xFF2080), color(0.55, 0.4, 0.3, -0.2, 0xFF9020),
          color(0.45, 0.48, 0.4, 0.2, 0xFFE020), color(0.25, 0.6, -0.2, 0.35, 0x20E050),
          color(0.18, 0.25, -0.4, -0.2, 0x2060FF)};
}

void claimEverything(DeviceCapabilities& capabilities, const DeviceInfo& info) {
  constexpr auto yes = CapabilitySupport::Supported;
  capabilities.applyDeviceInfo(info.colorPoints, info.deviceType);
  assumeSupport(capabilities, yes);
  if (capabilities.deviceMicrophoneSupport() == CapabilitySupport::Unknown) {
    capabilities.setDeviceMicrophoneSupport(yes);
  }
  capabilities.setRhythmGroupSupport(yes);
  capabilities.setRhythmSegmentCount(3);
  capabilities.setBrightnessEncoding(BrightnessEncoding::TwoBytes);
  capabilities.setProtocolVersion(2);
}

RhythmGroupState mockRhythmGroupState(const QString& deviceId) {
  uint32_t first = 0x811C9DC5;
  uint32_t second = 0x9E3779B9;
  for (const QChar character : deviceId) {
    first = (first ^ character.unicode()) * 16777619u;
    second = character.unicode() ^ (second * 33u);
  }
  constexpr int rosterFlag = 0x80;
  return {.extended = true,
          .operation = RhythmGroupOperation::Idle,
          .rawOperation = int(RhythmGroupOperation::Idle),
          .result = RhythmGroupLastResult::Ok,
          .rawResult = int(RhythmGroupLastResult::Ok),
          .networkRole = RhythmGroupNetworkRole::NotJoined,
          .flags = rosterFlag,
          .eui = {{0xF3, uint8_t(first >> 24), uint8_t(first >> 16), uint8_t(first >> 8),
                   uint8_t(first), uint8_t(second >> 16), uint8_t(second >> 8),
                   uint8_t((second & 0xFE) | 1)}},
          .musicRole = RhythmGroupMusicRole::Unassigned,
          .peer = ZigbeeEui64(),
          .followers = QList<RhythmGroupMemberSlot>()};
}

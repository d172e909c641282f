#include <gtest/gtest.h>

#include "ble_adapter.h"
#include "ble_packet.h"
#include "light_values.h"
#include "rhythm_group_status.h"

namespace {

// Who helps a user reads these in the log, and searches for them.
TEST(RecordTexts, AreTheSameInEveryLog) {
  const ZigbeeEui64 address{{0x00, 0x12, 0x4b, 0x00, 0x1c, 0xa1, 0xb2, 0xc3}};
  const RhythmGroupState group{.extended = true,
                               .operation = RhythmGroupOperation::Joining,
                               .result = RhythmGroupLastResult::Timeout,
                               .networkRole = RhythmGroupNetworkRole::PrivateFollower,
                               .followerCount = 2,
                               .flags = 0x0a,
                               .eui = address,
                               .shortPan = 0x12f,
                               .channel = 15,
                               .musicRole = RhythmGroupMusicRole::Follower};
  const struct {
    QString text;
    const char* expected;
  } cases[] = {
      {BlePacket(CommandType::RhythmGroup, QByteArray(3, 0)).toString(),
       "BlePacket(cmd: 0x7f30, len: 3)"},
      {DeviceInfo{5, 1, 2, 90, 7, "00S2", FirmwareType::Boot}.toString(),
       "DeviceInfo(colorPoints: 5, deviceType: 1, deviceIcon: 2, softwareVersion: 90, "
       "hardwareVersion: 7, modelNumber: 00S2, firmwareType: boot)"},
      {PowerOnSettings{.option = PowerOnOption::LastUsed}.toString(),
       "PowerOnSettings(option: PowerOnOption.lastUsed, brightness: 255, colorTemp: 6500, "
       "x1: null, y1: null)"},
      {PowerOnSettings{.option = PowerOnOption::Custom, .color = {0.5, 1}}.toString(),
       "PowerOnSettings(option: PowerOnOption.custom, brightness: 255, colorTemp: 6500, "
       "x1: 32768, y1: 65535)"},
      {DeviceMicSettings{.mode = DeviceMicMode::Music, .colors = QList<XyPoint>(5), .brightness = 9}
           .toString(),
       "DeviceMicSettings(mode: DeviceMicMode.music, sensitivity: 2, brightness: 9, "
       "offTimeMinutes: 5, colorsCount: 5)"},
      {DeviceMicSettings().toString(),
       "DeviceMicSettings(mode: DeviceMicMode.unknown, sensitivity: 2, brightness: null, "
       "offTimeMinutes: 5, colorsCount: null)"},
      {toString(SceneColorPoint{0.25, 0.5, 0xff102030, -1, 0}),
       "XyyColorData(x: 0.25, y: 0.5, rgb: #ff102030, normalized: (-1, 0))"},
      {AdapterScanResult{.id = "AA", .name = "100%1"}.toString(),
       "AdapterScanResult(id: AA, name: 100%1, rssi: -100)"},
      {AdapterException(AdapterErrorType::ScanFailed, "busy").what(),
       "AdapterException: busy [type: AdapterErrorType.scanFailed]"},
      {AdapterException(AdapterErrorType::WriteFailed, "lost", "AA").what(),
       "AdapterException: lost (device: AA) [type: AdapterErrorType.writeFailed]"},
      {address.toString(), "ZigbeeEui64(00124B001CA1B2C3)"},
      {ZigbeeExtPanId{address.bytes}.toString(), "ZigbeeExtPanId(00124B001CA1B2C3)"},
      {RhythmGroupMemberSlot{1, address, true}.toString(),
       "RhythmGroupMemberSlot(slot: 1, eui: 00124B001CA1B2C3, confirmed: true)"},
      {group.toString(),
       "RhythmGroupState(ext=true, ver=1, op=RhythmGroupOperation.joining, "
       "res=RhythmGroupLastResult.timeout, netRole=RhythmGroupNetworkRole.privateFollower, "
       "musicRole=RhythmGroupMusicRole.follower, count=2, flags=0x0a, eui=00124B001CA1B2C3, "
       "extPan=0000000000000000, shortPan=0x012f, ch=15, reserved=0x00)"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.text, c.expected);
}

}  // namespace

#include "ble_packet.h"

#include <gtest/gtest.h>

#include "command_requests.h"
#include "crc8.h"

namespace {

QByteArray hex(const char* text) { return QByteArray::fromHex(text); }

// A frame as the other side makes it, with a checksum that this side had no hand in.
QByteArray sealed(const char* text) {
  const QByteArray bytes = hex(text);
  return bytes + char(simulatedCrc8(bytes));
}

TEST(BlePacket, TravelsInItsFrame) {
  const struct {
    const char* what;
    BlePacket packet;
    const char* frame;
  } cases[] = {
      {"switch on", BlePacket(CommandType::PowerOnOff, hex("01")), "ae0009010189"},
      {"read the mode", BlePacket(CommandType::CurrentMode), "ae00120046"},
      {"daylight on a strip", colorRequest(QList<XyPoint>(5, whiteD65)),
       "ae000314500d5439500d5439500d5439500d5439500d543945"},
      {"half bright", brightnessRequest(0.5, BrightnessEncoding::TwoBytes), "ae00020213884d"},
      {"half bright, for older lights", brightnessRequest(0.5, BrightnessEncoding::OneByte),
       "ae0002017f18"},
      {"a cold white", colorTemperatureRequest(6500), "ae000402196431"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.packet.frame().toHex(), c.frame) << c.what;
  EXPECT_EQ(computeFrameCrc8("123456789"), 0xF4);
}

TEST(BlePacket, OnlyWholeAndUndamagedOnesAreRead) {
  const struct {
    const char* what;
    QByteArray bytes;
    const char* payload;  // None: refused.
  } cases[] = {
      {"as it was sent", sealed("ae00090101"), "01"},
      {"without a payload", sealed("ae001200"), ""},
      {"padded before the checksum", sealed("ae0009010155"), "01"},
      {"damaged", hex("ae0009010188"), nullptr},
      {"cut off", hex("ae000901"), nullptr},
      {"fewer bytes than it promises", sealed("ae0009030102"), nullptr},
      {"another start byte", sealed("af00090101"), nullptr},
      {"a command that does not exist", sealed("ae001a00"), nullptr},
      {"nothing at all", {}, nullptr},
  };
  for (const auto& c : cases) {
    const auto packet = parseBlePacket(c.bytes);
    ASSERT_EQ(packet.has_value(), c.payload != nullptr) << c.what;
    if (packet) {
      EXPECT_EQ(packet->payload().toHex(), c.payload) << c.what;
    }
  }
}

TEST(BlePacket, LogsKeepTheSecretsOfAGroup) {
  EXPECT_EQ(describePacketForLog(0x0009, hex("01")), "cmd=0x0009 len=1");
  EXPECT_EQ(describePacketForLog(0x7F30, hex("05aabb")), "cmd=0x7f30 op=0x05 len=3 [redacted]");
  EXPECT_EQ(describePacketForLog(0x7F30, {}), "cmd=0x7f30 op=none len=0 [redacted]");
}

}  // namespace

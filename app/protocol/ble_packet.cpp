#include "ble_packet.h"

namespace {

constexpr char kStart = char(0xAE);
constexpr qsizetype kHeadSize = 4;
constexpr qsizetype kFrameOverhead = kHeadSize + 1;

QString commandText(int code) { return QStringLiteral("0x%1").arg(code, 4, 16, QChar(u'0')); }

}  // namespace

BlePacket::BlePacket(CommandType command, const QByteArray& payload)
    : command_(command), payload_(payload), frame_(encodeBlePacket(command, payload)) {}

QString BlePacket::toString() const {
  return QStringLiteral("BlePacket(cmd: %1, len: %2)")
      .arg(commandText(int(command_)))
      .arg(payload_.size());
}

QByteArray encodeBlePacket(CommandType command, const QByteArray& payload) {
  Q_ASSERT(payload.size() <= 255);
  const int code = int(command);
  QByteArray frame;
  frame.reserve(payload.size() + kFrameOverhead);
  frame.append(kStart).append(char(code >> 8)).append(char(code)).append(char(payload.size()));
  frame.append(payload);
  return frame.append(char(computeFrameCrc8(frame)));
}

std::optional<BlePacket> parseBlePacket(QByteArrayView bytes) {
  if (bytes.size() < kFrameOverhead || bytes[0] != kStart) return {};
  const auto command = commandTypeFromCode(uint8_t(bytes[1]) << 8 | uint8_t(bytes[2]));
  if (!command || uint8_t(bytes.back()) != computeFrameCrc8(bytes.chopped(1))) return {};
  // Some lights pad their packets: the checksum is always the last byte, wherever the payload ends.
  const qsizetype length = uint8_t(bytes[3]);
  if (bytes.size() < length + kFrameOverhead) return {};
  return BlePacket(*command, bytes.sliced(kHeadSize, length).toByteArray());
}

uint8_t computeFrameCrc8(QByteArrayView bytes) {
  uint8_t crc = 0;
  for (const char byte : bytes) {
    crc ^= uint8_t(byte);
    for (int bit = 0; bit < 8; ++bit) crc = uint8_t(crc & 0x80 ? (crc << 1) ^ 0x07 : crc << 1);
  }
  return crc;
}

std::optional<CommandType> commandTypeFromCode(int code) {
  if (!QMetaEnum::fromType<CommandType>().valueToKey(code)) return {};
  return CommandType(code);
}

QString describePacketForLog(int code, QByteArrayView payload) {
  const QString length = QString::number(payload.size());
  if (code != int(CommandType::RhythmGroup)) {
    return QStringLiteral("cmd=%1 len=%2").arg(commandText(code), length);
  }
  const QString operation = payload.isEmpty()
                                ? QStringLiteral("none")
                                : QStringLiteral("0x") + formatHexBytes(payload.first(1));
  return QStringLiteral("cmd=%1 op=%2 len=%3 [redacted]").arg(commandText(code), operation, length);
}

QString formatHexBytes(QByteArrayView bytes) {
  return QString::fromLatin1(QByteArray::fromRawData(bytes.data(), bytes.size()).toHex(' '));
}

bool carriesSecrets(CommandType command) {
  switch (command) {
    case CommandType::MatterPairingCode:
    case CommandType::MatterQRCode:
    case CommandType::GetPinCode:
    case CommandType::RhythmGroup:
      return true;
    default:
      return false;
  }
}

#pragma once

#include <QByteArray>
#include <QString>
#include <cstdint>
#include <optional>

#include "command_type.h"

// One command to a light, or its answer. On the air:
//   AE | command, 2 bytes | payload length, 1 byte | payload | checksum over all before it
// Numbers of several bytes travel high byte first.
class BlePacket {
 public:
  // A payload has at most 255 bytes.
  explicit BlePacket(CommandType command, const QByteArray& payload = {});

  CommandType command() const { return command_; }
  const QByteArray& payload() const { return payload_; }
  // The bytes that travel.
  const QByteArray& frame() const { return frame_; }

  QString toString() const;

 private:
  CommandType command_;
  QByteArray payload_;
  QByteArray frame_;
};

QByteArray encodeBlePacket(CommandType command, const QByteArray& payload);
// Nothing for anything but a whole and undamaged packet of a known command.
std::optional<BlePacket> parseBlePacket(QByteArrayView bytes);

uint8_t computeFrameCrc8(QByteArrayView bytes);
std::optional<CommandType> commandTypeFromCode(int code);

// For logs: the command and the length, never the content.
QString describePacketForLog(int code, QByteArrayView payload);
// For logs: "ae 00 09".
QString formatHexBytes(QByteArrayView bytes);
// Whether packets of this command carry a setup code or a network key, which no log may show.
bool carriesSecrets(CommandType command);

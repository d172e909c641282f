/*
 * Packs a command and its payload between a start byte and a checksum, and unpacks them again.
 * open() returns nothing unless start, length and checksum all fit.
 */
#include "light_frame.h"

#include "crc8.h"

QByteArray LightFrame::seal() const {
  // The length has one byte, so a payload may have at most 255.
  QByteArray bytes = char(0xAE) + bytesOf(command) + char(payload.size()) + payload;
  return bytes.append(char(simulatedCrc8(bytes)));
}

std::optional<LightFrame> LightFrame::open(const QByteArray& bytes) {
  if (bytes.size() < 5 || uint8_t(bytes[0]) != 0xAE) return {};
  if (bytes.size() != uint8_t(bytes[3]) + 5) return {};
  // The checksum of bytes that end with their own checksum is zero.
  if (simulatedCrc8(bytes) != 0) return {};
  return LightFrame{wordAt(bytes, 1), bytes.mid(4).chopped(1)};
}

QByteArray bytesOf(uint16_t number) {
  return QByteArray().append(char(number >> 8)).append(char(number));
}

QByteArray bytesOf(uint32_t number) {
  return bytesOf(uint16_t(number >> 16)) + bytesOf(uint16_t(number));
}

uint16_t wordAt(const QByteArray& bytes, qsizetype place) {
  // Without uint8_t, a signed char from 0x80 up would spoil the high byte.
  return uint16_t(uint8_t(bytes.at(place)) << 8 | uint8_t(bytes.at(place + 1)));
}

uint32_t longAt(const QByteArray& bytes, qsizetype place) {
  return uint32_t(wordAt(bytes, place)) << 16 | wordAt(bytes, place + 2);
}

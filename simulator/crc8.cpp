/*
 * Computes the checksum bit by bit, high bit first, without a lookup table.
 */
#include "crc8.h"

uint8_t simulatedCrc8(QByteArrayView bytes) {
  uint8_t crc = 0;
  for (const char byte : bytes) {
    crc ^= uint8_t(byte);
    for (int bit = 0; bit < 8; ++bit) crc = uint8_t(crc & 0x80 ? (crc << 1) ^ 0x07 : crc << 1);
  }
  return crc;
}

#pragma once

#include <QByteArray>
#include <cstdint>

// The checksum of a packet: polynomial 0x07, start 0.
uint8_t simulatedCrc8(QByteArrayView bytes);

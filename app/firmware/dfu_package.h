#pragma once

#include <QByteArray>
#include <stdexcept>

// What a light takes: the init packet, by which it knows the image, and the image itself.
struct DfuPackage {
  QByteArray initPacket;
  QByteArray image;
};

struct DfuFormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Reads the archive in which the vendor hands out firmware. Throws DfuFormatError for anything that
// is not exactly that, before much memory is spent on it.
DfuPackage readDfuPackage(const QByteArray& archive);

#pragma once

#include <QByteArray>
#include <QList>
#include <cstdint>
#include <optional>

// What a light returns as when it has taken new firmware. The images of simulated lights begin with
// it: number, type, version.
struct FirmwareImage {
  enum Type : uint8_t { Zigbee, Matter, Boot };

  QByteArray number = "LS05";  // Four characters.
  uint8_t type = Zigbee;
  uint16_t version = 0;

  // The rest of the image differs with every version.
  QByteArray bytes(qsizetype size = 100'000) const;
  static std::optional<FirmwareImage> read(const QByteArray& image);
};

// What a light has to know before it takes an image: how long it is, and its hash.
QByteArray initPacketOf(const QByteArray& image);

// The archive in which a vendor hands out an image.
QByteArray firmwarePackage(const QByteArray& image);

struct ArchiveEntry {
  QByteArray name;
  QByteArray content;
};
QByteArray zipArchive(const QList<ArchiveEntry>& entries);

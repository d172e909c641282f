/*
 * Makes the firmware that simulated lights take, and the packages in which it is handed out. An
 * image is a short head of facts followed by noise that depends on them alone; read() needs just
 * the head. firmwarePackage() puts the image, its init packet and a manifest into a zip archive
 * that is built wholly in memory. A failing zip call ends in an exception.
 */
#include "firmware_image.h"

#include <zip.h>

#include <QCryptographicHash>
#include <QRandomGenerator>
#include <memory>
#include <stdexcept>

#include "light_frame.h"

namespace {

constexpr qsizetype kNumberSize = 4;
// Four characters, one byte of type, two of version: 7 bytes.
constexpr qsizetype kFactsSize = kNumberSize + 3;

void require(bool ok) {
  if (!ok) throw std::runtime_error("The archive could not be written");
}

void add(zip_t* archive, const ArchiveEntry& entry) {
  const QByteArray& content = entry.content;
  // The zero leaves the buffer with us: libzip reads it only when the archive is closed, so the
  // entries must live until then.
  zip_source_t* source = zip_source_buffer(archive, content.constData(), content.size(), 0);
  const zip_int64_t place =
      source ? zip_file_add(archive, entry.name, source, ZIP_FL_ENC_UTF_8) : -1;
  require(place >= 0);
  // The same image is the same package whenever it is made, or each start would offer a new one.
  constexpr time_t kNewYear2026 = 1'767'225'600;
  require(zip_file_set_mtime(archive, zip_uint64_t(place), kNewYear2026, 0) == 0);
}

}  // namespace

QByteArray FirmwareImage::bytes(qsizetype size) const {
  // LS05 of type 0 and version 261 begins 4C 53 30 35 00 01 05.
  QByteArray image = number + char(type) + bytesOf(version);
  QRandomGenerator noise(qHash(image, 0));  // Any other seed differs from start to start.
  while (image.size() < size) image += char(noise.bounded(256));
  return image;
}

std::optional<FirmwareImage> FirmwareImage::read(const QByteArray& image) {
  if (image.size() < kFactsSize || image[kNumberSize] > Boot) return {};
  return FirmwareImage{image.first(kNumberSize), uint8_t(image[kNumberSize]),
                       wordAt(image, kNumberSize + 1)};
}

QByteArray initPacketOf(const QByteArray& image) {
  // Four bytes of length and 32 of hash.
  return bytesOf(uint32_t(image.size())) +
         QCryptographicHash::hash(image, QCryptographicHash::Sha256);
}

QByteArray firmwarePackage(const QByteArray& image) {
  return zipArchive({{"manifest.json", R"({"manifest":{"application":{)"
                                       R"("dat_file":"light.dat","bin_file":"light.bin"}}})"},
                     {"light.dat", initPacketOf(image)},
                     {"light.bin", image}});
}

QByteArray zipArchive(const QList<ArchiveEntry>& entries) {
  zip_source_t* whole = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  require(whole);
  zip_source_keep(whole);  // The archive gives up its own hold when it is closed.
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> hold(whole, zip_source_free);
  zip_t* archive = zip_open_from_source(whole, ZIP_TRUNCATE, nullptr);
  require(archive);
  for (const ArchiveEntry& entry : entries) add(archive, entry);
  // Only closing writes the archive into the source, so its size is asked for afterwards.
  require(zip_close(archive) == 0);

  zip_stat_t facts;
  require(zip_source_stat(whole, &facts) == 0 && zip_source_open(whole) == 0);
  QByteArray bytes(qsizetype(facts.size), Qt::Uninitialized);
  // Kept in a variable so that the source is closed before a short read throws.
  const bool isWhole = zip_source_read(whole, bytes.data(), facts.size) == zip_int64_t(facts.size);
  zip_source_close(whole);
  require(isWhole);
  return bytes;
}

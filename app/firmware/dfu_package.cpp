#include "dfu_package.h"

#include <zip.h>

#include <QJsonDocument>
#include <QJsonObject>
#include <QStringDecoder>
#include <memory>

namespace {

const QString kManifest = QStringLiteral("manifest.json");
// Lights have a megabyte or two. An archive can promise, and unpack to, gigabytes.
constexpr zip_uint64_t kLargestEntry = 16 * 1024 * 1024;

[[noreturn]] void fail(const QString& text) { throw DfuFormatError(text.toStdString()); }

class Archive {
 public:
  explicit Archive(const QByteArray& bytes) {
    zip_source_t* source = zip_source_buffer_create(bytes.constData(), bytes.size(), 0, nullptr);
    if (source) zip_.reset(zip_open_from_source(source, ZIP_RDONLY, nullptr));
    if (zip_) return;
    zip_source_free(source);
    fail(QStringLiteral("The firmware package is no ZIP archive"));
  }

  QByteArray read(const QString& name) const {
    const QByteArray path = name.toUtf8();
    zip_stat_t facts;
    if (zip_stat(zip_.get(), path.constData(), 0, &facts) != 0 || facts.size == 0) {
      fail(QStringLiteral("DFU ZIP is missing a nonempty ") + name);
    }
    if (facts.size > kLargestEntry) fail(name + QStringLiteral(" is too large for a light"));
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
        zip_fopen_index(zip_.get(), facts.index, 0), zip_fclose);
    QByteArray content(qsizetype(facts.size), Qt::Uninitialized);
    char more = 0;
    const bool isWhole =
        file && zip_fread(file.get(), content.data(), facts.size) == zip_int64_t(facts.size) &&
        zip_fread(file.get(), &more, 1) == 0;  // Reading to the end compares the checksum as well.
    if (!isWhole) fail(name + QStringLiteral(" is damaged"));
    return content;
  }

 private:
  std::unique_ptr<zip_t, void (*)(zip_t*)> zip_{nullptr, zip_discard};
};

QJsonObject applicationOf(const QByteArray& manifest) {
  QStringDecoder utf8(QStringDecoder::Utf8);
  const QString text = utf8(manifest);
  if (utf8.hasError()) fail(QStringLiteral("The DFU manifest is no text"));
  const QJsonValue entries =
      QJsonDocument::fromJson(text.toUtf8()).object().value(QStringLiteral("manifest"));
  if (entries.toObject().size() != 1)
    fail(QStringLiteral("Expected a single Nordic DFU application"));
  const QJsonValue application = entries.toObject().value(QStringLiteral("application"));
  if (!application.isObject()) fail(QStringLiteral("DFU manifest is missing the application"));
  return application.toObject();
}

QString fileName(const QJsonObject& application, const QString& key) {
  const QString name = application.value(key).toString();
  if (name.isEmpty()) fail(QStringLiteral("DFU manifest is missing a file name"));
  return name;
}

}  // namespace

DfuPackage readDfuPackage(const QByteArray& bytes) {
  const Archive archive(bytes);
  const QJsonObject application = applicationOf(archive.read(kManifest));
  const QString initPacket = fileName(application, QStringLiteral("dat_file"));
  const QString image = fileName(application, QStringLiteral("bin_file"));
  if (initPacket == image || initPacket == kManifest || image == kManifest) {
    fail(QStringLiteral("DFU application entries must be distinct"));
  }
  return {archive.read(initPacket), archive.read(image)};
}

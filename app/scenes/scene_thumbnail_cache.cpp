/*
 * Keeps the scenes' pictures on disk and makes them from photos and drawings. A new picture passes
 * through prepareSceneThumbnail(), which decodes, crops and scales it on a worker thread, then
 * through prepare(), which writes it under a name that ends in its time. finishSaving() later
 * renames it to the name that url() and load() look for, or deletes it. Failures end in the log
 * and in an empty or false result, except in makeSquareThumbnail(), which throws.
 */
#include "scene_thumbnail_cache.h"

#include <QBuffer>
#include <QDateTime>
#include <QImageReader>
#include <QJsonDocument>
#include <QJsonObject>
#include <QtConcurrentRun>
#include <filesystem>

#include "log.h"
#include "tasks.h"
#include "whole_file.h"

namespace {

constexpr int thumbnailSize = 200;

// Prepared pictures have the time behind this.
const QString pictureEnding = QStringLiteral("_thumbnail.png");

// In one step: whoever looks finds the old file or the new one.
bool replaceFile(const QString& path, const QString& newFile, QString* problem) {
  std::error_code error;
  // An existing target is replaced, where QFile::rename() would refuse. With the error code passed
  // in, a failed rename is reported and not thrown.
  std::filesystem::rename(newFile.toStdU16String(), path.toStdU16String(), error);
  if (error) *problem = QString::fromStdString(error.message());
  return !error;
}

// Runs on a worker thread. What can't be decoded becomes an empty array here, so whoever awaits
// the result meets no exception for it.
QByteArray thumbnailOrNothing(const QByteArray& picture) {
  if (picture.isEmpty()) return {};
  try {
    return makeSquareThumbnail(picture, thumbnailSize);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("图片处理失败: ") + QString::fromUtf8(error.what()));
    return {};
  }
}

}  // namespace

QString SceneThumbnailCache::folder() const {
  try {
    return dataFolder_().filePath(QStringLiteral("scene_thumbnails"));
  } catch (const std::exception& error) {
    appLog(QStringLiteral("从缓存加载图片失败: ") + QString::fromUtf8(error.what()));
    return {};
  }
}

QUrl pictureUrl(const QString& file) {
  QUrl url = QUrl::fromLocalFile(file);
  // Set apart from the path, since fromLocalFile() takes a question mark as part of the file's
  // name.
  url.setQuery(QString::number(QFileInfo(file).lastModified().toMSecsSinceEpoch()));
  return url;
}

QString SceneThumbnailCache::fileOf(const QString& key) const {
  return folder() + u'/' + key + pictureEnding;
}

QUrl SceneThumbnailCache::url(const QString& key) const {
  const QString file = fileOf(key);
  // Without the check of the key, an empty one would look for a file named by the ending alone.
  return key.isEmpty() || !QFileInfo::exists(file) ? QUrl() : pictureUrl(file);
}

QByteArray SceneThumbnailCache::load(const QString& key) const {
  QFile file(fileOf(key));
  return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Takes only the finished picture. One that is still prepared has a longer name and is left to
// finishSaving().
void SceneThumbnailCache::remove(const QString& key) const {
  QFile file(fileOf(key));
  if (!file.exists()) return;
  appLog(file.remove() ? QStringLiteral("已删除缓存图片: ") + key
                       : QStringLiteral("删除缓存图片失败: ") + file.errorString());
}

bool SceneThumbnailCache::prepare(const QString& key, const QByteArray& png, qint64 savedAt) const {
  QDir().mkpath(folder());
  QString problem;
  // Key "a" saved at 1700 becomes "a_thumbnail.png.1700", which url() and load() don't see yet.
  if (!writeWholeFile(fileOf(key) + u'.' + QString::number(savedAt), png, &problem)) {
    appLog(QStringLiteral("保存图片到缓存失败: ") + problem);
    return false;
  }
  // A failure in here is only logged: the picture counts as prepared all the same.
  updateMetadata(key, png.size());
  return true;
}

// Goes through the prepared files of all keys, so the hash must name each scene whose picture is
// to stay. A key that is missing counts as time 0, which doesn't match a file ending in 1700, and
// that file is deleted.
void SceneThumbnailCache::finishSaving(const QHash<QString, qint64>& savedAtByKey) const {
  const QDir folder(this->folder());
  for (const QString& name : folder.entryList({u'*' + pictureEnding + QStringLiteral(".*")})) {
    const QString key = name.section(pictureEnding, 0, 0);
    const QString prepared = folder.filePath(name);
    if (QString::number(savedAtByKey.value(key)) != name.section(u'.', -1)) {
      QFile::remove(prepared);  // Its scene was never saved.
    } else if (QString problem; !replaceFile(fileOf(key), prepared, &problem)) {
      appLog(QStringLiteral("保存图片到缓存失败: ") + problem);  // The next start tries again.
    } else {
      appLog(QStringLiteral("图片已保存到缓存: ") + key);
    }
  }
}

// For the support: which pictures were written when.
void SceneThumbnailCache::updateMetadata(const QString& key, qint64 size) const {
  // Beside the folder of the pictures, not in it.
  const QString path = QFileInfo(folder()).dir().filePath(QStringLiteral("cache_metadata.json"));
  QFile file(path);
  const QByteArray text = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray("{}");
  file.close();
  QJsonParseError error;
  // Text that is no JSON object is left as it is on disk and only logged; a missing file starts as
  // an empty object.
  const QJsonDocument document = QJsonDocument::fromJson(text, &error);
  QString problem = document.isObject() ? QString() : error.errorString();
  if (document.isObject()) {
    QJsonObject pictures = document.object();
    pictures[QStringLiteral("scene_") + key] =
        QJsonObject{{QStringLiteral("size"), size},
                    {QStringLiteral("timestamp"), QDateTime::currentMSecsSinceEpoch()}};
    writeWholeFile(path, QJsonDocument(pictures).toJson(), &problem);
  }
  if (!problem.isEmpty()) appLog(QStringLiteral("更新缓存元数据失败: ") + problem);
}

// ---- Making them

QCoro::Task<QByteArray> prepareSceneThumbnail(QByteArray picture) {
  const QFuture<QByteArray> made = QtConcurrent::run(thumbnailOrNothing, picture);
  co_return co_await made;
}

QCoro::Task<QByteArray> prepareSceneThumbnail(QString pictureFile) {
  // The file is read on the worker thread, too. The lambda has its own copy of the name, so it
  // doesn't depend on this coroutine still being there.
  const QFuture<QByteArray> made = QtConcurrent::run([pictureFile] {
    QFile file(pictureFile);
    if (file.open(QIODevice::ReadOnly)) return thumbnailOrNothing(file.readAll());
    appLog(QStringLiteral("图片处理失败: ") + file.errorString());
    return QByteArray();
  });
  co_return co_await made;
}

// For 4000 x 3000 and size 200 the reader delivers 266 x 200, the crop starts at x = 33 and leaves
// 200 x 200, and the last scaling has nothing more to do.
QByteArray makeSquareThumbnail(const QByteArray& picture, int size) {
  QBuffer input;
  input.setData(picture);
  QImageReader reader(&input);
  // Turns a photo as its orientation tag says. A quarter turn swaps the sides only after scaling,
  // which does no harm to a centred square.
  reader.setAutoTransform(true);
  // A large photo need not be unpacked whole, and a drawing is sharp at any size.
  const QSize whole = reader.size();
  // The shorter side becomes `size`. 10 x 20000 would grow to 200 x 400000, which is 80 million
  // pixels and over the limit below.
  const QSize scaled = whole.scaled(size, size, Qt::KeepAspectRatioByExpanding);
  // A thin line would become a huge picture.
  const bool isThin = qint64(scaled.width()) * scaled.height() > 40'000'000;
  // Qt scales a picture with a palette to one with a palette: two colours become black and white.
  const bool hasPalette =
      QImage::toPixelFormat(reader.imageFormat()).colorModel() == QPixelFormat::Indexed;
  // Otherwise the picture is read in its full size, and only the last scaling changes it.
  if (whole.isValid() && !isThin && !hasPalette) reader.setScaledSize(scaled);
  QImage image = reader.read();
  if (image.isNull()) throw std::runtime_error("Can not decode image");
  const int side = std::min(image.width(), image.height());
  image = image.copy((image.width() - side) / 2, (image.height() - side) / 2, side, side);
  // Before the scaling, so that it can blend colours which the palette lacks.
  if (hasPalette) image.convertTo(QImage::Format_ARGB32);
  image = image.scaled(size, size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  QBuffer png;
  // The buffer needn't be opened first: the image writer opens a closed device itself.
  image.save(&png, "PNG");
  return png.data();
}

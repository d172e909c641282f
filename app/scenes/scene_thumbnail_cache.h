#pragma once

#include <QCoroTask>
#include <QDir>
#include <QHash>
#include <QUrl>
#include <functional>

// The pictures of the user's scenes: small square PNGs, each in a file named by its scene's icon
// key. Nothing here throws: a scene without its picture is still a scene.
class SceneThumbnailCache {
 public:
  // `dataFolder` is asked when the first picture is.
  explicit SceneThumbnailCache(std::function<QDir()> dataFolder)
      : dataFolder_(std::move(dataFolder)) {}

  // Empty: there is none.
  QUrl url(const QString& key) const;
  QByteArray load(const QString& key) const;
  void remove(const QString& key) const;

  // A picture is saved in two steps, with the scene's row between them. The first puts it beside
  // the old one. The second exchanges them, if the row was indeed written at the time that the
  // picture belongs to; it also finds what the program left when it was ended between the two.
  bool prepare(const QString& key, const QByteArray& png, qint64 savedAt) const;
  void finishSaving(const QHash<QString, qint64>& savedAtByKey) const;

 private:
  QString folder() const;
  QString fileOf(const QString& key) const;
  void updateMetadata(const QString& key, qint64 size) const;

  std::function<QDir()> dataFolder_;
};

// For QML, which goes on showing the old picture under an old address: a file that was changed has
// another one.
QUrl pictureUrl(const QString& file);

// The thumbnail of a photo or any other picture, made in the background. Empty when the picture
// can't be read.
QCoro::Task<QByteArray> prepareSceneThumbnail(QByteArray picture);
QCoro::Task<QByteArray> prepareSceneThumbnail(QString pictureFile);
// The centred square of a picture as a PNG. Throws std::runtime_error when it is none.
QByteArray makeSquareThumbnail(const QByteArray& picture, int size);

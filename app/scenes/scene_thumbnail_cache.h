#pragma once

#include <QDir>
#include <QUrl>
#include <functional>

// The pictures of the user's scenes: small square PNGs, each in a file named by its scene's icon
// key. Nothing here throws: a scene without its picture is still a scene.
class SceneThumbnailCache {
 public:
  // `dataFolder` is asked when the first picture is.
  explicit SceneThumbnailCache(std::function<QDir()> dataFolder)
      : dataFolder_(std::move(dataFolder)) {}

  // For QML, which goes on showing the old picture under an old address. Empty: there is none.
  QUrl url(const QString& key) const;
  QByteArray load(const QString& key) const;
  void remove(const QString& key);

 private:
  std::function<QDir()> dataFolder_;
};

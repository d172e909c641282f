#pragma once

#include <QDateTime>
#include <QObject>

#include "scene_library_api.h"
#include "tasks.h"

enum class SceneLibrarySource {
  Local,   // What ships with the program.
  Cache,   // What the server said once.
  Remote,  // What it says now.
};

struct SceneLibrarySnapshot {
  SceneLibrarySource source = SceneLibrarySource::Local;
  QList<SceneGroup> groups = {};
  QString version = {};      // The server's, of these groups.
  QDateTime fetchedAt = {};  // When the server last stood by them.
};

// The scenes that people can choose from, in groups. There is always a library: the server's
// newest, else the last one that it sent, else the one that ships with the program.
class SceneLibraryRepository : public QObject {
  Q_OBJECT

 public:
  struct Services {
    Clock& clock;
    SceneLibraryApiClient& server;
    ColorPointFromXy colorPointFromXy;
    std::function<QList<LibraryScene>()> presetScenes;
    // Another one for each of the vendor's servers.
    std::function<QString()> cacheFile;
  };
  explicit SceneLibraryRepository(Services services) : services_(std::move(services)) {}

  // A group that ships with the program: "default" are the preset scenes. None for an unknown key.
  std::optional<SceneGroup> localGroup(const QString& key, int sortOrder);
  // The best that can be had without the network.
  SceneLibrarySnapshot loadSnapshot();
  // Asks the server. Never fails; who asks while another waits gets the same newest answer.
  QFuture<SceneLibrarySnapshot> refresh();

 private:
  QCoro::Task<SceneLibrarySnapshot> revalidate(int request);
  std::optional<SceneLibrarySnapshot> fromServer() const;
  SceneLibrarySnapshot fallBackTo(const std::optional<SceneLibrarySnapshot>& cached);
  SceneLibrarySnapshot buildLocalSnapshot();
  std::optional<SceneLibrarySnapshot> readCacheFile() const;
  void writeCacheFile(const SceneLibrarySnapshot& snapshot) const;

  const Services services_;
  QList<SceneGroup> builtIn_;
  std::optional<SceneLibrarySnapshot> current_;  // None before anybody has asked for scenes.
  int lastRequest_ = 0;
  QFuture<SceneLibrarySnapshot> newest_;
};

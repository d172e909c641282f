/*
 * Decides which scene library is in use and keeps it in current_: the groups built into the
 * program, those of the cache file, or a fresh answer of the server. loadSnapshot does without the
 * network and prefers what the server once sent to the local groups. refresh starts a numbered
 * request; after the wait, revalidate lets only the latest one change current_, and new groups
 * also go to the file. If the server fails or has nothing new, fallBackTo chooses as it does for
 * loadSnapshot.
 */
#include "scene_library_repository.h"

#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QPointer>

#include "built_in_scenes.h"
#include "log.h"
#include "scene_library_json.h"
#include "translate.h"
#include "translation_store.h"
#include "whole_file.h"

namespace {

// Local time without an offset; Qt's ISO parser in readCacheFile takes such a time as local again.
const QString timeFormat = QStringLiteral("yyyy-MM-ddTHH:mm:ss.zzz");

void log(const QString& message) { appLog(QStringLiteral("[SceneLibraryRepository] ") + message); }

QString currentLanguageTag() {
  const LocaleCode locale = translationStore().currentLocale().value_or(systemLocale());
  // Language tags are joined by hyphens: de_DE goes out as de-DE.
  return locale.toString().replace(u'_', u'-');
}

}  // namespace

// ---- What ships with the program

std::optional<SceneGroup> SceneLibraryRepository::localGroup(const QString& key, int sortOrder) {
  if (key == QLatin1String("default")) {
    return SceneGroup{.groupId = key,
                      .groupName = translate(QStringLiteral("defaultScenes")),
                      .sortOrder = sortOrder,
                      .scenes = services_.presetScenes()};
  }
  // Built at the first call for a key other than "default", then kept. The loop copies each group,
  // so a caller's sort order doesn't get into the kept ones.
  if (builtIn_.isEmpty()) builtIn_ = builtInSceneGroups(services_.colorPointFromXy);
  for (SceneGroup group : builtIn_) {
    if (group.groupId != key) continue;
    group.sortOrder = sortOrder;
    return group;
  }
  return std::nullopt;
}

SceneLibrarySnapshot SceneLibraryRepository::buildLocalSnapshot() {
  SceneLibrarySnapshot snapshot;
  for (const char* key : {"default", "extreme", "cultural", "dark", "natural"}) {
    // Numbered by what is there already, so an unknown key leaves no gap: without "cultural",
    // "dark" would get 3.
    const auto group = localGroup(QLatin1String(key), int(snapshot.groups.size()) + 1);
    if (group) snapshot.groups << *group;
  }
  current_ = snapshot;
  return snapshot;
}

// ---- What the server said

std::optional<SceneLibrarySnapshot> SceneLibraryRepository::fromServer() const {
  // Memory goes before the file. While the local groups are in use, the file is looked at again on
  // each call.
  if (current_ && current_->source != SceneLibrarySource::Local) return current_;
  return readCacheFile();
}

SceneLibrarySnapshot SceneLibraryRepository::loadSnapshot() { return fallBackTo(fromServer()); }

SceneLibrarySnapshot SceneLibraryRepository::fallBackTo(
    const std::optional<SceneLibrarySnapshot>& cached) {
  if (cached) {
    current_ = cached;
    // Groups that are handed out again count as Cache, even if they were fetched a moment ago.
    current_->source = SceneLibrarySource::Cache;
  }
  return current_ ? *current_ : buildLocalSnapshot();
}

QFuture<SceneLibrarySnapshot> SceneLibraryRepository::refresh() {
  // The number goes up before the request starts, so that those still waiting find themselves
  // outdated when they wake.
  newest_ = toFuture(revalidate(++lastRequest_));
  return newest_;
}

QCoro::Task<SceneLibrarySnapshot> SceneLibraryRepository::revalidate(int request) {
  const QPointer self(this);
  std::optional<SceneLibrarySnapshot> cached = fromServer();
  const QString version = cached ? cached->version : QString();
  const SceneLibraryApiResponse response =
      co_await services_.server.fetchRemoteSceneGroups(currentLanguageTag(), version);
  // The repository may have been destroyed during the wait. No member may be touched then, and the
  // caller gets an empty snapshot.
  if (!self) co_return SceneLibrarySnapshot();
  if (request != lastRequest_) {
    // With requests 1 and 2 under way, 1 drops its own answer and passes on that of 2; if 3 comes
    // meanwhile, 2 waits for 3 in turn. The future is copied because newest_ may be replaced, or
    // go with the repository, during this wait.
    const QFuture<SceneLibrarySnapshot> newest = newest_;
    SceneLibrarySnapshot snapshot = co_await newest;
    co_return snapshot;
  }

  if (response.failure) {
    log(QStringLiteral("Remote fetch failed (%1), falling back to cache or local")
            .arg(response.failure->toString()));
    co_return fallBackTo(cached);
  }
  if (response.notModified) {
    log(QStringLiteral("Remote scenes not modified (304), reusing cache (version: %1)")
            .arg(version));
    // The new time is kept in memory only: a 304 doesn't write the file.
    if (cached) cached->fetchedAt = services_.clock.now();
    co_return fallBackTo(cached);
  }
  current_ = SceneLibrarySnapshot{.source = SceneLibrarySource::Remote,
                                  .groups = response.groups,
                                  .version = response.version,
                                  .fetchedAt = services_.clock.now()};
  // A failure to write is only logged, so the new groups are in use even if they can't be stored.
  writeCacheFile(*current_);
  log(QStringLiteral("Remote scenes updated (version: %1, groups: %2)")
          .arg(response.version)
          .arg(response.groups.size()));
  // The task would move out of a member that it is given as it is.
  co_return std::as_const(*current_);
}

// A file that is damaged in any way counts as none.
std::optional<SceneLibrarySnapshot> SceneLibraryRepository::readCacheFile() const {
  try {
    QFile file(services_.cacheFile());
    // A missing file is the normal case at first and isn't logged, unlike the problems that throw
    // below.
    if (!file.exists()) return std::nullopt;
    if (!file.open(QIODevice::ReadOnly)) throw std::runtime_error(file.errorString().toStdString());
    QJsonParseError error;
    const QJsonObject json = QJsonDocument::fromJson(file.readAll(), &error).object();
    if (error.error != QJsonParseError::NoError) {
      throw std::runtime_error(error.errorString().toStdString());
    }
    const SceneLibrarySnapshot snapshot{
        .source = SceneLibrarySource::Cache,
        .groups = groupsFromJson(json[QLatin1String("groups")], services_.colorPointFromXy),
        .version = json[QLatin1String("version")].toString(),
        .fetchedAt =
            QDateTime::fromString(json[QLatin1String("fetched_at")].toString(), Qt::ISODateWithMs)};
    // A file without groups, or whose top level is no object, counts as none, so that the local
    // groups get their turn.
    return snapshot.groups.isEmpty() ? std::nullopt : std::optional(snapshot);
  } catch (const std::exception& error) {
    log(QStringLiteral("Load cache failed: ") + QString::fromUtf8(error.what()));
    return std::nullopt;
  }
}

void SceneLibraryRepository::writeCacheFile(const SceneLibrarySnapshot& snapshot) const {
  const QJsonObject json{
      {QStringLiteral("cache_version"), 1},
      {QStringLiteral("version"),
       snapshot.version.isEmpty() ? QJsonValue() : QJsonValue(snapshot.version)},
      {QStringLiteral("fetched_at"), snapshot.fetchedAt.toLocalTime().toString(timeFormat)},
      {QStringLiteral("groups"), groupsToJson(snapshot.groups)}};
  QString problem;
  try {
    const QByteArray text = QJsonDocument(json).toJson(QJsonDocument::Compact);
    // writeWholeFile reports trouble by its result, cacheFile() by throwing; both end in the log
    // line below.
    if (writeWholeFile(services_.cacheFile(), text, &problem)) return;
  } catch (const std::exception& error) {  // There is no folder for it.
    problem = QString::fromUtf8(error.what());
  }
  log(QStringLiteral("Write cache failed: ") + problem);
}

#include "moc_scene_library_repository.cpp"

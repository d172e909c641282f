/*
 * Resolves the data and documents folders and copies files from the documents folder into the data
 * folder. Both migrations go through copyWhole and leave the originals where they are. A migration
 * that fails is logged and does not stop the caller, but databasePath still throws when the data
 * folder itself cannot be had.
 */
#include "storage.h"

#include <QFile>
#include <QFileInfo>
#include <QStandardPaths>
#include <algorithm>
#include <stdexcept>

#include "app_database_bootstrap.h"
#include "log.h"

namespace {

// By a temporary name: a copy cut short must not count as the file.
void copyWhole(const QString& from, const QString& to) {
  const QString unfinished = to + QStringLiteral(".copying");
  // QFile::copy refuses to overwrite, so what an interrupted run left behind has to go first.
  QFile::remove(unfinished);
  QFile source(from);
  if (!source.copy(unfinished)) throw std::runtime_error(source.errorString().toStdString());
  // The rename does not replace an existing file either: a target that is already there ends in
  // this exception.
  if (!QFile::rename(unfinished, to)) throw std::runtime_error("cannot rename the copy");
}

}  // namespace

Storage::Storage()
    : data_(QStandardPaths::writableLocation(QStandardPaths::AppDataLocation)),
      documents_(QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation)) {}

QDir Storage::dataFolder() const {
  // Without a name it would be the folder that the program was started in.
  if (data_.isEmpty()) throw std::runtime_error("Unable to get application support directory");
  // mkpath also succeeds when the folder is already there, so repeated calls do no harm.
  if (!QDir().mkpath(data_)) throw std::runtime_error("Cannot create " + data_.toStdString());
  return data_;
}

bool Storage::isHeldByAnother() const {
  // The star also takes in files that extend the database's name. Files that do not exist are not
  // listed, so an empty folder counts as not held.
  const QStringList names{QStringLiteral("preferences.json"), QStringLiteral("vantrel_app.db*")};
  return std::ranges::any_of(QDir(data_).entryInfoList(names), [](const QFileInfo& file) {
    // A read-only file is left out, as opening it for writing would fail without anybody holding
    // it. The temporary QFile closes again at once.
    return file.isWritable() && !QFile(file.filePath()).open(QIODevice::ReadWrite);
  });
}

QDir Storage::documentsFolder() const {
  if (documents_.isEmpty()) {
    throw std::runtime_error("Unable to get application documents directory");
  }
  return documents_;
}

void Storage::migrateLegacyFiles(const QStringList& names) const {
  try {
    const QDir documents = documentsFolder();
    const QDir data = dataFolder();
    for (const QString& name : names) {
      const QString from = documents.filePath(name);
      const QString to = data.filePath(name);
      // A file that is already in the data folder wins, so a later run never overwrites newer
      // contents with the old ones.
      if (!QFile::exists(from) || QFile::exists(to)) continue;
      // Caught for each name, so that one file that cannot be copied does not keep the others from
      // their turn.
      try {
        copyWhole(from, to);
        appLog(QStringLiteral("[AppStoragePath] Migrated %1 to %2").arg(name, to));
      } catch (const std::exception& error) {
        appLog(QStringLiteral("[AppStoragePath] Failed to migrate %1: %2").arg(name, error.what()));
      }
    }
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[AppStoragePath] Legacy migration check skipped: ") + error.what());
  }
}

QString Storage::databasePath() const {
  const QString name = QStringLiteral("vantrel_app.db");
  const QString path = dataFolder().filePath(name);
  // Stays as long as the copy is still to be made: after a copy, what was removed must not return.
  const QString missed = path + QStringLiteral(".missed");
  // Asked before the copy, because the answer also chooses the name that the copy gets.
  const bool isFirst = !QFile::exists(path);
  // A database without the marker is settled. With the marker, an earlier copy did not finish and
  // a database has been made since, so the older one is put beside it under the other ending.
  if (!isFirst && !QFile::exists(missed)) return path;
  try {
    const QString legacy = documentsFolder().filePath(name);
    if (!QFile::exists(legacy)) return path;
    // Opening for writing creates the empty marker. It has to exist before the copy starts, or a
    // run that breaks off in between would leave no sign to try again.
    if (!QFile(missed).open(QIODevice::WriteOnly))
      throw std::runtime_error("cannot write " + missed.toStdString());
    copyWhole(legacy, isFirst ? path : path + AppDatabaseBootstrap::olderFileEnding);
    QFile::remove(missed);
    appLog(QStringLiteral("[Database] Successfully migrated legacy db to ") + path);
  } catch (const std::exception& error) {
    appLog(QStringLiteral("[Database] Legacy db migration skipped: ") + error.what());
  }
  // Also reached after a failed copy; there may be no file at this path yet.
  return path;
}

/*
 * Gathers the log files into one zip archive on a worker thread, while the coroutine waits without
 * blocking. compressLogs flushes the log, then packLogs lists the files and pack writes them; what
 * they throw comes back through the future and ends as a log line and an empty path.
 */
#include "log_archive.h"

#include <zip.h>

#include <QCoroFuture>
#include <QFileInfo>
#include <QtConcurrentRun>
#include <memory>
#include <stdexcept>

#include "debug_log.h"
#include "log.h"
#include "tasks.h"

namespace {

// libzip takes the names of files in UTF-8 on every system.
void pack(const QFileInfoList& files, const QString& path) {
  int error = 0;
  // Unless the archive is closed well, zip_discard drops it without writing the changes.
  std::unique_ptr<zip_t, void (*)(zip_t*)> archive(
      zip_open(path.toUtf8(), ZIP_CREATE | ZIP_TRUNCATE, &error), zip_discard);
  if (!archive) throw std::runtime_error("Cannot create the archive");
  const auto require = [&](bool done) {
    if (!done) throw std::runtime_error(zip_strerror(archive.get()));
  };
  for (const QFileInfo& file : files) {
    zip_source_t* const source = zip_source_file(archive.get(), file.filePath().toUtf8(), 0, 0);
    require(source != nullptr);
    const bool isAdded =
        zip_file_add(archive.get(), file.fileName().toUtf8(), source, ZIP_FL_ENC_UTF_8) >= 0;
    // libzip owns the source only once it has been added; until then it has to be freed here.
    if (!isAdded) zip_source_free(source);
    require(isAdded);
  }
  require(zip_close(archive.get()) == 0);  // Only now are the files read.
  // A successful zip_close has already freed the archive, so the deleter must not run on it.
  static_cast<void>(archive.release());
}

QString packLogs(const QDir& data) {
  const QFileInfoList files = QDir(data.filePath(QStringLiteral("logs")))
                                  .entryInfoList({QStringLiteral("*.log")}, QDir::Files);
  if (files.isEmpty()) return {};
  const QString path = data.filePath(QStringLiteral("logs_archive.zip"));
  pack(files, path);
  return path;
}

}  // namespace

QCoro::Task<QString> compressLogs(DebugLog& log, const Storage& storage) {
  try {
    log.flush();
    const QDir data = storage.dataFolder();
    const QFuture<QString> packed = QtConcurrent::run(packLogs, data);
    const QString path = co_await packed;
    co_return path;
  } catch (...) {
    appLog(QStringLiteral("Error compressing logs: ") + describe(std::current_exception()));
  }
  co_return QString();
}

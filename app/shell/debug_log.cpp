#include "debug_log.h"

#include <QCoreApplication>
#include <QFile>
#include <QThread>
#include <QtGlobal>
#include <cstdio>

#include "log.h"

using namespace std::chrono_literals;

namespace {

DebugLog* hooked = nullptr;
QtMessageHandler console = nullptr;

void handle(QtMsgType type, const QMessageLogContext& context, const QString& message) {
  console(type, context, message);
  // Libraries print from threads of their own; the log belongs to the application's.
  const bool ours = !qApp || QThread::currentThread() == qApp->thread();
  if (!hooked || !ours) return;
  hooked->add(message);
  if (type == QtFatalMsg || type == QtCriticalMsg) hooked->flush();
}

QString withoutTrailingSpace(QString text) {
  while (!text.isEmpty() && text.back().isSpace()) text.chop(1);
  return text;
}

}  // namespace

DebugLog::~DebugLog() {
  flush();
  if (!hooked_) return;
  qInstallMessageHandler(console);
  hooked = nullptr;
}

void DebugLog::installHook() {
  if (hooked) return;
  hooked = this;
  hooked_ = true;
  console = qInstallMessageHandler(handle);
}

QString DebugLog::timestamp() const {
  return clock_.now().toString(QStringLiteral("yyyy-MM-dd HH:mm:ss.zzz"));
}

void DebugLog::openFile(const QDir& dataFolder) {
  const QDir folder(dataFolder.filePath(QStringLiteral("logs")));
  if (!folder.mkpath(QStringLiteral("."))) {
    appLog(QStringLiteral("Error initializing file logger: cannot create ") + folder.path());
    return;
  }
  deleteOldFiles(folder);
  const QString path =
      folder.filePath(clock_.now().toString(QStringLiteral("yyyy-MM-dd")) + ".log");
  QFile file(path);
  if (!file.open(QIODevice::Append)) {
    appLog(QStringLiteral("Error initializing file logger: ") + file.errorString());
    return;
  }
  path_ = path;
}

void DebugLog::deleteOldFiles(const QDir& folder) const {
  const QDateTime oldest = clock_.now().addDays(-7);
  for (const QFileInfo& file : folder.entryInfoList({QStringLiteral("*.log")}, QDir::Files)) {
    if (file.lastModified() >= oldest) continue;
    if (QFile::remove(file.filePath())) {
      appLog(QStringLiteral("Deleted old log file: ") + file.filePath());
    } else {
      appLog(QStringLiteral("Error processing log file %1: cannot delete").arg(file.filePath()));
    }
  }
}

void DebugLog::add(const QString& message) {
  constexpr int batch = 40;
  const QString text = withoutTrailingSpace(message);
  if (path_.isEmpty() || text.isEmpty()) return;
  pending_ << timestamp() + QStringLiteral(" [debugPrint] ") + text;
  if (pending_.size() >= batch) return flush();
  if (!flushTimer_.isActive()) flushTimer_.start(1s, [this] { flush(); });
}

void DebugLog::flush() {
  flushTimer_.stop();
  if (pending_.isEmpty()) return;
  const QByteArray lines = pending_.join(u'\n').toUtf8() + '\n';
  pending_.clear();
  QFile file(path_);
  if (!file.open(QIODevice::Append) || file.write(lines) != lines.size()) {
    // To the console only: the queue would never end.
    std::fprintf(stderr, "Failed to append debug log to file: %s\n",
                 qPrintable(file.errorString()));
  }
}

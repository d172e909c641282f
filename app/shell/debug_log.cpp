#include "debug_log.h"

#include <QCoreApplication>
#include <QFile>
#include <QThread>
#include <QtGlobal>
#include <cstdio>

#include "log.h"
#include "turns.h"

using namespace std::chrono_literals;

namespace {

constexpr qint64 kLongestFile = 10'000'000;

DebugLog* hooked = nullptr;
QtMessageHandler console = nullptr;

void handle(QtMsgType type, const QMessageLogContext& context, const QString& message) {
  console(type, context, message);
  if (!hooked) return;
  // The log belongs to the application's thread; what others print joins it there.
  if (qApp && QThread::currentThread() != qApp->thread()) {
    return soon([message] {
      if (hooked) hooked->add(message);
    });
  }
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
  return clock_.timestamp().toString(QStringLiteral("yyyy-MM-dd HH:mm:ss.zzz"));
}

void DebugLog::openFile(const Storage& storage) {
  try {
    const QDir folder(storage.dataFolder().filePath(QStringLiteral("logs")));
    if (!folder.mkpath(QStringLiteral("."))) {
      throw std::runtime_error("cannot create " + folder.path().toStdString());
    }
    deleteOldFiles(folder);
    path_ = folder.filePath(clock_.now().toString(QStringLiteral("yyyy-MM-dd")) + ".log");
    // Another program may hold the file for a moment: what is printed later still finds it.
    QFile file(path_);
    if (!file.open(QIODevice::Append)) throw std::runtime_error(file.errorString().toStdString());
  } catch (const std::exception& error) {
    appLog(QStringLiteral("Error initializing file logger: ") + error.what());
  }
}

void DebugLog::deleteOldFiles(const QDir& folder) const {
  const QDateTime oldest = clock_.now().addSecs(-7 * 24 * 3600);
  for (const QFileInfo& info :
       folder.entryInfoList({QStringLiteral("*.log")}, QDir::Files | QDir::CaseSensitive)) {
    if (info.lastModified() >= oldest) continue;
    QFile file(info.filePath());
    if (file.remove()) {
      appLog(QStringLiteral("Deleted old log file: ") + file.fileName());
    } else {
      appLog(QStringLiteral("Error processing log file %1: %2")
                 .arg(file.fileName(), file.errorString()));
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

// A light without power, or one that refuses, can fill a disk in a few weeks. What is newest stays.
void DebugLog::beginAnew() const {
  const QString former = path_.chopped(4) + QStringLiteral(".former.log");
  QFile::remove(former);
  QFile::rename(path_, former);
}

void DebugLog::flush() {
  flushTimer_.stop();
  if (pending_.isEmpty()) return;
  const QByteArray lines = pending_.join(u'\n').toUtf8() + '\n';
  pending_.clear();
  if (QFileInfo(path_).size() >= kLongestFile) beginAnew();
  QFile file(path_);
  if (!file.open(QIODevice::Append) || file.write(lines) != lines.size() || !file.flush()) {
    // To the console only: the queue would never end.
    std::fprintf(stderr, "Failed to append debug log to file: %s\n",
                 qPrintable(file.errorString()));
  }
}

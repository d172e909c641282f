#pragma once

#include <QDir>
#include <QStringList>

#include "clock.h"
#include "storage.h"

// Keeps what the program prints in a file a day, for the support, up to 20 MB of it. Everything
// also reaches the console as before. Lines are written in batches: a packet of a light makes
// several, thirty times a second.
class DebugLog {
 public:
  explicit DebugLog(Clock& clock) : clock_(clock), flushTimer_(clock) {}
  // Writes what is pending: the last second of a run is often the interesting one.
  ~DebugLog();
  DebugLog(const DebugLog&) = delete;
  DebugLog& operator=(const DebugLog&) = delete;

  // Listens to all that is printed from now on. One log at a time.
  void installHook();
  // Begins the day's file, and deletes files older than a week. Without a usable folder the console
  // has to do.
  void openFile(const Storage& storage);

  void add(const QString& message);
  void flush();

  // "yyyy-MM-dd HH:mm:ss.SSS"
  QString timestamp() const;
  const QString& filePath() const { return path_; }

 private:
  void deleteOldFiles(const QDir& folder) const;
  void beginAnew() const;

  Clock& clock_;
  QString path_;
  QStringList pending_;
  Timer flushTimer_;
  bool hooked_ = false;
};

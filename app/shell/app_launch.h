#pragma once

#include <QList>
#include <QString>

#include "clock.h"

// Tells in the log how long each step of the start took, up to the first picture.
class AppLaunch {
 public:
  explicit AppLaunch(Clock& clock) : clock_(clock) {}

  void start();
  void mark(const QString& label, const QString& detail = {});
  // Once in a run; later calls do nothing.
  void reportFirstFrame();

 private:
  struct Mark {
    QString label;
    qint64 step;   // Milliseconds since the mark before.
    qint64 total;  // Since the start.
    QString detail;
  };
  qint64 total() const;
  void report() const;

  Clock& clock_;
  std::optional<Clock::Milliseconds> startedAt_;
  qint64 lastMark_ = 0;
  QList<Mark> marks_;
  bool reported_ = false;
};

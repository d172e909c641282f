#pragma once

#include <QDir>
#include <QImage>
#include <QProcess>
#include <functional>

#include "screen_reader.h"

// The program as people get it, in a home of its own.
class Vantrel {
 public:
  // `home` stays as it is from one start to the next. `lights` is what VANTREL_LIGHTS says, and
  // `server` what VANTREL_SERVER does.
  explicit Vantrel(const QDir& home, const QString& lights = "simulated",
                   const QString& server = {});
  ~Vantrel();

  // Its exit code; -1 when it does not end in time or crashes.
  int exitCode();
  // Ends it as the desktop does when the user logs out.
  int end();

  ScreenReader& screen() { return screen_; }
  // What it has printed so far.
  QString output();
  bool prints(const QString& text);
  // Seconds of processor time since its start.
  double processorTime() const;

 private:
  ScreenReader screen_;
  QProcess process_;
  QString output_;
};

// Waits until it holds, for at most a minute: tests may run beside much else.
bool soon(const std::function<bool()>& holds);

// All that the screen shows now.
QImage screenPicture();
// Whether there is more to see than a few plain areas.
bool showsSomething(const QImage& picture);

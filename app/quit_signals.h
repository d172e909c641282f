#pragma once

#include <QSocketNotifier>

// Ctrl+C and the end of the desktop session end the application as cleanly as its close box does.
class QuitSignals {
 public:
  QuitSignals();

 private:
  QSocketNotifier notifier_;
};

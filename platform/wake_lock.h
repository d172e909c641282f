#pragma once

#include <QString>

// While it lives, the screen stays on and the computer awake. Where the system has no such wish,
// nothing happens.
class WakeLock {
 public:
  explicit WakeLock(const QString& reason);
  ~WakeLock();
  WakeLock(const WakeLock&) = delete;
  WakeLock& operator=(const WakeLock&) = delete;
};

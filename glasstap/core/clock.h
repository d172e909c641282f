#pragma once

#include <chrono>

namespace desktop_capture {

// Tests advance one of their own.
class Clock {
 public:
  virtual ~Clock() = default;

  // Never goes back, and has no meaning but for differences.
  virtual std::chrono::nanoseconds Now() const = 0;

  // Since 1970-01-01 UTC.
  virtual std::chrono::milliseconds SinceEpoch() const = 0;
};

class SystemClock final : public Clock {
 public:
  std::chrono::nanoseconds Now() const override {
    return std::chrono::steady_clock::now().time_since_epoch();
  }
  std::chrono::milliseconds SinceEpoch() const override {
    return std::chrono::duration_cast<std::chrono::milliseconds>(
        std::chrono::system_clock::now().time_since_epoch());
  }
};

}  // namespace desktop_capture

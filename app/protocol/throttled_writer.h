#pragma once

#include <functional>
#include <optional>

#include "clock.h"
#include "log.h"
#include "tasks.h"

// Sends the newest of many values: one at a time, at most every 100 ms. What comes in between is
// overwritten, never queued, and the last value always goes out.
template <typename T>
class ThrottledWriter {
 public:
  using Send = std::function<QCoro::Task<void>(T)>;

  ThrottledWriter(Clock& clock, Send send) : send_(std::move(send)), interval_(clock) {}

  void offer(const T& value) {
    pending_ = value;
    pump();
  }

 private:
  void pump() {
    if (busy_ || interval_.isActive() || !pending_) return;
    const T value = *std::exchange(pending_, std::nullopt);
    busy_ = true;
    interval_.start(std::chrono::milliseconds(100), [this] { pump(); });
    spawn(send(value, std::weak_ptr(alive_)), "[ThrottleManager]");
  }

  QCoro::Task<void> send(T value, std::weak_ptr<bool> alive) {
    try {
      co_await send_(value);
    } catch (...) {
      appLog(QStringLiteral("[ThrottleManager] callback failed: ") +
             describe(std::current_exception()));
    }
    if (alive.expired()) co_return;
    busy_ = false;
    pump();
  }

  Send send_;
  Timer interval_;
  std::optional<T> pending_;
  bool busy_ = false;
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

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
  using Send = std::function<QCoro::Task<bool>(T)>;  // Answers whether the light took it.
  using Refused = std::function<void()>;             // The light did not take the last value.

  ThrottledWriter(Clock& clock, Send send, Refused refused = {})
      : send_(std::move(send)), refused_(std::move(refused)), interval_(clock) {}

  void offer(const T& value) {
    pending_ = value;
    pump();
  }
  // For who has something to send that must come after the last value.
  void flush() {
    if (!pending_) return;
    T value = *std::exchange(pending_, std::nullopt);
    ++underWay_;
    interval_.start(std::chrono::milliseconds(100), [this] { pump(); });
    spawn(send(std::move(value), std::weak_ptr(alive_)), "[ThrottleManager]");
  }
  bool isWaiting() const { return pending_.has_value(); }
  // What still waits is not wanted any more.
  void drop() {
    // Not inside the member: who hears of its end may offer something new.
    const std::optional<T> dropped = std::exchange(pending_, std::nullopt);
  }

 private:
  void pump() {
    if (underWay_ == 0 && !interval_.isActive()) flush();
  }

  QCoro::Task<void> send(T value, std::weak_ptr<bool> alive) {
    bool taken = false;
    try {
      taken = co_await send_(std::move(value));
    } catch (...) {
      appLog(QStringLiteral("[ThrottleManager] callback failed: ") +
             describe(std::current_exception()));
    }
    if (alive.expired()) co_return;
    --underWay_;
    if (!taken && underWay_ == 0 && !pending_ && refused_) refused_();
    pump();
  }

  Send send_;
  Refused refused_;
  Timer interval_;
  std::optional<T> pending_;
  int underWay_ = 0;
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

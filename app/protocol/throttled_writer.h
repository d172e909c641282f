#pragma once

#include <functional>
#include <optional>

#include "clock.h"
#include "log.h"
#include "tasks.h"

// Sends the newest of many values: one at a time, at most every 100 ms. What comes in between is
// overwritten, never queued, and the last value always goes out. When the light refuses that one,
// the value comes back that it took before.
template <typename T>
class ThrottledWriter {
 public:
  using Send = std::function<QCoro::Task<bool>(T)>;  // Answers whether the light took it.
  using Refused = std::function<void(const std::optional<T>& taken)>;

  ThrottledWriter(Clock& clock, Send send, Refused refused = {})
      : send_(std::move(send)), refused_(std::move(refused)), interval_(clock) {}

  // `before` is what the light shows, as far as anybody knows.
  void offer(const T& value, const std::optional<T>& before = {}) {
    if (underWay_ == 0 && !pending_) taken_ = before;
    pending_ = value;
    pump();
  }
  // For who has something to send that must come after the last value.
  void flush() {
    if (pending_) sendPending();
  }

 private:
  void pump() {
    if (underWay_ == 0 && !interval_.isActive()) flush();
  }

  void sendPending() {
    const T value = *std::exchange(pending_, std::nullopt);
    ++underWay_;
    interval_.start(std::chrono::milliseconds(100), [this] { pump(); });
    spawn(send(value, std::weak_ptr(alive_)), "[ThrottleManager]");
  }

  QCoro::Task<void> send(T value, std::weak_ptr<bool> alive) {
    bool taken = false;
    try {
      taken = co_await send_(value);
    } catch (...) {
      appLog(QStringLiteral("[ThrottleManager] callback failed: ") +
             describe(std::current_exception()));
    }
    if (alive.expired()) co_return;
    --underWay_;
    if (taken) taken_ = value;
    if (!taken && underWay_ == 0 && !pending_ && refused_) refused_(taken_);
    pump();
  }

  Send send_;
  Refused refused_;
  Timer interval_;
  std::optional<T> pending_;
  std::optional<T> taken_;
  int underWay_ = 0;
  std::shared_ptr<bool> alive_ = std::make_shared<bool>(true);
};

#pragma once

#include <QDateTime>
#include <QFuture>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

// All time that the application waits for or notes down. Tests hand in a SteppedClock and play an
// hour in a millisecond.
class Clock {
 public:
  using Milliseconds = std::chrono::milliseconds;

  Clock() = default;
  Clock(const Clock&) = delete;
  Clock& operator=(const Clock&) = delete;
  virtual ~Clock() = default;

  // The local date and time.
  virtual QDateTime now() const = 0;
  // Time since some fixed point. Never goes back, whatever happens to the date.
  virtual Milliseconds elapsed() const = 0;

  // Runs `action` once, from the event loop. A delay of zero still lets the current event end.
  virtual uint64_t schedule(Milliseconds delay, std::function<void()> action) = 0;
  // Unknown and finished ids are ignored.
  virtual void cancel(uint64_t id) = 0;

  // For coroutines: co_await clock.wait(300ms);
  QFuture<void> wait(Milliseconds delay);
};

class SystemClock final : public Clock {
 public:
  SystemClock();
  ~SystemClock() override;
  QDateTime now() const override;
  Milliseconds elapsed() const override;
  uint64_t schedule(Milliseconds delay, std::function<void()> action) override;
  void cancel(uint64_t id) override;

 private:
  struct Timers;
  std::unique_ptr<Timers> timers_;
};

// Stands still until a test moves it.
class SteppedClock final : public Clock {
 public:
  explicit SteppedClock(QDateTime start = QDateTime({2026, 5, 4}, {12, 0}));
  QDateTime now() const override;
  Milliseconds elapsed() const override { return elapsed_; }
  uint64_t schedule(Milliseconds delay, std::function<void()> action) override;
  void cancel(uint64_t id) override;

  // Moves on by `time`. Everything due on the way runs at its own moment, and the event loop runs
  // empty after each, so that coroutines get on as they would in real time.
  void advance(Milliseconds time);
  int pending() const { return int(due_.size()); }

 private:
  QDateTime start_;
  Milliseconds elapsed_{0};
  uint64_t lastId_ = 0;
  // By time, then by order of scheduling.
  std::map<std::pair<Milliseconds, uint64_t>, std::function<void()>> due_;
};

// A call that comes later, once or again and again. Ends with its owner.
class Timer {
 public:
  explicit Timer(Clock& clock) : clock_(clock) {}
  Timer(const Timer&) = delete;
  Timer& operator=(const Timer&) = delete;
  ~Timer() { stop(); }

  // Both replace what was running.
  void start(Clock::Milliseconds delay, std::function<void()> action);
  void startRepeating(Clock::Milliseconds interval, std::function<void()> action);
  void stop();
  bool isActive() const { return id_ != 0; }

 private:
  void scheduleRepeat(Clock::Milliseconds interval, std::shared_ptr<std::function<void()>> action);

  Clock& clock_;
  uint64_t id_ = 0;
};

#pragma once

#include <QDateTime>
#include <QElapsedTimer>
#include <QFuture>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

class QTimer;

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

  // `now`, for who notes it many times a second: the system is asked for its time zone once a
  // second, which takes longer than to write a line of a log. Differs from UTC by a fixed time.
  QDateTime timestamp();

  // Runs `action` once, from the event loop. A delay of zero still lets the current event end.
  virtual uint64_t schedule(Milliseconds delay, std::function<void()> action) = 0;
  // Unknown and finished ids are ignored.
  virtual void cancel(uint64_t id) = 0;
  // At the end of those whom it has served: nobody is called any more, and who waits gives up.
  // False when nobody did.
  virtual bool giveUp() = 0;

  // For coroutines: co_await clock.wait(300ms);
  QFuture<void> wait(Milliseconds delay);

 private:
  QDateTime lastAsked_;  // With a fixed distance from UTC.
  Milliseconds whenAsked_{0};
};

// What a clock has to run, by time, then by order of scheduling. An action that goes, run or not,
// may take others with it: it often owns the timers that asked for them.
class Agenda {
 public:
  using Milliseconds = Clock::Milliseconds;

  Agenda() = default;
  ~Agenda() { clear(); }
  Agenda(const Agenda&) = delete;
  Agenda& operator=(const Agenda&) = delete;

  uint64_t add(Milliseconds due, std::function<void()> action);
  void remove(uint64_t id);

  bool clear();  // False when it was empty.

  int size() const { return int(actions_.size()); }
  // Only when there is one.
  Milliseconds nextTime() const { return actions_.begin()->first.first; }
  std::function<void()> takeNext();

 private:
  uint64_t lastId_ = 0;
  std::map<std::pair<Milliseconds, uint64_t>, std::function<void()>> actions_;
};

class SystemClock final : public Clock {
 public:
  SystemClock();
  ~SystemClock() override;
  QDateTime now() const override;
  Milliseconds elapsed() const override;
  uint64_t schedule(Milliseconds delay, std::function<void()> action) override;
  void cancel(uint64_t id) override { agenda_.remove(id); }
  bool giveUp() override;

 private:
  void runNext();
  void wakeForNext();

  QElapsedTimer since_;
  Agenda agenda_;
  // One for all: a timer of Qt for each action would cost more than most of them do.
  const std::unique_ptr<QTimer> timer_;
};

// Stands still until a test moves it.
class SteppedClock final : public Clock {
 public:
  explicit SteppedClock(QDateTime start = QDateTime({2026, 5, 4}, {12, 0}));
  QDateTime now() const override;
  Milliseconds elapsed() const override { return elapsed_; }
  uint64_t schedule(Milliseconds delay, std::function<void()> action) override;
  void cancel(uint64_t id) override { agenda_.remove(id); }
  bool giveUp() override { return agenda_.clear(); }

  // Moves on by `time`. Everything due on the way runs at its own moment, and the event loop runs
  // empty after each, so that coroutines get on as they would in real time.
  void advance(Milliseconds time);
  // As when somebody sets the computer's clock: the date is another, and no time has passed.
  void setDate(const QDateTime& now) { start_ = now.addMSecs(-elapsed_.count()); }
  int pending() const { return agenda_.size(); }

 private:
  QDateTime start_;
  Milliseconds elapsed_{0};
  Agenda agenda_;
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

// Calls with each new minute that clocks show. Ends with its owner.
class MinuteTimer {
 public:
  explicit MinuteTimer(Clock& clock) : clock_(clock), timer_(clock) {}

  // Replaces what was running.
  void start(std::function<void()> action);
  void stop() { timer_.stop(); }

 private:
  const Clock& clock_;
  Timer timer_;
};

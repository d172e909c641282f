#pragma once

#include <QCoroFuture>
#include <QCoroTask>
#include <QFuture>
#include <QPromise>
#include <exception>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

#include "clock.h"

// The last resort for a task that nobody awaits: a failure is logged under `tag`, never lost.
void spawn(QCoro::Task<void> task, const char* tag);
template <typename T>
void spawn(QCoro::Task<T> task, const char* tag) {
  const auto run = [](QCoro::Task<T> task) -> QCoro::Task<void> { co_await std::move(task); };
  spawn(run(std::move(task)), tag);
}

// The text of whatever was thrown, for the log.
QString describe(const std::exception_ptr& error);

// What went wrong, or false.
struct Failure {
  std::exception_ptr error = {};

  explicit operator bool() const { return error != nullptr; }
  QString text() const { return describe(error); }

  // The error, when it is one of these.
  template <typename Error>
  std::optional<Error> as() const try {
    if (error) std::rethrow_exception(error);
    return std::nullopt;
  } catch (const Error& known) {
    return known;
  } catch (...) {
    return std::nullopt;
  }
};

// For those who must wait for something else after a failure, which no catch block can do.
template <typename Work>
QCoro::Task<Failure> failureOf(Work work) {
  try {
    co_await std::move(work);
  } catch (...) {
    co_return Failure{std::current_exception()};
  }
  co_return Failure{};
}

struct TimeoutError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// For who waits for something that will never come, because whoever owed it is gone.
struct GivenUpError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A result that arrives once and that any number may wait for. They go on through the event loop,
// never inside the call that completes it. When nobody is left who could complete it, those who
// wait get a GivenUpError.
template <typename T = void>
class Deferred {
 public:
  QFuture<T> future() const { return state_->promise.future(); }
  bool isDone() const { return state_->done; }

  // The first answer counts; later ones are ignored.
  template <typename... Value>
  void complete(Value&&... value) {
    if (std::exchange(state_->done, true)) return;
    if constexpr (sizeof...(Value) > 0) state_->promise.addResult(std::forward<Value>(value)...);
    state_->promise.finish();
  }
  void fail(std::exception_ptr error) { state_->fail(std::move(error)); }

 private:
  struct State {
    State() { promise.start(); }
    State(const State&) = delete;
    State& operator=(const State&) = delete;
    ~State() { fail(std::make_exception_ptr(GivenUpError("Given up"))); }

    void fail(std::exception_ptr error) {
      if (std::exchange(done, true)) return;
      promise.setException(std::move(error));
      promise.finish();
    }

    QPromise<T> promise;
    bool done = false;
  };

  std::shared_ptr<State> state_ = std::make_shared<State>();
};

// What is done at once. Qt's own functions for it have other names in newer versions.
template <typename... Value>
auto finished(Value... value) {
  Deferred<Value...> result;
  result.complete(std::move(value)...);
  return result.future();
}

// Turns a running task into a future, for several waiters.
template <typename T>
QFuture<T> toFuture(QCoro::Task<T> task) {
  Deferred<T> result;
  const auto run = [](QCoro::Task<T> task, Deferred<T> result) -> QCoro::Task<void> {
    try {
      if constexpr (std::is_void_v<T>) {
        co_await std::move(task);
        result.complete();
      } else {
        result.complete(co_await std::move(task));
      }
    } catch (...) {
      result.fail(std::current_exception());
    }
  };
  run(std::move(task), result);
  return result.future();
}

// Ends the wait, not the work: throws TimeoutError when the result is not there in time.
template <typename T>
QCoro::Task<T> withTimeout(Clock& clock, Clock::Milliseconds limit, QFuture<T> work,
                           const char* what = "Timed out") {
  Deferred<void> first;
  const uint64_t timer = clock.schedule(limit, [first]() mutable { first.complete(); });
  const auto watch = [](QFuture<T> work, Deferred<void> first) -> QCoro::Task<void> {
    try {
      co_await qCoro(work).waitForFinished();
    } catch (...) {
      // Thrown again to the caller below, who asks the future itself.
    }
    first.complete();
  };
  watch(work, first);
  co_await first.future();
  clock.cancel(timer);
  if (!work.isFinished()) throw TimeoutError(what);
  if constexpr (std::is_void_v<T>) {
    work.waitForFinished();  // Throws what the work threw.
  } else {
    co_return work.result();
  }
}

// Work that the program still finishes before it ends.
class LastWork {
 public:
  // Counts as unfinished until this and all its copies are gone.
  std::shared_ptr<void> begin() const { return work_; }
  bool isDone() const { return work_.use_count() == 1; }

 private:
  std::shared_ptr<void> work_ = std::make_shared<bool>();
};

// One after the other, in the order of the calls. A failure reaches the one who asked; the next
// task runs all the same.
class SerialQueue {
 public:
  template <typename T = void>
  QCoro::Task<T> run(std::function<QCoro::Task<T>()> work) {
    const QFuture<void> before = last_;
    Deferred<void> done;
    last_ = done.future();
    if (before.isValid() && !before.isFinished()) co_await before;
    struct Release {
      Deferred<void> done;
      ~Release() { done.complete(); }
    } release{done};
    if constexpr (std::is_void_v<T>) {
      co_await work();
    } else {
      co_return co_await work();
    }
  }

 private:
  QFuture<void> last_;
};

// One run, many callers: who asks while it runs, or after it succeeded, gets the same result.
// After a failure the next caller starts it anew.
template <typename T = void>
class Shared {
 public:
  explicit Shared(std::function<QCoro::Task<T>()> work) : work_(std::move(work)) {}

  QFuture<T> get() {
    if (!run_ || failed(*run_)) run_ = toFuture(work_());
    return *run_;
  }
  bool isReady() { return run_ && run_->isFinished() && !failed(*run_); }

 private:
  static bool failed(QFuture<T>& run) {
    if (!run.isFinished()) return false;
    try {
      run.waitForFinished();
      return false;
    } catch (...) {
      return true;
    }
  }

  std::function<QCoro::Task<T>()> work_;
  std::optional<QFuture<T>> run_;
};

#include "clock.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>
#include <unordered_map>

#include "tasks.h"

QFuture<void> Clock::wait(Milliseconds delay) {
  Deferred<void> due;
  schedule(delay, [due]() mutable { due.complete(); });
  return due.future();
}

struct SystemClock::Timers {
  QElapsedTimer since;
  uint64_t lastId = 0;
  std::unordered_map<uint64_t, std::unique_ptr<QTimer>> running;
};

SystemClock::SystemClock() : timers_(std::make_unique<Timers>()) { timers_->since.start(); }
SystemClock::~SystemClock() = default;

QDateTime SystemClock::now() const { return QDateTime::currentDateTime(); }

Clock::Milliseconds SystemClock::elapsed() const { return Milliseconds(timers_->since.elapsed()); }

uint64_t SystemClock::schedule(Milliseconds delay, std::function<void()> action) {
  const uint64_t id = ++timers_->lastId;
  auto timer = std::make_unique<QTimer>();
  timer->setSingleShot(true);
  // The coarse timers of Qt may come 5 % late, which a drag and a music frame would notice.
  timer->setTimerType(Qt::PreciseTimer);
  QObject::connect(timer.get(), &QTimer::timeout, [this, id, action = std::move(action)] {
    // The action may schedule, cancel, or destroy this timer's owner: give up the entry first, and
    // the timer itself only after its signal has ended.
    auto entry = timers_->running.extract(id);
    const auto run = action;
    if (!entry.empty()) entry.mapped().release()->deleteLater();
    run();
  });
  timer->start(delay);
  timers_->running.emplace(id, std::move(timer));
  return id;
}

void SystemClock::cancel(uint64_t id) { timers_->running.erase(id); }

SteppedClock::SteppedClock(QDateTime start) : start_(std::move(start)) {}

QDateTime SteppedClock::now() const { return start_.addMSecs(elapsed_.count()); }

uint64_t SteppedClock::schedule(Milliseconds delay, std::function<void()> action) {
  const uint64_t id = ++lastId_;
  due_.emplace(std::pair(elapsed_ + std::max(delay, Milliseconds(0)), id), std::move(action));
  return id;
}

void SteppedClock::cancel(uint64_t id) {
  std::erase_if(due_, [id](const auto& entry) { return entry.first.second == id; });
}

namespace {

// Lets the event loop run until nothing happens any more. Each pass only delivers what was posted
// before it, and a coroutine that awaits another needs one for every step.
void settle() {
  struct Counter : QObject {
    int events = 0;
    bool eventFilter(QObject*, QEvent*) override {
      ++events;
      return false;
    }
  } counter;
  QCoreApplication::instance()->installEventFilter(&counter);
  constexpr int kEnough = 1000;  // Something that never rests is none of the clock's business.
  for (int pass = 0; pass < kEnough; ++pass) {
    counter.events = 0;
    QCoreApplication::processEvents();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    if (counter.events == 0) return;
  }
}

}  // namespace

void SteppedClock::advance(Milliseconds time) {
  const Milliseconds end = elapsed_ + time;
  settle();
  while (!due_.empty() && due_.begin()->first.first <= end) {
    auto next = due_.extract(due_.begin());
    elapsed_ = std::max(elapsed_, next.key().first);
    next.mapped()();
    settle();
  }
  elapsed_ = end;
}

void Timer::start(Clock::Milliseconds delay, std::function<void()> action) {
  stop();
  id_ = clock_.schedule(delay, [this, action = std::move(action)] {
    id_ = 0;
    action();
  });
}

void Timer::startRepeating(Clock::Milliseconds interval, std::function<void()> action) {
  stop();
  scheduleRepeat(interval, std::make_shared<std::function<void()>>(std::move(action)));
}

void Timer::scheduleRepeat(Clock::Milliseconds interval,
                           std::shared_ptr<std::function<void()>> action) {
  id_ = clock_.schedule(interval, [this, interval, action] {
    // Before the call, which may stop the timer or destroy it.
    scheduleRepeat(interval, action);
    (*action)();
  });
}

void Timer::stop() {
  if (id_ != 0) clock_.cancel(id_);
  id_ = 0;
}

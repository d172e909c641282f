#include "clock.h"

#include <QCoreApplication>
#include <QTimer>
#include <algorithm>

#include "tasks.h"

using namespace std::chrono_literals;

QDateTime Clock::timestamp() {
  const Milliseconds moment = elapsed();
  if (lastAsked_.isNull() || moment - whenAsked_ >= 1s) {
    const QDateTime local = now();
    lastAsked_ = local.toOffsetFromUtc(local.offsetFromUtc());
    whenAsked_ = moment;
  }
  return lastAsked_.addMSecs((moment - whenAsked_).count());
}

QFuture<void> Clock::wait(Milliseconds delay) {
  Deferred<void> due;
  schedule(delay, [due]() mutable { due.complete(); });
  return due.future();
}

bool Agenda::clear() {
  const bool hadAny = size() > 0;
  while (size() > 0) takeNext();
  return hadAny;
}

uint64_t Agenda::add(Milliseconds due, std::function<void()> action) {
  const uint64_t id = ++lastId_;
  actions_.emplace(std::pair(due, id), std::move(action));
  return id;
}

void Agenda::remove(uint64_t id) {
  const auto found = std::find_if(actions_.begin(), actions_.end(),
                                  [id](const auto& entry) { return entry.first.second == id; });
  if (found != actions_.end()) actions_.extract(found);
}

std::function<void()> Agenda::takeNext() {
  return std::move(actions_.extract(actions_.begin()).mapped());
}

SystemClock::SystemClock() : timer_(std::make_unique<QTimer>()) {
  since_.start();
  timer_->setSingleShot(true);
  // The coarse timers of Qt may come 5 % late, which a drag and a music frame would notice.
  timer_->setTimerType(Qt::PreciseTimer);
  QObject::connect(timer_.get(), &QTimer::timeout, [this] { runNext(); });
}

SystemClock::~SystemClock() = default;

bool SystemClock::giveUp() {
  timer_->disconnect();
  return agenda_.clear();
}

QDateTime SystemClock::now() const { return QDateTime::currentDateTime(); }

Clock::Milliseconds SystemClock::elapsed() const { return Milliseconds(since_.elapsed()); }

uint64_t SystemClock::schedule(Milliseconds delay, std::function<void()> action) {
  const Milliseconds due = elapsed() + std::max(delay, Milliseconds(0));
  const bool isFirst = agenda_.size() == 0 || due < agenda_.nextTime();
  const uint64_t id = agenda_.add(due, std::move(action));
  if (isFirst) wakeForNext();
  return id;
}

// One action at a time: it may run an event loop of its own, in which the others go on.
void SystemClock::runNext() {
  const bool isDue = agenda_.size() > 0 && agenda_.nextTime() <= elapsed();
  const auto action = isDue ? agenda_.takeNext() : [] {};
  wakeForNext();
  action();
}

void SystemClock::wakeForNext() {
  if (agenda_.size() == 0) return timer_->stop();
  timer_->start(std::max(agenda_.nextTime() - elapsed(), Milliseconds(0)));
}

SteppedClock::SteppedClock(QDateTime start) : start_(std::move(start)) {}

QDateTime SteppedClock::now() const { return start_.addMSecs(elapsed_.count()); }

uint64_t SteppedClock::schedule(Milliseconds delay, std::function<void()> action) {
  return agenda_.add(elapsed_ + std::max(delay, Milliseconds(0)), std::move(action));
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
  while (agenda_.size() > 0 && agenda_.nextTime() <= end) {
    elapsed_ = std::max(elapsed_, agenda_.nextTime());
    agenda_.takeNext()();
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

// A minute may have passed long ago: timers wait no time in which the computer sleeps.
void MinuteTimer::start(std::function<void()> action) {
  const auto minuteOf = [](const QDateTime& time) { return time.toSecsSinceEpoch() / 60; };
  const QDateTime now = clock_.now();
  const Clock::Milliseconds passed(now.time().msecsSinceStartOfDay() % 60'000);
  timer_.start(std::min<Clock::Milliseconds>(1min - passed, 5s),
               [=, this, minute = minuteOf(now), action = std::move(action)] {
                 start(action);  // Before the call, which may stop the timer or destroy it.
                 if (minuteOf(clock_.now()) != minute) action();
               });
}

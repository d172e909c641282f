/*
 * Gives a window one timer and sends the time gone by to all who listen. of() finds or makes the
 * clock as a child of the window; listeners and expose events both lead to update(), which starts
 * and stops the timer.
 */
#include "preview_clock.h"

#include <QPointer>
#include <QQuickWindow>

// Light that drifts within half a minute needs no more, and the processor gets half the work.
constexpr std::chrono::milliseconds beat{33};

PreviewClock& PreviewClock::of(QQuickWindow& window) {
  auto* clock = window.findChild<PreviewClock*>({}, Qt::FindDirectChildrenOnly);
  if (!clock) {
    clock = new PreviewClock(&window);
    clock->setEnabled(window.isExposed());
    window.installEventFilter(clock);
  }
  return *clock;
}

PreviewClock::PreviewClock(QObject* parent) : QObject(parent) {
  timer_.setTimerType(Qt::PreciseTimer);
  timer_.setInterval(beat);
  connect(&timer_, &QTimer::timeout, this, &PreviewClock::tick);
}

Subscription PreviewClock::listen(std::function<void()> tick) {
  auto heard = std::make_shared<Subscription>(ticks_.subscribe([tick](auto) { tick(); }));
  ++listeners_;
  update();
  return Subscription([this, self = QPointer(this), heard] {
    heard->end();
    // A subscription may outlive the window and its clock.
    if (!self) return;
    --listeners_;
    update();
  });
}

void PreviewClock::setEnabled(bool enabled) {
  enabled_ = enabled;
  update();
}

bool PreviewClock::eventFilter(QObject* window, QEvent* event) {
  if (event->type() == QEvent::Expose) setEnabled(static_cast<QWindow*>(window)->isExposed());
  return false;
}

void PreviewClock::update() {
  const bool ticks = enabled_ && listeners_ > 0;
  // Starting a running timer again would lose the time since its last beat.
  if (ticks == timer_.isActive()) return;
  if (ticks) {
    sinceTick_.start();
    timer_.start();
  } else {
    timer_.stop();
  }
}

void PreviewClock::tick() {
  // Adds measured time, not beats: one that comes after 50 ms counts as 50.
  elapsed_ += Milliseconds(double(sinceTick_.nsecsElapsed()) / 1e6);
  sinceTick_.restart();
  ticks_.send(elapsed_);
}

#include "moc_preview_clock.cpp"

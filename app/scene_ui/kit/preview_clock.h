#pragma once

#include <QElapsedTimer>
#include <QObject>
#include <QTimer>
#include <chrono>

#include "turns.h"

class QQuickWindow;

// The one heartbeat of all moving faces of a window: they stay in step, and nothing beats while
// nobody listens or the window cannot be seen. A paused clock goes on from where it stopped.
class PreviewClock : public QObject {
  Q_OBJECT

 public:
  using Milliseconds = std::chrono::duration<double, std::milli>;

  static PreviewClock& of(QQuickWindow& window);
  explicit PreviewClock(QObject* parent = nullptr);

  Subscription listen(std::function<void()> tick);
  void setEnabled(bool enabled);
  bool isTicking() const { return timer_.isActive(); }
  Milliseconds elapsed() const { return elapsed_; }

 private:
  bool eventFilter(QObject* window, QEvent* event) override;
  void update();
  void tick();

  Broadcast<Milliseconds> ticks_;
  int listeners_ = 0;
  bool enabled_ = true;
  Milliseconds elapsed_{0};
  QTimer timer_;
  QElapsedTimer sinceTick_;
};

#pragma once

#include <QAnimationDriver>
#include <QCoreApplication>
#include <QVariantAnimation>

// Moves the animations of all windows by hand: a test sees each frame that a person may see,
// however slow its machine is. To be made before the first window.
class FrameByFrame : public QAnimationDriver {
 public:
  FrameByFrame() {
    install();
    unrest_.setStartValue(0);
    unrest_.setEndValue(1);
    unrest_.setLoopCount(-1);
    unrest_.start();
  }

  qint64 elapsed() const override { return elapsed_; }
  void next(int milliseconds = 16) {
    elapsed_ += milliseconds;
    advance();
    QCoreApplication::processEvents();
  }
  void pass(int milliseconds) {
    for (int i = 0; i < milliseconds; i += 16) next();
  }

 private:
  qint64 elapsed_ = 0;
  QVariantAnimation unrest_;  // While nothing moves, Qt would count the real time.
};

#pragma once

#include <QElapsedTimer>
#include <QPointer>

#include "window_filter.h"

// In its window the keypad's Enter is the same key as Return, the only one that buttons know. And a
// key that is held presses once: a switch would make lights flash with each repeat. One that is
// pressed twice reaches only what had the keyboard at first, as SecondClick has it for the mouse,
// and only once what `hearsOneKey`: who chooses a scene doesn't want to pause it.
class PressingKeys : public WindowFilter {
  Q_OBJECT
  QML_ELEMENT

 public:
  PressingKeys() { clock_.start(); }

 private:
  bool eventFilter(QObject* window, QEvent* event) override;
  quint64 timeOf(const QKeyEvent& key) const;
  bool isHeld(const QKeyEvent& key) const;
  bool isStray(const QKeyEvent& press) const;

  QElapsedTimer clock_;
  bool pressed_ = false;  // By the last key, at that time, with the keyboard there.
  quint64 pressedAt_ = 0;
  quint64 releasedAt_ = 0;
  QPointer<QQuickItem> focus_;
};

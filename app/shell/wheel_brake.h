#pragma once

#include "window_filter.h"

// In its window a click right after a turn of the mouse's wheel reaches what it is meant for. Newer
// Qt takes it for a hand that stops the page.
class WheelBrake : public WindowFilter {
  Q_OBJECT
  QML_ELEMENT

 private:
  bool eventFilter(QObject* window, QEvent* event) override;

  bool isTurned_ = false;
};

#pragma once

#include <QQuickItem>

// In its window a click right after a turn of the mouse's wheel reaches what it is meant for. Newer
// Qt takes it for a hand that stops the page.
class WheelBrake : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 private:
  void itemChange(ItemChange change, const ItemChangeData& news) override;
  bool eventFilter(QObject* window, QEvent* event) override;

  bool isTurned_ = false;
};

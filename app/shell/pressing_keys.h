#pragma once

#include <QQuickItem>

// In its window the keypad's Enter is the same key as Return, the only one that buttons know. And a
// key that is held presses once: a switch would make lights flash with each repeat.
class PressingKeys : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 private:
  void itemChange(ItemChange change, const ItemChangeData& news) override;
  bool eventFilter(QObject* window, QEvent* event) override;
};

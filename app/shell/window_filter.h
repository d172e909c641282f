#pragma once

#include <QQuickItem>

// Hears what happens in its window before the window does.
class WindowFilter : public QQuickItem {
  Q_OBJECT
  QML_ANONYMOUS

 protected:
  void itemChange(ItemChange change, const ItemChangeData& news) override;
  bool eventFilter(QObject* window, QEvent* event) override = 0;
};

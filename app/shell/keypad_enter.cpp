/*
 * Makes the keypad's Enter arrive as Return: a filter on the item's window sends a changed copy
 * and holds back the original.
 */
#include "keypad_enter.h"

#include <QCoreApplication>
#include <QQuickWindow>

void KeypadEnter::itemChange(ItemChange change, const ItemChangeData& news) {
  if (change == ItemSceneChange && news.window) news.window->installEventFilter(this);
  QQuickItem::itemChange(change, news);
}

bool KeypadEnter::eventFilter(QObject* window, QEvent* event) {
  if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
  const auto& enter = static_cast<const QKeyEvent&>(*event);
  if (enter.key() != Qt::Key_Enter) return false;
  QKeyEvent asReturn(enter.type(), Qt::Key_Return, enter.modifiers() & ~Qt::KeypadModifier,
                     enter.text(), enter.isAutoRepeat(), enter.count());
  // The copy meets this filter too, but as Key_Return it gets past the test above, so nothing goes
  // round in circles.
  QCoreApplication::sendEvent(window, &asReturn);
  event->setAccepted(asReturn.isAccepted());
  return true;
}

#include "moc_keypad_enter.cpp"

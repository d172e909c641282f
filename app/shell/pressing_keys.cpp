#include "pressing_keys.h"

#include <QCoreApplication>
#include <QQuickWindow>

void PressingKeys::itemChange(ItemChange change, const ItemChangeData& news) {
  if (change == ItemSceneChange && news.window) news.window->installEventFilter(this);
  QQuickItem::itemChange(change, news);
}

bool PressingKeys::eventFilter(QObject* window, QEvent* event) {
  if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
  const auto& pressed = static_cast<const QKeyEvent&>(*event);
  const bool presses = pressed.key() == Qt::Key_Space || pressed.key() == Qt::Key_Return ||
                       pressed.key() == Qt::Key_Enter;
  const QQuickItem* const focus = this->window()->activeFocusItem();
  const bool isWriting = focus && focus->flags().testFlag(ItemAcceptsInputMethod);
  if (presses && pressed.isAutoRepeat() && !isWriting) return true;
  if (pressed.key() != Qt::Key_Enter) return false;
  QKeyEvent asReturn(pressed.type(), Qt::Key_Return, pressed.modifiers() & ~Qt::KeypadModifier,
                     pressed.text(), pressed.isAutoRepeat(), pressed.count());
  QCoreApplication::sendEvent(window, &asReturn);
  event->setAccepted(asReturn.isAccepted());
  return true;
}

#include "moc_pressing_keys.cpp"

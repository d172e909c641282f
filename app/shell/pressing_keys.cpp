#include "pressing_keys.h"

#include <QCoreApplication>
#include <QQuickWindow>

// Asked as an input method does: what has the focus in the web view is no item that can be looked
// at.
static bool isWriting(QObject* focus) {
  QInputMethodQueryEvent question(Qt::ImEnabled);
  return focus && QCoreApplication::sendEvent(focus, &question) &&
         question.value(Qt::ImEnabled).toBool();
}

void PressingKeys::itemChange(ItemChange change, const ItemChangeData& news) {
  if (change == ItemSceneChange && news.window) news.window->installEventFilter(this);
  QQuickItem::itemChange(change, news);
}

bool PressingKeys::eventFilter(QObject* window, QEvent* event) {
  if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
  const auto& pressed = static_cast<const QKeyEvent&>(*event);
  const bool presses = pressed.key() == Qt::Key_Space || pressed.key() == Qt::Key_Return ||
                       pressed.key() == Qt::Key_Enter;
  if (presses && pressed.isAutoRepeat() && !isWriting(this->window()->activeFocusItem()))
    return true;
  if (pressed.key() != Qt::Key_Enter) return false;
  QKeyEvent asReturn(pressed.type(), Qt::Key_Return, pressed.modifiers() & ~Qt::KeypadModifier,
                     pressed.text(), pressed.isAutoRepeat(), pressed.count());
  QCoreApplication::sendEvent(window, &asReturn);
  event->setAccepted(asReturn.isAccepted());
  return true;
}

#include "moc_pressing_keys.cpp"

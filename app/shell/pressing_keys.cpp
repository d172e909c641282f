#include "pressing_keys.h"

#include <QGuiApplication>
#include <QQuickWindow>
#include <QStyleHints>

// Asked as an input method does: what has the focus in the web view is no item that can be looked
// at.
static bool isWriting(QObject* focus) {
  QInputMethodQueryEvent question(Qt::ImEnabled);
  return focus && QCoreApplication::sendEvent(focus, &question) &&
         question.value(Qt::ImEnabled).toBool();
}

// Where a screen reader hears each key first, Qt hands on copies without a time.
quint64 PressingKeys::timeOf(const QKeyEvent& key) const {
  return key.timestamp() ? key.timestamp() : quint64(clock_.elapsed());
}

// Whoever presses a key twice means what had the keyboard first. What has it now, since that has
// gone or has opened something, was neither seen nor heard yet.
bool PressingKeys::isStray(const QKeyEvent& press) const {
  const quint64 patience = QGuiApplication::styleHints()->mouseDoubleClickInterval();
  if (!pressed_ || timeOf(press) - pressedAt_ >= patience) return false;
  const QQuickItem* const focus = window()->activeFocusItem();
  return focus != focus_ || (focus && focus->property("hearsOneKey").toBool());
}

// On a busy computer a repeat of X11 may look like a key that is released and pressed at once. None
// comes in the first tenth of a second.
bool PressingKeys::isHeld(const QKeyEvent& key) const {
  if (key.isAutoRepeat() || key.type() != QEvent::KeyPress || !pressed_) return key.isAutoRepeat();
  const quint64 time = timeOf(key);
  return time - releasedAt_ < 40 && time - pressedAt_ > 100;  // No finger is as quick.
}

bool PressingKeys::eventFilter(QObject* window, QEvent* event) {
  if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) return false;
  const auto& key = static_cast<const QKeyEvent&>(*event);
  const bool presses =
      key.key() == Qt::Key_Space || key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
  if (presses && isHeld(key) && !isWriting(this->window()->activeFocusItem())) return true;
  if (key.key() == Qt::Key_Enter) {
    QKeyEvent asReturn(key.type(), Qt::Key_Return, key.modifiers() & ~Qt::KeypadModifier,
                       key.text(), key.isAutoRepeat(), key.count());
    asReturn.setTimestamp(key.timestamp());
    QCoreApplication::sendEvent(window, &asReturn);
    event->setAccepted(asReturn.isAccepted());
    return true;
  }
  if (key.type() == QEvent::KeyRelease) {
    releasedAt_ = timeOf(key);
    return false;
  }
  if (presses && isStray(key)) return true;
  pressed_ = presses;
  pressedAt_ = timeOf(key);
  focus_ = this->window()->activeFocusItem();
  return false;
}

#include "moc_pressing_keys.cpp"

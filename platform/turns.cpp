/*
 * Puts off work to a later turn of the event loop, merges repeated requests into one run, and
 * carries out waiting deletions.
 */
#include "turns.h"

#include <QCoreApplication>

void soon(QObject* owner, std::function<void()> action) {
  QMetaObject::invokeMethod(owner, std::move(action), Qt::QueuedConnection);
}

void soon(std::function<void()> action) { soon(QCoreApplication::instance(), std::move(action)); }

void finishDeletions() {
  struct Count : QObject {
    bool eventFilter(QObject*, QEvent* event) override {
      deleted += event->type() == QEvent::DeferredDelete;
      return false;
    }
    int deleted = 0;
  } count;
  QCoreApplication::instance()->installEventFilter(&count);
  int before;
  do {
    // A deletion may post others, so rounds go on until one adds nothing: counts of 1, 2, 2 end it
    // after the third.
    before = count.deleted;
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);  // Leaves out new ones.
  } while (count.deleted > before);
}

void Coalesced::request() {
  if (pending_) return;
  pending_ = std::make_shared<bool>(true);
  soon([this, alive = std::weak_ptr(pending_)] {
    // Expired after cancel() or the owner's end, even if a newer request has its own token.
    if (alive.expired()) return;
    pending_.reset();  // First, so that the action may ask for another run.
    action_();
  });
}

#include "turns.h"

#include <QCoreApplication>

void soon(QObject* owner, std::function<void()> action) {
  QMetaObject::invokeMethod(owner, std::move(action), Qt::QueuedConnection);
}

void soon(std::function<void()> action) { soon(QCoreApplication::instance(), std::move(action)); }

void Coalesced::request() {
  if (pending_) return;
  pending_ = std::make_shared<bool>(true);
  soon([this, alive = std::weak_ptr(pending_)] {
    if (alive.expired()) return;
    pending_.reset();  // First, so that the action may ask for another run.
    action_();
  });
}

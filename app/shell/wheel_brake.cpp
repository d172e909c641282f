/*
 * Stops pages that still move from a wheel turn when a mouse button goes down, and lets each event
 * travel on.
 */
#include "wheel_brake.h"

#include <QQuickWindow>

namespace {

void stopPages(QQuickItem& item) {
  // Qt declares this class in private headers only, so it is recognised and called by name; types
  // derived from it match too.
  if (item.inherits("QQuickFlickable")) QMetaObject::invokeMethod(&item, "cancelFlick");
  for (QQuickItem* child : item.childItems()) stopPages(*child);
}

}  // namespace

bool WheelBrake::eventFilter(QObject* window, QEvent* event) {
  if (event->type() == QEvent::Wheel) isTurned_ = true;
  // The exchange clears the mark, so only the first press after a turn walks through the items.
  if (event->type() == QEvent::MouseButtonPress && std::exchange(isTurned_, false)) {
    stopPages(*static_cast<QQuickWindow*>(window)->contentItem());
  }
  return false;
}

#include "moc_wheel_brake.cpp"

#include "drags_in_layers.h"

// Pages stand beside this item, sheets in an overlay above them.
const QQuickItem* DragsInLayers::layerOf(const QObject* grabber) const {
  const auto* item = qobject_cast<const QQuickItem*>(grabber);
  if (!item && grabber) item = qobject_cast<const QQuickItem*>(grabber->parent());
  while (item && item->parentItem() != parentItem() && !item->inherits("QQuickOverlay")) {
    item = item->parentItem();
  }
  return item;
}

bool DragsInLayers::eventFilter(QObject*, QEvent* event) {
  if (event->type() != QEvent::MouseMove && event->type() != QEvent::TouchUpdate) return false;
  auto& moved = static_cast<QPointerEvent&>(*event);
  for (const QEventPoint& point : moved.points()) {
    const QObject* const pressed = moved.exclusiveGrabber(point);
    if (!pressed) continue;
    const QQuickItem* const layer = layerOf(pressed);
    const auto waiting = moved.passiveGrabbers(point);
    for (const QPointer<QObject>& other : waiting) {
      if (other && layerOf(other) != layer) moved.removePassiveGrabber(point, other);
    }
  }
  return false;
}

#include "moc_drags_in_layers.cpp"

import QtQuick
import Vantrel

// Scrolls a page to what the keyboard has reached:
//   Flickable { id: view; FocusInSight { view: view } }
Item {
  id: follower
  required property Flickable view
  property real covered: 0  // By a bar over its upper edge.

  readonly property Item reached: Window.activeFocusItem

  function isInside(item: Item): bool {
    while (item && item !== view.contentItem) item = item.parent
    return item !== null
  }

  onReachedChanged: {
    if (!isInside(reached)) return
    const top = reached.mapToItem(view.contentItem, 0, 0).y
    const highest = top - covered - Theme.edge
    const lowest = top + reached.height + Theme.edge - view.height
    const wanted = Math.min(highest, Math.max(lowest, view.contentY))
    slide.to = Math.max(0, Math.min(wanted, view.contentHeight - view.height))
    if (slide.to !== view.contentY) slide.restart()
  }

  NumberAnimation {
    id: slide
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentY"
    target: follower.view
  }
}

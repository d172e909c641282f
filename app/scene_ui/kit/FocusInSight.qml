import QtQuick
import QtQuick.Templates as T
import Vantrel

// Scrolls a page or a list to what the keyboard has reached:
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
  // Where a view of this length has to begin to show all from one place to another.
  function begin(now: real, length: real, from: real, to: real, whole: real): real {
    const wanted = Math.min(from - Theme.edge, Math.max(to + Theme.edge - length, now))
    return Math.max(0, Math.min(wanted, whole - length))
  }

  onReachedChanged: {
    // What is clicked is in sight, and must not move away from under the pointer.
    if (!isInside(reached) || (reached as T.Control)?.visualFocus === false) return
    const place = reached.mapToItem(view.contentItem, 0, 0, reached.width, reached.height)
    sideways.to = begin(view.contentX, view.width, place.left, place.right, view.contentWidth)
    if (sideways.to !== view.contentX) sideways.restart()
    down.to = begin(view.contentY, view.height, place.top - covered, place.bottom, view.contentHeight)
    if (down.to !== view.contentY) down.restart()
  }

  NumberAnimation {
    id: sideways
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: follower.view
  }
  NumberAnimation {
    id: down
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentY"
    target: follower.view
  }
}

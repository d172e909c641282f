import QtQuick
import QtQuick.Templates as T
import Vantrel

// Scrolls a page or a list to what the keyboard has reached:
//   Flickable { FocusInSight {} }
Item {
  id: follower
  property real covered: 0  // By a bar over the view's upper edge.
  property real coveredBelow: 0

  // Only lists and grids are the parents of what stands in them.
  readonly property Flickable view: (parent instanceof Flickable ? parent : parent.parent) as Flickable
  readonly property Item reached: Window.activeFocusItem

  signal settled  // It has come sideways.

  function isInside(item: Item): bool {
    while (item && item.parent !== view.contentItem) item = item.parent
    return item !== null
  }
  // Where a view of this length has to begin to show all from one place to another. Its `whole`
  // content has its margins round it, and may begin anywhere.
  function begin(now: real, length: real, from: real, to: real, first: real, whole: real): real {
    if (whole <= length) return now
    const wanted = Math.min(from - Theme.edge, Math.max(to + Theme.edge - length, now))
    return Math.max(first, Math.min(wanted, first + whole - length))
  }

  function follow() {
    // What is clicked is in sight, and must not move away from under the pointer.
    if (!isInside(reached) || (reached as T.Control)?.visualFocus === false) return
    const place = reached.mapToItem(view.contentItem, 0, 0, reached.width, reached.height)
    sideways.to = begin(view.contentX, view.width, place.left, place.right,
                        view.originX - view.leftMargin,
                        view.contentWidth + view.leftMargin + view.rightMargin)
    sideways.restart()
    down.to = begin(view.contentY, view.height, place.top - covered, place.bottom + coveredBelow,
                    view.originY - view.topMargin,
                    view.contentHeight + view.topMargin + view.bottomMargin)
    down.restart()
  }

  onCoveredBelowChanged: follow()
  onReachedChanged: follow()

  NumberAnimation {
    id: sideways
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: follower.view
    onFinished: follower.settled()
  }
  NumberAnimation {
    id: down
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentY"
    target: follower.view
  }
}

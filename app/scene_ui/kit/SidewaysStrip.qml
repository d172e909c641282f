import QtQuick
import Vantrel

// Cards side by side. They scroll with every mouse's wheel, and to what the keyboard has reached:
//   SidewaysStrip {
//     model: lights
//     delegate: DeviceCard {}
//   }
ListView {
  id: strip
  readonly property bool fromRight: effectiveLayoutDirection === Qt.RightToLeft
  // How far it has gone from where people begin to read.
  readonly property real scrolled: fromRight ? rightMargin - width - contentX : contentX + leftMargin

  signal settled  // A person has moved it.

  // The `contentX` for that.
  function placeOf(scrolled: real): real {
    return fromRight ? rightMargin - width - scrolled : scrolled - leftMargin
  }

  // From the card that has the keyboard to the first that can be reached on its neighbour. The list's
  // own keys know neither: they would go on from where they were, and stop on the card itself.
  function step(way: int) {
    let card = Window.activeFocusItem
    while (card && card.parent !== contentItem) card = card.parent
    const next = card ? itemAtIndex(indexAt(card.x + card.width / 2, card.y + card.height / 2) + way) : null
    if (!next) return
    const stop = next.activeFocusOnTab ? next : next.nextItemInFocusChain()
    stop.forceActiveFocus(Qt.TabFocusReason)
  }

  Accessible.role: Accessible.List
  Keys.onLeftPressed: step(fromRight ? 1 : -1)
  Keys.onRightPressed: step(fromRight ? -1 : 1)
  boundsBehavior: Flickable.StopAtBounds
  cacheBuffer: 8000  // The keyboard only finds cards that exist.
  currentIndex: -1
  keyNavigationEnabled: false
  leftMargin: Theme.edge
  orientation: ListView.Horizontal
  rightMargin: leftMargin
  spacing: Theme.gap
  onMovementEnded: settled()

  SidewaysWheel {
    list: strip
    onSettled: strip.settled()
  }
  FocusInSight { onSettled: strip.settled() }
}

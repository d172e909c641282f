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

  Accessible.role: Accessible.List
  boundsBehavior: Flickable.StopAtBounds
  cacheBuffer: 8000  // The keyboard only finds cards that exist.
  currentIndex: -1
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

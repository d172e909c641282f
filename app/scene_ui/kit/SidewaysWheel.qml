import QtQuick
import Vantrel

// Lets a mouse whose wheel only turns up and down scroll a list that lies on its side. At the list's
// end, and where all of it is in sight, the wheel turns the page.
MouseArea {
  id: wheel
  required property Flickable list
  // It begins at its right end.
  property bool fromRight: (list as ItemView)?.effectiveLayoutDirection === Qt.RightToLeft

  signal settled()

  readonly property NumberAnimation slide: NumberAnimation {
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: wheel.list
    onFinished: wheel.settled()
  }

  acceptedButtons: Qt.NoButton
  anchors.fill: parent
  parent: list
  z: -1  // Cards may use the wheel themselves.
  onWheel: event => {  // A WheelHandler could not hand on a single turn.
    event.accepted = false
    if (event.angleDelta.x !== 0) return  // It can do more, and the list follows by itself.
    if (list.visibleArea.widthRatio >= 1) return
    const first = list.originX - list.leftMargin
    const last = Math.max(first, list.originX + list.contentWidth + list.rightMargin - list.width)
    const from = slide.running ? slide.to : list.contentX
    const way = fromRight ? event.angleDelta.y : -event.angleDelta.y
    const wanted = Math.min(last, Math.max(first, from + way))
    if (Math.abs(wanted - from) < 1) return
    event.accepted = true
    slide.to = wanted
    slide.restart()
  }
}

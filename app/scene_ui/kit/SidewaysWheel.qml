import QtQuick
import Vantrel

// Lets a mouse whose wheel only turns up and down scroll a list that lies on its side.
WheelHandler {
  id: wheel
  required property Flickable list

  signal settled()

  readonly property NumberAnimation slide: NumberAnimation {
    duration: Theme.stateTime
    easing.bezierCurve: Theme.outCurve
    property: "contentX"
    target: wheel.list
    onFinished: wheel.settled()
  }

  orientation: Qt.Vertical
  target: null
  onWheel: event => {
    if (event.angleDelta.x !== 0) return  // It can do more, and the list follows by itself.
    const forwards = (list as ListView)?.effectiveLayoutDirection === Qt.RightToLeft ? 1 : -1
    const first = list.originX - list.leftMargin
    const last = Math.max(first, list.originX + list.contentWidth + list.rightMargin - list.width)
    const from = slide.running ? slide.to : list.contentX
    slide.to = Math.min(last, Math.max(first, from + forwards * event.angleDelta.y))
    slide.restart()
  }
}

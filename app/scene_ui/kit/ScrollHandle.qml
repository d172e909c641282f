import QtQuick
import Vantrel

// Tells at the side of a view that there is more, and where one is. It can be dragged.
//   ListView { id: list; ScrollHandle { view: list } }
// No ScrollBar: screen readers would meet it on every page.
MouseArea {
  required property Flickable view
  property real covered: 0  // By bars over the view's edges.
  property real coveredBelow: 0

  readonly property real way: view.height - covered - coveredBelow - 8
  property real grip

  anchors.right: parent?.right
  height: view.visibleArea.heightRatio * way
  parent: view
  preventStealing: true
  visible: view.visibleArea.heightRatio < 0.99
  width: 12
  y: covered + 4 + view.visibleArea.yPosition * way
  z: 1
  onPositionChanged: mouse => {
    const first = view.originY - view.topMargin
    const last = Math.max(first, view.originY + view.contentHeight + view.bottomMargin - view.height)
    const wanted = view.contentY + (mouse.y - grip) / way * view.contentHeight
    view.contentY = Math.max(first, Math.min(last, wanted))
  }
  onPressed: mouse => grip = mouse.y

  Rectangle {
    color: Theme.white(parent.pressed ? 0.7 : 0.4)
    height: parent.height
    radius: 2
    width: 4
    x: 4
  }
}

import QtQuick
import Vantrel

// For what may be longer than its place. It scrolls, also to what the keyboard has reached, and a bar at
// its side tells that there is more:
//   Scroller {
//     anchors.fill: parent
//     Column { … }
//   }
Flickable {
  id: scroller
  property int endSpace: Theme.edge  // Below all that it shows. Something may float there.
  property alias covered: sight.covered  // By a bar over its upper edge.
  default property alias content: body.data

  boundsBehavior: Flickable.StopAtBounds
  contentHeight: Math.max(height, body.childrenRect.y + body.childrenRect.height + endSpace)
  interactive: contentHeight > height

  function scrollBy(way: real) {
    contentY = Math.min(Math.max(0, contentHeight - height), Math.max(0, contentY + way))
  }

  MouseArea {  // No ScrollBar: screen readers would meet it on every page.
    readonly property real way: scroller.height - sight.covered - sight.coveredBelow - 8
    property real grip

    anchors.right: parent.right
    height: scroller.visibleArea.heightRatio * way
    parent: scroller
    preventStealing: true
    visible: scroller.visibleArea.heightRatio < 0.99
    width: 12
    y: sight.covered + 4 + scroller.visibleArea.yPosition * way
    z: 1
    onPositionChanged: mouse => scroller.scrollBy((mouse.y - grip) / way * scroller.contentHeight)
    onPressed: mouse => grip = mouse.y

    Rectangle {
      color: Theme.white(parent.pressed ? 0.7 : 0.4)
      height: parent.height
      radius: 2
      width: 4
      x: 4
    }
  }
  Item {
    id: body
    anchors.fill: parent
  }
  FocusInSight {
    id: sight
    coveredBelow: Math.max(0, scroller.endSpace - Theme.edge)
  }
}

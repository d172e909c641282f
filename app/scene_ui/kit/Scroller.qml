import QtQuick
import QtQuick.Templates as T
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

  T.ScrollBar.vertical: T.ScrollBar {
    Accessible.ignored: true
    bottomPadding: padding + sight.coveredBelow
    implicitWidth: implicitContentWidth + leftPadding + rightPadding
    minimumSize: 0.1
    padding: 4
    topPadding: padding + sight.covered
    visible: scroller.interactive

    contentItem: Rectangle {
      color: Theme.white(parent?.pressed ? 0.7 : 0.4)
      implicitWidth: 4
      radius: 2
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

import QtQuick
import Vantrel

// What a program does, as a picture with words on its calm side.
Item {
  id: view
  required property bool wakes
  property real radius: Theme.rowRadius
  default property alias words: column.data

  implicitHeight: Math.max(160, column.implicitHeight + 2 * Theme.edge)

  Image {
    id: picture
    asynchronous: true
    source: Qt.resolvedUrl("../../scene_ui/kit/images/program/"
                           + (view.wakes ? "wake_up.svg" : "go_to_sleep.svg"))
    sourceSize.width: 480 * Screen.devicePixelRatio
    visible: false
  }
  RoundPicture {
    anchors.fill: parent
    opacity: picture.status === Image.Ready ? 1 : 0
    radius: view.radius
    source: picture
    // The calm side is where people begin to read.
    transform: Scale {
      origin.x: view.width / 2
      xScale: Theme.rightToLeft ? -1 : 1
    }

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }
  }
  SoftRect {
    anchors.fill: parent
    colors: [Qt.rgba(0, 0, 0, 0.12), Qt.rgba(0, 0, 0, 0.62)]
    radius: view.radius
  }
  Column {
    id: column
    anchors.bottom: parent.bottom
    anchors.bottomMargin: Theme.edge
    spacing: 4
    width: parent.width - 2 * x
    x: Theme.edge
  }
}

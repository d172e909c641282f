import QtQuick
import Vantrel

// A few scenes of the library, each half over the one before. A sparkle until there are some.
Item {
  id: stack
  property alias scenes: thumbnails.model

  implicitHeight: 46
  implicitWidth: thumbnails.count ? 74 : 66

  Icon {
    anchors.centerIn: parent
    color: Theme.text70
    opacity: thumbnails.count ? 0 : 1
    picture: "sparkle"
    size: 30
    visible: opacity > 0

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
  }
  Item {
    anchors.fill: parent
    opacity: thumbnails.count ? 1 : 0

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }

    Repeater {
      id: thumbnails

      SceneLibraryThumbnail {
        required property int index
        required property var modelData
        scene: modelData
        x: index * 17
        y: index % 2 ? 4 : 0
      }
    }
  }
}

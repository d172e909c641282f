import QtQuick
import Vantrel

// A scene as a disc: its own picture, or that of a ready-made scene, or its colours.
Item {
  id: disc
  property url picture
  property url presetPicture
  property alias colors: face.colors
  property bool active: false
  property real side: 52

  implicitHeight: side
  implicitWidth: side

  SoftRect {
    anchors.fill: parent
    blur: 4
    colors: [Qt.rgba(0, 0, 0, disc.active ? 0.475 : 0.235)]
    drop: 2
    radius: disc.side / 2
  }
  GradientFace {
    id: face
    anchors.fill: parent
    fallback: "#9E9E9E"
    radius: disc.side / 2
    shaded: false
    // In a card that is dimmed they would shine through the picture.
    visible: !own.covers && !((preset.item as RemotePicture)?.covers ?? false)
  }
  // qmllint disable unqualified
  Later {
    id: preset
    anchors.fill: parent
    visible: !own.covers
    wanted: disc.presetPicture != ""

    RemotePicture {
      radius: disc.side / 2
      source: disc.presetPicture
    }
  }
  Later {
    id: own
    readonly property bool covers: (item as RemotePicture)?.covers ?? false

    anchors.fill: parent
    wanted: disc.picture != ""

    RemotePicture {
      radius: disc.side / 2
      source: disc.picture
    }
  }
}

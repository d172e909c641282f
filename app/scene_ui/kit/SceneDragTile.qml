import QtQuick
import Vantrel

// A scene while it is carried to another place.
GlassPanel {
  id: tile
  property string text
  property alias picture: disc.picture
  property alias colors: disc.colors

  implicitHeight: 116
  implicitWidth: 104
  height: implicitHeight
  raised: false
  width: implicitWidth

  Column {
    anchors.centerIn: parent
    spacing: 8
    width: parent.width

    SceneDisc {
      id: disc
      anchors.horizontalCenter: parent.horizontalCenter
    }
    CardName {
      font.weight: Font.Medium
      lineHeight: 1.15
      name: tile.text
      size: 11
      width: parent.width - 12
      x: 6
    }
  }
}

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
    AppText {
      font.weight: Font.Medium
      horizontalAlignment: Text.AlignHCenter
      lineHeight: 1.15
      maximumLineCount: 2
      size: 11
      text: tile.text
      width: parent.width - 12
      wrapMode: Text.Wrap
      x: 6
    }
  }
}

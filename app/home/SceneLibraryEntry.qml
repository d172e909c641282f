import QtQuick
import QtQuick.Templates as T
import Vantrel

// A tile that opens the library of ready-made scenes.
T.AbstractButton {
  id: tile
  Accessible.name: text
  implicitHeight: 116
  implicitWidth: 104
  objectName: "home.scene_library.open"
  text: Texts.text("sceneLibrary")

  background: Rectangle {
    border.color: Theme.strongLine
    color: Theme.white(tile.down ? 0.16 : tile.hovered ? 0.12 : 0.08)
    radius: Theme.cardRadius

    Behavior on color {
      ColorAnimation { duration: Theme.fadeTime }
    }
    FocusRing { control: tile }
  }
  contentItem: Item {
    Column {
      anchors.centerIn: parent
      spacing: 8
      width: parent.width - 12

      Item {
        anchors.horizontalCenter: parent.horizontalCenter
        height: 46
        width: 66

        Icon {
          anchors.centerIn: parent
          color: Theme.text70
          picture: "sparkle"
          size: 30
        }
      }
      AppText {
        font.weight: Font.Medium
        fontSizeMode: Text.Fit
        height: 32
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: 2
        minimumPixelSize: 10
        size: 11
        text: tile.text
        width: parent.width
        wrapMode: Text.WordWrap
      }
    }
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// A tile that makes a scene of the colours of a photo.
T.AbstractButton {
  id: tile

  Accessible.name: text
  Keys.onReturnPressed: clicked()
  implicitHeight: 116
  implicitWidth: 104
  objectName: "home.create_from_photo.open"
  text: Texts.text("createFromPhoto")

  background: Rectangle {
    border.color: Theme.white(UiPrefs.highContrast ? 0.25 : 0.1)
    color: Theme.white(tile.down ? 0.16 : tile.hovered ? 0.14 : 0.1)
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

      SceneDisc {
        anchors.horizontalCenter: parent.horizontalCenter
        presetPicture: "qrc:/qt/qml/Vantrel/scene_ui/kit/images/create_scene_from_photo.svg"
      }
      AppText {
        font.weight: Font.Medium
        horizontalAlignment: Text.AlignHCenter
        lineHeight: 1.1
        maximumLineCount: 2
        size: 11
        text: tile.text
        width: parent.width
        wrapMode: Text.Wrap
      }
    }
  }
}

import QtQuick
import Vantrel

// A tile that makes a scene of the colours of a photo.
WayToScenes {
  id: tile
  objectName: "home.create_from_photo.open"
  text: Texts.text("createFromPhoto")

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

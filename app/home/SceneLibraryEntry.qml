import QtQuick
import Vantrel

// A tile that opens the library of ready-made scenes.
WayToScenes {
  id: tile
  property alias previews: stack.scenes
  property bool answers: true  // Otherwise it is as dim as scenes that no light can show.

  objectName: "home.scene_library.open"
  text: Texts.text("sceneLibrary")

  contentItem: Item {
    // Or its pictures would shine through each other.
    layer.enabled: opacity < 1 && tile.previews?.length > 0
    opacity: tile.answers ? 1 : 0.45

    Column {
      anchors.centerIn: parent
      spacing: 6
      width: parent.width - 12

      SceneLibraryThumbnailStack {
        id: stack
        anchors.horizontalCenter: parent.horizontalCenter
        objectName: "home.scene_library.previews"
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
        verticalAlignment: Text.AlignVCenter
        width: parent.width
        wrapMode: Text.WordWrap
      }
    }
  }
}

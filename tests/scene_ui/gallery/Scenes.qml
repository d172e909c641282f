import QtQuick
import Vantrel

Item {
  id: page

  Samples { id: samples }
  Backdrop { anchors.fill: parent; changeTime: 0; colors: samples.sunset }
  Column {
    padding: 16
    spacing: 16

    Row {
      spacing: 12

      LibrarySceneCard { colors: samples.sea; text: samples.scene }
      LibrarySceneCard { colors: ["#FF9F0A"]; picture: Qt.resolvedUrl("sample.svg"); text: samples.name }
    }
    Row {
      spacing: 12

      LibrarySceneCard { address: "file:///nowhere.png"; colors: samples.sunset; text: samples.name }
      LibrarySceneCard {
        colors: ["#0B6CFF"]
        text: samples.name
        objectName: "focused"
      }
    }
    Row {
      spacing: 12

      SceneDisc { colors: samples.sea }
      SceneDisc { active: true; colors: ["#FF9F0A"] }
      SceneDisc {}
      SceneDisc { colors: samples.sea; picture: Qt.resolvedUrl("sample.svg") }
      SceneDisc { colors: ["#FF2D55", "#FFD60A"]; side: 40 }
    }
    Row {
      spacing: 12

      SceneDragTile { colors: samples.sea; text: samples.scene }
      SceneDragTile { colors: samples.sunset; text: samples.name }
      SceneCardFace { colors: samples.sea; height: 116; style: GradientFace.Dynamics; width: 104 }
    }
    Row {
      spacing: 12

      SceneCardFace { brightness: 0.3; colors: samples.sunset; height: 90; width: 104 }
      SceneCardFace { height: 90; width: 104 }
      GlassPanel { height: 90; width: 104 }
    }
    Item {  // Letters pass below glass.
      height: 84
      width: 336

      AppText {
        id: below
        font.weight: Font.Bold
        height: 84
        size: 18
        text: samples.note + " " + samples.note
        width: 336
        wrapMode: Text.Wrap
      }
      GlassPanel { behind: below; height: 60; width: 150; x: 12; y: 12 }
      GlassPanel { behind: below; fill: Theme.page; height: 60; width: 150; x: 174; y: 12 }
    }
  }
}

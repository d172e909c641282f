import QtQuick
import Vantrel

Item {
  id: page
  Backdrop { anchors.fill: parent; changeTime: 0; colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"] }

  Column {
    spacing: 16
    x: 16
    y: 16
    width: parent.width - 32

    Row {
      spacing: 12
      LibrarySceneCard { text: "Northern lights"; colors: ["#30D158", "#0B6CFF", "#BF5AF2"] }
      LibrarySceneCard { text: "A very long name of a scene"; colors: ["#FF9F0A"]; address: "http://127.0.0.1:9/none.png" }
    }
    Row {
      spacing: 12
      SceneDisc { colors: ["#30D158", "#0B6CFF", "#BF5AF2"] }
      SceneDisc { colors: ["#FF9F0A"]; active: true }
      SceneDisc {}
      SceneDisc { side: 40; colors: ["#FF2D55", "#FFD60A"] }
    }
    Row {
      spacing: 12
      SceneDragTile { text: "Northern lights in the evening"; colors: ["#30D158", "#0B6CFF", "#BF5AF2"] }
      GlassPanel { width: 104; height: 116 }
      SceneCardFace { width: 104; height: 116; colors: ["#FF2D55", "#5E5CE6", "#64D2FF"]; style: GradientFace.Dynamics }
    }
    Row {
      spacing: 12
      SelectTile { text: "Living room"; selected: true; colors: ["#FF2D55", "#0B6CFF"]; iconNumber: 1 }
      SelectTile { text: "Desk"; iconNumber: 2 }
      SelectTile { text: "Old lamp"; enabled: false; reason: "Unsupported"; iconNumber: 4 }
    }
    Row {
      spacing: 12
      SelectTile { text: "No colours"; selected: true; iconNumber: 5 }
      SelectTile { text: "Connecting"; ready: false; iconNumber: 77; kind: Enums.DeviceCategory.CeilingLight }
      BrightnessSlider { value: 0.4; height: 120 }
      BrightnessSlider { value: 0.004; height: 120 }
    }
    Row {
      spacing: 12
      Repeater { model: 7; DeviceIcon { required property int index; kind: index; size: 40 } }
    }
    Row {
      spacing: 12
      Repeater { model: 7; DeviceIcon { required property int index; kind: index; size: 40; selected: true } }
    }
    Row {
      spacing: 12
      Repeater { model: 10; MountingIcon { required property int index; option: index } }
    }
    Row {
      spacing: 12
      Repeater { model: 4; SensitivityWave { required property int index; level: index + 1; active: index === 1 } }
    }
  }
}

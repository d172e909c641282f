import QtQuick
import Vantrel

Column {
  id: page
  padding: 16
  spacing: 16

  Flow {
    spacing: 12
    width: 388

    Repeater {
      model: [1, 2, 3, 4, 5, 6, 7, 8, 23]
      DeviceIcon { required property int modelData; number: modelData; size: 56 }
    }
  }
  Repeater {
    model: [false, true]
    Row {
      id: kinds
      required property bool modelData
      spacing: 12

      Repeater {
        model: 7
        DeviceIcon { required property int index; kind: index; selected: kinds.modelData; size: 40 }
      }
    }
  }
  Row {
    spacing: 12

    Repeater {
      model: 10
      MountingIcon { required property int index; option: index }
    }
  }
  Repeater {
    model: [false, true]
    Row {
      id: waves
      required property bool modelData
      spacing: 12

      Repeater {
        model: 4
        SensitivityWave { required property int index; active: waves.modelData; level: index + 1 }
      }
    }
  }
  Row {
    spacing: 12

    Repeater {
      model: ["add", "back", "close", "copy", "done", "forward", "mail", "more", "noWeb", "spinner", "sun"]
      Icon { required property string modelData; picture: modelData }
    }
  }
  Flow {
    spacing: 12
    width: 388

    Repeater {
      model: 9
      SceneDisc {
        required property int index
        presetPicture: "qrc:/qt/qml/Vantrel/scene_ui/kit/images/scenes/prescene_" + (index + 1) + ".svg"
      }
    }
  }
}

import QtQuick
import Vantrel

Flow {
  id: page
  padding: 16
  spacing: 12

  Samples { id: samples }
  SelectTile { colors: ["#FF2D55", "#0B6CFF"]; iconNumber: 1; selected: true; text: samples.name }
  SelectTile { iconNumber: 2; text: samples.longName }
  SelectTile {
    enabled: false
    iconNumber: 4
    reason: Texts.text("rhythm_capability_unsupported")
    text: samples.longName
  }
  SelectTile { iconNumber: 5; selected: true; text: samples.longName }
  SelectTile { kind: LightEnums.DeviceCategory.CeilingLight; ready: false; text: samples.name }
  SelectTile { colors: ["#30D158"]; iconNumber: 7; selected: true; text: samples.name }
  SelectTile {
    iconNumber: 3
    text: samples.name
    objectName: "focused"
  }
  Item {  // A control that is being explained.
    height: 200
    width: 330

    PillButton { accent: Theme.blue; id: explained; text: samples.action; x: 100; y: 80 }
    SpotlightScrim {
      anchors.fill: parent
      target: Qt.rect(explained.x, explained.y, explained.width, explained.height)
    }
  }
}

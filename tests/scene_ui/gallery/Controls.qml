import QtQuick
import Vantrel

Page {
  id: page
  actions: [
    RoundButton { picture: "more"; text: Texts.text("settings") },
    RoundButton { accent: Theme.blue; picture: "add"; text: samples.action }
  ]
  title: samples.longName

  Samples { id: samples }
  Column {
    spacing: 14
    width: parent.width - 2 * Theme.edge
    x: Theme.edge

    Flow {
      spacing: 10
      width: parent.width

      PillButton { text: Texts.text("cancel") }
      PillButton { accent: Theme.blue; text: Texts.text("save") }
      PillButton { accent: Theme.blue; busy: true; text: Texts.text("save") }
      PillButton { Accessible.name: Texts.text("settings"); picture: "more" }
      PillButton { picture: "add"; text: samples.action }
      PillButton { enabled: false; text: samples.action }
      PillButton { accent: Theme.red; enabled: false; text: samples.action }
      PillButton {
        text: samples.action
        objectName: "focused"
      }
    }
    PillButton { accent: Theme.blue; picture: "add"; text: samples.setting; width: 200 }
    Row {
      spacing: 12

      RoundButton { picture: "back"; pointsAlong: true; text: Texts.text("back") }
      RoundButton { accent: Theme.blue; picture: "add"; text: samples.action }
      RoundButton { enabled: false; picture: "close"; text: Texts.text("close") }
      RoundButton { height: 32; picture: "close"; text: Texts.text("close"); width: 32 }
      Spinner { anchors.verticalCenter: parent.verticalCenter }
    }
    Row {
      spacing: 4

      TextButton { text: Texts.text("cancel") }
      TextButton { color: Theme.blue; text: Texts.text("save") }
      TextButton { enabled: false; text: Texts.text("save") }
    }
    Row {
      spacing: 12

      Toggle { on: true; text: samples.name }
      Toggle { text: samples.name }
      Toggle { on: true; enabled: false; text: samples.name }
      Toggle { enabled: false; text: samples.name }
    }
    TextBox { placeholderText: samples.setting; width: parent.width }
    TextBox {
      placeholderText: samples.name
      text: samples.longName
      width: parent.width
      leading: DeviceIcon { color: Theme.grey; number: 4; size: 28 }
    }
    Row {
      spacing: 20

      Repeater {
        model: [1, 0.4, 0.01, 0.001]
        BrightnessSlider {
          required property real modelData
          brightness: modelData
          height: 150
        }
      }
    }
  }
}

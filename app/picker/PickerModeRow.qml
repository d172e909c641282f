pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Under the disc: brightness and the style of the points on the one side, the picker's pages on the
// other.
Item {
  id: row
  required property ColorPickerController picker
  property alias brightnessButton: brightness

  signal brightnessRequested
  signal styleRequested

  implicitHeight: 60

  Row {
    anchors.left: parent.left
    anchors.verticalCenter: parent.verticalCenter
    spacing: 12

    RoundButton {
      id: brightness
      Accessible.description: percent.text
      objectName: "color_picker.brightness.button"
      picture: "sun"
      text: Texts.text("brightness")
      onClicked: row.brightnessRequested()

      AppText {
        id: percent
        anchors.horizontalCenter: parent.horizontalCenter
        font.weight: Font.Bold
        fontSizeMode: Text.HorizontalFit
        horizontalAlignment: Text.AlignHCenter
        size: 12
        style: Text.Raised
        styleColor: Qt.rgba(0, 0, 0, 0.5)
        text: scale.label(row.picker.brightness)
        width: parent.width + 24
        y: -20
      }
      BrightnessDrag { id: scale }
    }
    RoundButton {
      objectName: "color_picker.point_style.button"
      picture: "color_wheel_mode_" + ["bracket", "mirrored", "scatter"][row.picker.pointMode]
      text: Texts.text("style")
      visible: row.picker.hasPointStyles
      onClicked: row.styleRequested()
    }
  }
  Row {
    anchors.right: parent.right
    anchors.verticalCenter: parent.verticalCenter
    spacing: 16

    Repeater {
      model: row.picker.offeredPages

      T.TabButton {
        id: tab
        required property int modelData
        readonly property bool isCurrent: row.picker.pageMode === modelData
        readonly property bool isEffect: modelData === PickerEnums.PickerPage.Effect

        Accessible.name: text
        Accessible.selected: isCurrent
        Keys.onReturnPressed: clicked()
        checkable: false
        height: 44
        objectName: "color_picker.mode." + ["temperature", "standard", "special", "effect"][modelData]
        text: Texts.text(["colorTemperature", "color", "scene", "effect"][modelData])
        width: 44
        onClicked: row.picker.choosePage(modelData)

        background: Rectangle {
          border.color: tab.isCurrent ? Theme.text : Theme.line
          border.width: tab.isCurrent ? 2 : 1
          color: "transparent"
          radius: width / 2

          Behavior on border.color {
            ColorAnimation { duration: Theme.stateTime }
          }
          FocusRing { control: tab }
        }
        contentItem: Item {
          scale: tab.down ? 0.92 : 1

          Behavior on scale {
            NumberAnimation { duration: Theme.pressTime }
          }
          PickerDisc {
            anchors.centerIn: parent
            face: [PickerDisc.White, PickerDisc.Standard, PickerDisc.Special, PickerDisc.Standard][tab.modelData]
            height: 30
            paletteKey: row.picker.specialKey
            visible: !tab.isEffect
            width: 30
          }
          Icon {
            anchors.centerIn: parent
            picture: "sparkle"
            size: 18
            visible: tab.isEffect
          }
        }
        Tip {
          text: tab.text
          visible: tab.hovered
        }
      }
    }
  }
}

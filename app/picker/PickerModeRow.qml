pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Templates as T
import Vantrel

// Under the disc, or on both sides of it: brightness and the style of the points at the one end, the
// picker's pages at the other.
Item {
  id: row
  required property ColorPickerController picker
  property bool upright: false  // What stands at an end stands above each other,
  readonly property bool isTight: upright && height < 160  // as far as there is room.
  property alias brightnessButton: brightness

  signal brightnessRequested
  signal styleRequested

  implicitHeight: 60

  Grid {
    anchors.left: parent.left
    anchors.verticalCenter: parent.verticalCenter
    // Brightness stays where it is when the other one comes and goes.
    anchors.verticalCenterOffset: row.isTight ? (row.height - 40) / 2
                                  : row.upright && row.picker.hasPointStyles ? (40 + spacing) / 2 : 0
    rows: row.upright && !row.isTight ? 2 : 1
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
  Grid {
    anchors.right: parent.right
    anchors.verticalCenter: parent.verticalCenter
    rows: row.isTight ? 2 : row.upright ? 4 : 1
    spacing: row.upright ? 8 : 16

    Repeater {
      model: row.picker.offeredPages

      T.TabButton {
        id: tab
        required property int modelData
        readonly property bool isCurrent: row.picker.pageMode === modelData
        readonly property bool isEffect: modelData === PickerEnums.PickerPage.Effect

        Accessible.name: text
        Accessible.onPressAction: clicked()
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
          // Never over the next tab.
          x: !row.upright ? (tab.width - width) / 2 : Theme.rightToLeft ? tab.width + 6 : -width - 6
          y: row.upright ? (tab.height - height) / 2 : tab.height + 6
        }
      }
    }
  }
}

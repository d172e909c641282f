pragma ComponentBehavior: Bound
import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// How the colours of one light lie on the wheel, and which way round. Every choice takes effect at
// once.
T.Popup {
  id: sheet
  required property ColorPickerController picker
  required property Item behind
  readonly property bool canFlip: picker.pointMode !== PickerEnums.PointMode.Scatter

  anchors.centerIn: parent
  focus: true
  implicitHeight: implicitContentHeight + 2 * padding
  modal: true
  padding: 20
  parent: T.Overlay.overlay
  width: Math.min(420, parent ? parent.width - 40 : 380)

  SpokenPopup {
    name: Texts.text("style")
    popup: sheet
  }
  T.Overlay.modal: GlassPanel {
    behind: sheet.behind
    blur: 14
    fill: Qt.rgba(0, 0, 0, 0.35)
    line: "transparent"
    radius: 0
    raised: false
    solid: Qt.rgba(0, 0, 0, 0.55)

    Behavior on opacity {
      NumberAnimation { duration: Theme.stateTime }
    }
  }
  enter: Transition {
    NumberAnimation { duration: Theme.stateTime; from: 0; property: "opacity"; to: 1 }
    NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.outCurve; from: 0.94; property: "scale"; to: 1 }
  }
  exit: Transition {
    NumberAnimation { duration: Theme.fadeTime; property: "opacity"; to: 0 }
  }
  background: Rectangle {
    border.color: Theme.faintLine
    color: Theme.renameSheet
    radius: Theme.sheetRadius
  }
  contentItem: ColumnLayout {
    spacing: 12

    LayoutMirroring.childrenInherit: true
    LayoutMirroring.enabled: Theme.rightToLeft

    RowLayout {
      Layout.bottomMargin: 6

      AppText {
        Accessible.name: text
        Accessible.role: Accessible.Heading
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        size: 18
        text: Texts.text("style")
      }
      PillButton {
        objectName: "point_style.done"
        text: Texts.text("done")
        onClicked: sheet.close()
      }
    }
    AppText {
      color: Theme.text70
      size: 13
      text: Texts.text("pointMode")
    }
    RowLayout {
      spacing: 8

      Repeater {
        model: [{mode: PickerEnums.PointMode.Bracket, name: "bracket", text: "bracketLight"},
                {mode: PickerEnums.PointMode.Mirrored, name: "mirrored", text: "mirrored"},
                {mode: PickerEnums.PointMode.Scatter, name: "scatter", text: "scatter"}]

        Choice {
          id: option
          required property var modelData
          readonly property color ink: chosen ? "#000000" : Theme.text

          Layout.fillWidth: true
          Layout.preferredWidth: 1
          chosen: sheet.picker.pointMode === modelData.mode
          focus: chosen
          implicitHeight: 96
          objectName: "point_style." + modelData.name
          text: Texts.text(modelData.text)
          onClicked: sheet.picker.choosePointMode(modelData.mode)

          background: Rectangle {
            color: option.chosen ? "#FFFFFF" : option.hovered ? "#4A4C53" : "#3C3E44"
            radius: Theme.cardRadius

            Behavior on color {
              ColorAnimation { duration: Theme.stateTime; easing.type: Easing.InOutQuad }
            }
            FocusRing { control: option }
          }
          contentItem: Column {
            spacing: 6
            topPadding: 12

            Icon {
              anchors.horizontalCenter: parent.horizontalCenter
              color: option.ink
              picture: "color_wheel_mode_" + option.modelData.name
              size: 32
            }
            AppText {
              color: option.ink
              font.weight: option.chosen ? Font.Bold : Font.Normal
              horizontalAlignment: Text.AlignHCenter
              maximumLineCount: 2
              size: 12
              text: option.text
              width: parent.width - 8
              wrapMode: Text.Wrap
              x: 4
            }
          }
        }
      }
    }
    AppText {
      Layout.topMargin: 8
      color: Theme.text70
      size: 13
      text: Texts.text("orientation")
      visible: sheet.canFlip
    }
    PillButton {
      Layout.fillWidth: true
      objectName: "point_style.flip"
      picture: "color_wheel_orientation_flip"
      text: Texts.text("flipOrientation")
      visible: sheet.canFlip
      onClicked: sheet.picker.flipOrientation()
    }
  }
}

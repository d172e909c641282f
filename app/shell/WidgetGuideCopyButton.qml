import QtQuick
import Vantrel

// Shows the program's name, which people look for in a list, and copies it.
PlainButton {
  id: button
  required property WidgetGuideController controller
  readonly property bool copied: controller.copied
  readonly property color accent: copied ? Theme.green : Theme.blue

  Accessible.name: label.text + ", " + text
  horizontalPadding: 12
  implicitHeight: implicitContentHeight + topPadding + bottomPadding
  implicitWidth: implicitContentWidth + leftPadding + rightPadding
  objectName: "guide.copy"
  text: controller.appName
  verticalPadding: 8
  onClicked: controller.copyWidgetGuideText()

  background: Rectangle {
    border.color: Qt.alpha(button.accent, button.copied ? 0.6 : 0.35)
    color: button.copied ? Qt.alpha(Theme.green, 0.12)
                         : Theme.white(button.down ? 0.16 : button.hovered ? 0.12 : 0.08)
    radius: Theme.pillRadius

    Behavior on border.color {
      ColorAnimation { duration: Theme.stateTime }
    }
    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing { control: button }
  }
  contentItem: Flow {
    spacing: 6

    AppText {
      font.family: "monospace"
      font.weight: Font.DemiBold
      size: 12
      text: button.text
    }
    Row {
      spacing: 4

      Icon {
        anchors.verticalCenter: parent.verticalCenter
        color: button.accent
        picture: button.copied ? "done" : "copy"
        size: 13
      }
      AppText {
        id: label
        color: button.accent
        font.weight: Font.DemiBold
        size: 12
        text: Texts.text(button.copied ? "widget_guide_copied" : "copy_app_name")
      }
    }
  }
}

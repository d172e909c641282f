import QtQuick
import Vantrel

// A button with a short text, an icon, or both. `accent` makes it the page's main step.
PlainButton {
  id: button
  property string picture
  property color accent: "transparent"
  property color foreground: Theme.text
  property bool busy: false
  property alias maxScale: label.maxScale  // Of its letters, where others need the room.

  readonly property bool plain: accent.a === 0

  implicitHeight: Math.max(38, implicitContentHeight + topPadding + bottomPadding)
  implicitWidth: Math.max(40, implicitContentWidth + leftPadding + rightPadding)
  horizontalPadding: 16
  verticalPadding: 8
  opacity: enabled ? 1 : 0.4

  background: Rectangle {
    border.color: button.plain ? Theme.line : "transparent"
    border.width: 1
    color: button.plain ? Theme.white(button.down ? 0.18 : button.hovered ? 0.12 : 0.08)
                        : button.down ? Qt.darker(button.accent, 1.2)
                                      : button.hovered ? Qt.lighter(button.accent, 1.1)
                                                       : button.accent
    radius: height / 2

    Behavior on color {
      ColorAnimation { duration: Theme.fadeTime }
    }
    FocusRing { control: button }
  }
  contentItem: Item {
    implicitHeight: Math.max(label.visible ? label.implicitHeight : 0, icon.visible ? icon.height : 0)
    implicitWidth: (icon.visible ? icon.width : 0) + (label.visible ? label.implicitWidth : 0)
                   + (icon.visible && label.visible ? row.spacing : 0)

    Row {
      id: row
      anchors.centerIn: parent
      opacity: button.busy ? 0 : 1
      spacing: 8

      Icon {
        id: icon
        anchors.verticalCenter: parent.verticalCenter
        color: button.foreground
        picture: button.picture
        visible: picture
      }
      AppText {
        id: label
        anchors.verticalCenter: parent.verticalCenter
        color: button.foreground
        font.weight: Font.DemiBold
        size: 15
        text: button.text
        visible: text
        width: Math.min(implicitWidth, button.availableWidth - x)
      }
    }
    // qmllint disable unqualified
    Later {
      anchors.centerIn: parent
      visible: button.busy
      wanted: button.busy

      Spinner { color: button.foreground }
    }
  }
  Behavior on opacity {
    NumberAnimation { duration: Theme.fadeTime }
  }
}

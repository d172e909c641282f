pragma ComponentBehavior: Bound
import QtQuick
import Vantrel

// A round button with an icon. Its text is read out, and shown while the mouse rests on it.
PlainButton {
  id: button
  property string picture
  property bool pointsAlong: false  // An arrow that turns round where people read from the right.
  property color accent: "transparent"
  property color foreground: Theme.text
  property real radius: height / 2

  readonly property bool plain: accent.a === 0

  implicitHeight: 40
  implicitWidth: 40
  opacity: enabled ? 1 : 0.4

  background: Rectangle {
    border.color: Theme.line
    border.width: button.plain ? 1 : 0
    color: button.plain ? Theme.white(button.down ? 0.18 : button.hovered ? 0.12 : 0.08)
                        : button.down ? Qt.tint(button.accent, Qt.rgba(0, 0, 0, 0.2))
                                      : button.hovered ? Qt.tint(button.accent, Theme.white(0.12))
                                                       : button.accent
    radius: button.radius

    Behavior on color {
      ColorAnimation { duration: Theme.fadeTime }
    }
    FocusRing { control: button }
  }
  contentItem: Item {
    Icon {
      anchors.centerIn: parent
      color: button.foreground
      mirror: button.pointsAlong && button.mirrored
      picture: button.picture
      size: Math.round(Math.min(button.width, button.height) / 2)
    }
  }

  property Tip tip
  onHoveredChanged: if (hovered && !tip) tip = tipOfButton.createObject(button) as Tip

  Component {
    id: tipOfButton

    Tip {
      text: button.text
      visible: button.hovered && button.text
    }
  }
}

import QtQuick
import Vantrel

// Shows where the keyboard is. Put it into a control: FocusRing { control: button }
Rectangle {
  required property Item control
  property real cornerRadius: control.background?.radius ?? Theme.cardRadius

  anchors.fill: parent
  anchors.margins: -3
  border.color: Theme.text
  border.width: 2
  color: "transparent"
  radius: cornerRadius + 3
  visible: control.visualFocus ?? control.activeFocus
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// Shows where the keyboard is. Put it into a control: FocusRing { control: button }
Rectangle {
  required property Item control
  property real cornerRadius: (button?.background as Rectangle)?.radius ?? Theme.cardRadius

  readonly property T.Control button: control as T.Control

  anchors.fill: parent
  anchors.margins: -3
  border.color: Theme.text
  border.width: 2
  color: "transparent"
  radius: cornerRadius + 3
  visible: button ? button.visualFocus : control.activeFocus
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// Lies on a card and shows that it answers: paler under the pointer, darker while it is held.
SoftRect {
  required property T.AbstractButton control
  property bool answers: control.enabled

  anchors.fill: parent
  colors: [control.down ? Qt.rgba(0, 0, 0, 0.16) : Theme.white(0.1)]
  opacity: answers && (control.hovered || control.down) ? 1 : 0
  radius: Theme.cardRadius
  visible: opacity > 0

  Behavior on opacity {
    NumberAnimation { duration: Theme.fadeTime }
  }
}

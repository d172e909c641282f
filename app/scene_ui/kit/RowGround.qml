import QtQuick
import QtQuick.Templates as T
import Vantrel

// Behind a row that can be clicked.
Rectangle {
  id: ground
  required property T.AbstractButton row

  color: row.down ? Theme.white(0.1) : row.hovered && row.enabled ? Theme.white(0.05) : "transparent"
  radius: Theme.cardRadius

  Behavior on color {
    ColorAnimation { duration: Theme.fadeTime }
  }
  FocusRing {
    anchors.margins: 2
    control: ground.row
  }
}

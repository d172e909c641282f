import QtQuick
import QtQuick.Templates as T
import Vantrel

// On or off.
T.Switch {
  id: toggle
  property color accent: Theme.green

  Accessible.name: text
  implicitHeight: 28
  implicitWidth: 48
  opacity: enabled ? 1 : 0.4

  background: Rectangle {
    border.color: Theme.line
    border.width: toggle.checked ? 0 : 1
    color: toggle.checked ? toggle.accent : Theme.white(0.16)
    radius: height / 2

    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing { control: toggle }
  }
  indicator: Rectangle {
    color: Theme.text
    height: 24
    radius: 12
    width: 24
    x: 2 + (toggle.mirrored ? 1 - toggle.visualPosition : toggle.visualPosition) * (toggle.width - 28)
    y: 2

    Behavior on x {
      enabled: !toggle.pressed
      NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.inOutCurve }
    }
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// On or off. A tap only asks: the toggle goes on showing `on`, which its owner sets when the light, or
// whoever is asked, has taken the change.
T.Switch {
  id: toggle
  property bool on: false
  property color litColor: Theme.green
  property color offColor: Theme.white(0.16)
  property color knobColor: Theme.text

  signal asked(bool on)

  Accessible.name: text
  Keys.onReturnPressed: toggle.asked(!toggle.on)
  checked: on
  onToggled: {
    const wanted = checked
    checked = Qt.binding(() => toggle.on)
    asked(wanted)
  }
  implicitHeight: 28
  implicitWidth: 48
  opacity: enabled ? 1 : 0.4

  background: Rectangle {
    color: toggle.checked ? toggle.litColor : toggle.offColor
    radius: height / 2

    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing { control: toggle }
  }
  indicator: Rectangle {
    color: toggle.knobColor
    height: toggle.height - 4
    radius: height / 2
    width: height + (toggle.pressed ? 3 : 0)
    x: 2 + toggle.visualPosition * (toggle.width - width - 4)
    y: 2

    Behavior on width {
      NumberAnimation { duration: Theme.pressTime }
    }
    Behavior on x {
      enabled: !toggle.pressed
      NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.inOutCurve }
    }
  }
}

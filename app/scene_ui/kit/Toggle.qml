import QtQuick
import QtQuick.Templates as T
import Vantrel

// On or off. A tap only asks: its owner then sets `on`. When that stays as it was, the toggle goes back.
T.Switch {
  id: toggle
  property bool on: false
  property color litColor: Theme.green
  property color offColor: Theme.white(0.16)
  property color knobColor: Theme.text

  signal asked(bool on)

  function turn() {
    if (!enabled) return
    toggle.toggle()
    toggled()
  }

  Accessible.checkable: true
  Accessible.name: text
  Accessible.onPressAction: turn()
  Accessible.onToggleAction: turn()
  Keys.onReturnPressed: turn()
  checked: on
  onToggled: asked(checked)
  implicitHeight: 28
  implicitWidth: 48
  opacity: enabled ? 1 : 0.4

  Timer {  // By then its owner has answered. Who hears the program would hear each step back.
    interval: 100
    running: toggle.checked !== toggle.on
    onTriggered: toggle.checked = Qt.binding(() => toggle.on)
  }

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

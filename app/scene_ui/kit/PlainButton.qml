import QtQuick
import QtQuick.Templates as T

// A button without a look of its own, for the pointer, the keyboard and screen readers. A `checkable`
// one shows whether it is `chosen`; a tap only asks its owner to change that.
T.AbstractButton {
  id: button
  property bool chosen: false

  function press() { if (enabled) clicked() }

  Accessible.name: text
  Accessible.onPressAction: press()
  Keys.onReturnPressed: press()
  checked: chosen
  onCheckableChanged: if (checkable) Accessible.toggleAction.connect(press)

  Timer {  // By then its owner has answered. Who hears the program would hear each step back.
    interval: 100
    running: button.checked !== button.chosen
    onTriggered: button.checked = Qt.binding(() => button.chosen)
  }
}

import QtQuick
import QtQuick.Templates as T

// One of a few to choose from. A tap only asks: its owner sets `chosen`, and screen readers say it.
T.RadioButton {
  id: choice
  property bool chosen: false

  function press() { if (enabled) clicked() }

  Accessible.checkable: true
  Accessible.checked: chosen
  Accessible.name: text
  Accessible.onPressAction: press()
  Accessible.onToggleAction: press()
  Keys.onReturnPressed: press()
  checkable: false  // Or each tap would change it before the owner has answered.

  onChosenChanged: {  // Windows hears of a box that is ticked, but not of this.
    // qmllint disable
    if (chosen && activeFocus && Accessible.announce) Accessible.announce(text)  // Since Qt 6.8.
    // qmllint enable
  }

  // Whenever a screen reader starts, Qt tells it that there is nothing to choose.
  Accessible.onCheckableChanged: Accessible.checkable = true
  Accessible.onCheckedChanged: Accessible.checked = Qt.binding(() => choice.chosen)
}

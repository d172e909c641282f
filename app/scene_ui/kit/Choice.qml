import QtQuick
import QtQuick.Templates as T

// One of a few to choose from. A tap only asks: its owner sets `chosen`, and screen readers say it.
T.RadioButton {
  id: choice
  property bool chosen: false

  Accessible.name: text
  Keys.onReturnPressed: clicked()
  autoExclusive: false
  // The control tells its own state again whenever a screen reader starts: Accessible.checked alone
  // would be lost.
  checked: chosen
  onToggled: checked = Qt.binding(() => choice.chosen)
}

import QtQuick
import Vantrel

// Beside a heading while the home page is edited.
PillButton {
  property bool shown: false
  property bool all: false  // Everything is chosen already.

  anchors.right: parent?.right
  anchors.verticalCenter: parent?.verticalCenter
  anchors.verticalCenterOffset: 7  // The words beside it stand low.
  enabled: shown
  height: 36
  horizontalPadding: 8
  opacity: shown ? 1 : 0
  text: Texts.text(all ? "deselectAll" : "selectAll")
  visible: opacity > 0
  width: Math.max(120, implicitWidth)
}

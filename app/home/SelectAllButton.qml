import QtQuick
import Vantrel

// Beside a heading while the home page is edited.
PillButton {
  property bool shown: false
  property bool all: false  // Everything is chosen already.

  anchors.bottom: parent?.bottom  // The words beside it stand low.
  anchors.bottomMargin: -1
  anchors.right: parent?.right
  enabled: shown
  height: 36
  horizontalPadding: 8
  opacity: shown ? 1 : 0
  text: Texts.text(all ? "deselectAll" : "selectAll")
  visible: opacity > 0
  width: Math.max(120, implicitWidth)
}

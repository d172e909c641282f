import QtQuick
import Vantrel

// Beside a heading while the home page is edited.
Later {
  id: place
  property string buttonName
  property bool shown: false
  property bool all: false  // Everything is chosen already.

  signal clicked

  anchors.bottom: parent?.bottom  // The words beside it stand low.
  anchors.bottomMargin: -1
  anchors.right: parent?.right
  opacity: shown ? 1 : 0
  visible: opacity > 0
  wanted: shown

  Behavior on opacity {
    NumberAnimation { duration: Theme.fadeTime }
  }

  // qmllint disable unqualified
  PillButton {
    enabled: place.shown
    horizontalPadding: 8
    implicitHeight: 36
    objectName: place.buttonName
    text: Texts.text(place.all ? "deselectAll" : "selectAll")
    width: Math.max(120, implicitWidth)
    onClicked: place.clicked()
  }
}

import QtQuick
import QtQuick.Templates as T
import Vantrel

// What a button without words does, shown while the mouse rests on it.
T.ToolTip {
  id: tip
  closePolicy: T.Popup.NoAutoClose
  delay: 600
  horizontalPadding: 10
  implicitHeight: implicitContentHeight + topPadding + bottomPadding
  implicitWidth: implicitContentWidth + leftPadding + rightPadding
  margins: 6
  verticalPadding: 6
  width: Math.min(implicitWidth, 280)
  x: parent ? (parent.width - width) / 2 : 0
  y: parent ? parent.height + 6 : 0

  background: Rectangle {
    border.color: Theme.line
    color: Theme.toast
    radius: Theme.fieldRadius
  }
  contentItem: AppText {
    maximumLineCount: 4
    size: 12
    text: tip.text
    wrapMode: Text.Wrap
  }
  enter: Transition {
    NumberAnimation { duration: Theme.fadeTime; from: 0; property: "opacity"; to: 1 }
  }
  exit: Transition {
    NumberAnimation { duration: Theme.fadeTime; property: "opacity"; to: 0 }
  }
}

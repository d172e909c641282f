import QtQuick
import Vantrel

// A word to tap on, at the end of a line.
PlainButton {
  id: button
  property color color: Theme.text

  implicitHeight: Math.max(36, implicitContentHeight + topPadding + bottomPadding)
  implicitWidth: implicitContentWidth + leftPadding + rightPadding
  horizontalPadding: 12
  verticalPadding: 6

  background: Rectangle {
    color: Theme.white(button.down ? 0.12 : button.hovered ? 0.06 : 0)
    radius: Theme.fieldRadius

    FocusRing {
      anchors.margins: 0
      control: button
    }
  }
  contentItem: AppText {
    color: button.enabled ? button.color : "#4B4C51"
    font.weight: Font.DemiBold
    size: 15
    text: button.text
    verticalAlignment: Text.AlignVCenter

    Behavior on color {
      ColorAnimation { duration: Theme.fadeTime }
    }
  }
}

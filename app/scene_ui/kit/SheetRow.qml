import QtQuick
import Vantrel

// One choice of a sheet, over its full width.
PlainButton {
  id: row
  property color color: Theme.text

  implicitHeight: Math.max(48, implicitContentHeight + topPadding + bottomPadding)
  opacity: enabled ? 1 : 0.4
  horizontalPadding: Theme.edge + 8
  verticalPadding: 12
  width: parent ? parent.width : 0

  background: Rectangle {
    color: Theme.white(row.down ? 0.1 : row.hovered ? 0.05 : 0)

    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing {
      anchors.margins: 3
      control: row
      cornerRadius: Theme.fieldRadius
    }
  }
  contentItem: AppText {
    color: row.color
    horizontalAlignment: Text.AlignHCenter
    size: 16
    text: row.text
    verticalAlignment: Text.AlignVCenter
    wrapMode: Text.Wrap
  }
}

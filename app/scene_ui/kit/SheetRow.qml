import QtQuick
import QtQuick.Templates as T
import Vantrel

// One choice of a sheet, over its full width. `pill` gives it a surface of its own.
T.Button {
  id: row
  property color color: Theme.text
  property bool pill: false

  Accessible.name: text
  Keys.onReturnPressed: clicked()
  implicitHeight: Math.max(48, implicitContentHeight + topPadding + bottomPadding)
  opacity: enabled ? 1 : 0.4
  horizontalPadding: pill ? 16 : Theme.edge + 8
  verticalPadding: 12
  width: parent ? parent.width - 2 * x : 0
  x: pill ? Theme.edge : 0

  background: Rectangle {
    color: Theme.white((row.pill ? 0.08 : 0) + (row.down ? 0.1 : row.hovered ? 0.05 : 0))
    radius: row.pill ? Theme.rowRadius : 0

    Behavior on color {
      ColorAnimation { duration: Theme.stateTime }
    }
    FocusRing {
      anchors.margins: row.pill ? -3 : 3
      control: row
      cornerRadius: row.pill ? Theme.rowRadius : Theme.fieldRadius
    }
  }
  contentItem: AppText {
    color: row.color
    font.weight: row.pill ? Font.DemiBold : Font.Normal
    horizontalAlignment: Text.AlignHCenter
    size: row.pill ? 15 : 16
    text: row.text
    verticalAlignment: Text.AlignVCenter
    wrapMode: Text.Wrap
  }
}

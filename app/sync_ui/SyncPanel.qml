import QtQuick
import QtQuick.Layouts
import Vantrel

// A pane of the sync's page. What is put into it stands below each other.
Item {
  id: panel
  default property alias content: column.data
  property real shift: 0  // Sideways, when it shakes its head.

  Layout.fillWidth: true
  implicitHeight: column.implicitHeight + 28

  Rectangle {
    border.color: Theme.faintLine
    color: Qt.rgba(0.13, 0.14, 0.16, 0.86)
    height: parent.height
    radius: Theme.rowRadius
    width: parent.width
    x: panel.shift

    ColumnLayout {
      id: column
      spacing: 8
      width: parent.width - 32
      x: 16
      y: 14
    }
  }
}

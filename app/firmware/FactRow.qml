import QtQuick
import QtQuick.Layouts
import Vantrel

// Something that a light tells about itself: its label, and the value or a picture at the end.
RowLayout {
  id: row
  required property string label
  property string value
  default property alias picture: place.data

  Accessible.name: label + ": " + value
  Accessible.role: Accessible.StaticText
  height: Math.max(52, implicitHeight + 20)
  spacing: 12
  width: parent ? parent.width - 2 * x : implicitWidth
  x: Theme.edge

  AppText {
    Layout.fillWidth: true
    text: row.label
    wrapMode: Text.Wrap
  }
  AppText {
    Layout.maximumWidth: row.width * 0.6
    color: Theme.grey
    text: row.value
    visible: text
  }
  Item {
    id: place
    implicitHeight: childrenRect.height
    implicitWidth: childrenRect.width
    visible: children.length > 0
  }
}

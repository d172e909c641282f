import QtQuick
import QtQuick.Layouts
import Vantrel

// A line of settings: icon, title, a word below it, the value of now, and an arrow when a tap leads
// on. What is put into it stands at its end, for example a Toggle.
PlainButton {
  id: row
  property string picture
  property int pictureSize: 22
  property Item leading  // In place of an icon.
  property string note
  property string value
  property real valueWidth: width * 0.4
  property bool leadsOn: true
  property bool marked: false  // A red dot: something new waits behind it.
  default property alias trailing: trailingRow.data

  Accessible.description: value && note ? value + ", " + note : value + note
  focusPolicy: leadsOn ? Qt.StrongFocus : Qt.NoFocus
  implicitHeight: Math.max(56, implicitContentHeight + topPadding + bottomPadding)
  implicitWidth: parent ? parent.width : 0
  horizontalPadding: Theme.edge
  opacity: enabled ? 1 : 0.4
  spacing: 12
  verticalPadding: 10

  background: RowGround { row: row }
  contentItem: RowLayout {
    spacing: row.spacing

    Icon {
      picture: row.picture
      size: row.pictureSize
      visible: picture
    }
    Item {
      children: row.leading ? [row.leading] : []
      implicitHeight: childrenRect.height
      implicitWidth: childrenRect.width
      visible: row.leading
    }
    ColumnLayout {
      Layout.fillWidth: true
      spacing: 2

      AppText {
        Layout.fillWidth: true
        text: row.text
        wrapMode: Text.Wrap
      }
      AppText {
        Layout.fillWidth: true
        color: Theme.grey
        size: 12
        text: row.note
        visible: text
        wrapMode: Text.Wrap
      }
    }
    AppText {
      Layout.maximumWidth: row.valueWidth
      color: Theme.grey
      maximumLineCount: 2
      size: 13
      text: row.value
      visible: text
      wrapMode: Text.Wrap
    }
    Rectangle {
      color: Theme.red
      height: 7
      radius: 3.5
      visible: row.marked
      width: 7
    }
    Row {
      id: trailingRow
      visible: children.length > 0
    }
    Icon {
      color: Theme.grey
      mirror: row.mirrored
      picture: "forward"
      size: 16
      visible: row.leadsOn
    }
  }
}

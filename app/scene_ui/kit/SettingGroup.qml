import QtQuick
import Vantrel

// Rows that belong together, on one card under a grey title.
Column {
  id: group
  property string title
  property alias card: card
  default property alias rows: column.data

  spacing: 8
  width: parent ? parent.width : implicitWidth

  AppText {
    Accessible.name: text
    Accessible.role: Accessible.Heading
    color: Theme.grey
    elide: Text.ElideNone
    size: 13
    text: group.title
    visible: text
    width: parent.width - 2 * x
    wrapMode: Text.Wrap
    x: 4
  }
  Rectangle {
    id: card
    border.color: Theme.faintLine
    color: Theme.card
    height: column.height
    radius: Theme.cardRadius
    width: parent.width

    Column {
      id: column
      width: parent.width
    }
  }
}

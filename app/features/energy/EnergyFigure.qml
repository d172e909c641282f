import QtQuick
import QtQuick.Layouts
import Vantrel

// One figure of a light on a card of its own.
Rectangle {
  id: figure
  property string picture
  property color accent: Theme.text
  required property string title
  required property string value

  Accessible.name: title + ": " + value
  Accessible.role: Accessible.StaticText
  border.color: Theme.faintLine
  color: Theme.card
  implicitHeight: column.implicitHeight + 32
  radius: Theme.rowRadius

  ColumnLayout {
    id: column
    anchors.left: parent.left
    anchors.margins: Theme.edge
    anchors.right: parent.right
    anchors.top: parent.top
    spacing: 10

    RowLayout {
      spacing: 8

      Rectangle {
        color: Qt.alpha(figure.accent, 0.16)
        implicitHeight: 32
        implicitWidth: 32
        radius: 16

        Icon {
          anchors.centerIn: parent
          color: figure.accent
          picture: figure.picture
          size: 18
        }
      }
      AppText {
        Accessible.ignored: true
        Layout.fillWidth: true
        color: Theme.grey
        fontSizeMode: Text.HorizontalFit
        size: 13
        text: figure.title
      }
    }
    AppText {
      Accessible.ignored: true
      Layout.fillWidth: true
      font.weight: Font.Bold
      fontSizeMode: Text.HorizontalFit
      minimumPixelSize: 14
      size: 22
      text: figure.value
    }
  }
}

import QtQuick
import Vantrel

// Why something does not work, and below it the way out:
//   Explanation { picture: "bluetoothOff"; title: "…"; text: "…"; PillButton { … } }
Column {
  id: explanation
  property string picture
  property color tint: Theme.orange
  property string title
  property string text
  default property alias actions: actionColumn.data

  spacing: 24

  Rectangle {
    anchors.horizontalCenter: parent.horizontalCenter
    color: Qt.rgba(explanation.tint.r, explanation.tint.g, explanation.tint.b, 0.12)
    height: 88
    radius: 44
    width: 88

    Icon {
      anchors.centerIn: parent
      color: explanation.tint
      picture: explanation.picture
      size: 40
    }
  }
  Column {
    spacing: 8
    width: parent.width

    AppText {
      Accessible.name: text
      Accessible.role: Accessible.Heading
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      size: 18
      text: explanation.title
      width: parent.width
      wrapMode: Text.Wrap
    }
    AppText {
      Accessible.name: text
      Accessible.role: Accessible.StaticText
      color: Theme.grey
      horizontalAlignment: Text.AlignHCenter
      lineHeight: 1.2
      text: explanation.text
      visible: text
      width: parent.width
      wrapMode: Text.Wrap
    }
  }
  Column {
    id: actionColumn
    spacing: 12
    width: parent.width
  }
}

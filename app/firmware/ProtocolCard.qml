import QtQuick
import QtQuick.Layouts
import Vantrel

// One radio that a light can speak, with what it needs at home.
Choice {
  id: card
  property string description
  property string picture
  property string word
  property bool current: false

  Accessible.description: (current ? Texts.text("currentProtocolTag") + ". " : "") + description
  implicitHeight: column.implicitHeight + 2 * Theme.edge

  background: Rectangle {
    border.color: card.chosen ? Theme.editBlue : Theme.faintLine
    border.width: card.chosen ? 2 : 1
    color: card.hovered ? Qt.lighter(Theme.card, 1.1) : Theme.card
    radius: Theme.cardRadius

    Behavior on border.color {
      ColorAnimation { duration: Theme.fadeTime }
    }
    FocusRing { control: card }
  }

  ColumnLayout {
    id: column
    anchors.left: parent.left
    anchors.margins: Theme.edge
    anchors.right: parent.right
    anchors.top: parent.top
    spacing: 8

    RowLayout {
      spacing: 8

      AppText {
        Layout.fillWidth: true
        font.weight: Font.DemiBold
        size: 16
        text: card.text
        wrapMode: Text.Wrap
      }
      Rectangle {
        color: Qt.alpha(Theme.green, 0.2)
        implicitHeight: tag.implicitHeight + 6
        implicitWidth: tag.implicitWidth + 16
        radius: height / 2
        visible: card.current

        AppText {
          id: tag
          anchors.centerIn: parent
          color: Theme.green
          size: 11
          text: Texts.text("currentProtocolTag")
        }
      }
    }
    AppText {
      Layout.fillWidth: true
      color: Theme.text70
      elide: Text.ElideNone
      size: 13
      text: card.description
      wrapMode: Text.Wrap
    }
    Rectangle {
      Layout.fillWidth: true
      Layout.topMargin: 4
      color: Theme.white(0.06)
      implicitHeight: 64
      radius: Theme.fieldRadius

      Row {
        anchors.centerIn: parent
        spacing: 12

        Icon {
          picture: card.picture
          size: 32
        }
        AppText {
          anchors.verticalCenter: parent.verticalCenter
          font.letterSpacing: 1
          font.weight: Font.Bold
          size: 18
          text: card.word
        }
      }
    }
  }
}

import QtQuick
import QtQuick.Layouts
import Vantrel

Page {
  id: page
  required property ContactUsController controller

  maxWidth: 560
  title: Texts.text("contactUs")

  Column {
    anchors.fill: parent
    anchors.margins: Theme.edge
    spacing: 16

    Rectangle {
      border.color: Theme.faintLine
      color: Theme.card
      height: row.implicitHeight + 2 * Theme.edge
      radius: Theme.cardRadius
      width: parent.width

      RowLayout {
        id: row
        anchors.fill: parent
        anchors.leftMargin: Theme.edge
        anchors.rightMargin: 8
        spacing: 12

        Icon { picture: "mail" }
        TextEdit {
          Accessible.name: text
          Layout.fillWidth: true
          color: Theme.text
          font.pixelSize: Math.round(15 * UiPrefs.textScale)
          objectName: "contact.address"
          readOnly: true
          selectByMouse: true
          selectionColor: Theme.blue
          text: page.controller.address
          textFormat: TextEdit.PlainText
          wrapMode: TextEdit.WrapAnywhere
        }
        RoundButton {
          objectName: "contact.copy"
          picture: "copy"
          text: Texts.text("copy")
          onClicked: page.controller.copyAddress()
        }
      }
    }
    AppText {
      color: Theme.text70
      elide: Text.ElideNone
      text: Texts.text("contactUsDescription")
      width: parent.width
      wrapMode: Text.Wrap
    }
  }
}

import QtQuick
import Vantrel

// Where lights would be, and leads to the first.
Column {
  property alias buttonName: button.objectName

  enabled: visible  // Or Enter would press its button unseen.
  spacing: Theme.gap

  Rectangle {
    anchors.horizontalCenter: parent.horizontalCenter
    color: Qt.alpha(Theme.blue, 0.16)
    height: 72
    radius: 36
    visible: Window.height >= 400  // Or the button would have no room.
    width: 72

    Icon {
      anchors.centerIn: parent
      color: Theme.editBlue
      picture: "device_management/lamp-column"
      size: 40
    }
  }
  AppText {
    Accessible.name: text
    Accessible.role: Accessible.StaticText
    color: Theme.text70
    horizontalAlignment: Text.AlignHCenter
    text: Texts.text("home_LightAddTips")
    width: parent.width - 2 * x
    wrapMode: Text.Wrap
    x: Theme.edge
  }
  PillButton {
    id: button
    accent: Theme.blue
    anchors.horizontalCenter: parent.horizontalCenter
    picture: "add"
    text: Texts.text("addLight")
    onClicked: Navigator.open("/scan")
  }
}

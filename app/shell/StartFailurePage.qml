import QtQuick
import Vantrel

Page {
  id: page
  required property string error

  showsBack: false
  showsBar: false
  title: "App failed to start. Please restart the app."

  AppText {
    Accessible.name: text
    Accessible.role: Accessible.AlertMessage
    anchors.centerIn: parent
    elide: Text.ElideNone
    horizontalAlignment: Text.AlignHCenter
    objectName: "startFailure.text"
    text: page.title + "\n" + page.error
    width: parent.width - 4 * Theme.edge
    wrapMode: Text.Wrap
  }
}

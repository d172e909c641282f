import QtQuick
import QtQuick.Layouts
import Vantrel

Page {
  id: page
  required property WebContentController controller

  maxWidth: Theme.wideContentWidth
  title: controller.title

  Shortcut {  // A web view keeps all keys to itself.
    enabled: page.activeFocus
    sequence: "Escape"
    onActivated: page.backRequested()
  }
  Spinner {
    anchors.centerIn: parent
    visible: page.controller.initialising
  }
  Loader {
    active: !page.controller.initialising && !page.controller.errorKey
    anchors.fill: parent
    // By its address, so that the web view's library is loaded here and nowhere else.
    source: "SystemWebView.qml"
    onLoaded: item.url = page.controller.url
    onStatusChanged: if (status === Loader.Error) page.controller.giveUp()
  }
  Scroller {
    anchors.fill: parent
    visible: page.controller.errorKey

    ColumnLayout {
      id: fallback
      anchors.horizontalCenter: parent.horizontalCenter
      spacing: 16
      width: Math.min(460, parent.width - 2 * Theme.edge)
      y: Theme.edge

      Icon {
        Layout.alignment: Qt.AlignHCenter
        color: Theme.grey
        picture: "noWeb"
        size: 48
      }
      AppText {
        Layout.fillWidth: true
        elide: Text.ElideNone
        horizontalAlignment: Text.AlignHCenter
        text: Texts.text(page.controller.errorKey || "desktop_webview_init_failed")
        wrapMode: Text.Wrap
      }
      PillButton {
        Layout.alignment: Qt.AlignHCenter
        accent: Theme.blue
        objectName: "web.retry"
        text: Texts.text("desktop_webview_retry")
        onClicked: page.controller.retry()
      }
      PillButton {
        Layout.alignment: Qt.AlignHCenter
        Layout.maximumWidth: fallback.width
        objectName: "web.download"
        text: Texts.text("desktop_webview_download_runtime")
        visible: page.controller.runtimeMissing
        onClicked: page.controller.openRuntimeDownload()
      }
      Rectangle {
        Layout.fillWidth: true
        Layout.preferredHeight: plain.height + 2 * Theme.edge
        color: Theme.card
        radius: Theme.cardRadius
        visible: plain.text

        TextEdit {
          id: plain
          Accessible.name: text
          Accessible.role: Accessible.StaticText
          color: Theme.text90
          font.pixelSize: Math.round(13 * UiPrefs.textScale)
          objectName: "web.plainText"
          readOnly: true
          selectByMouse: true
          text: page.controller.plainText
          textFormat: TextEdit.PlainText
          width: parent.width - 2 * Theme.edge
          wrapMode: TextEdit.Wrap
          x: Theme.edge
          y: Theme.edge
        }
      }
    }
  }
}

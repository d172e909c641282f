import QtQuick
import QtWebView
import Vantrel

// The system's web view with its progress over the upper edge.
Item {
  property alias url: web.url

  WebView {
    id: web
    // Qt's own browser is an item in it, which is read aloud only once it has a role.
    Component.onCompleted: if (children[0]) children[0].Accessible.role = Accessible.WebDocument
    anchors.fill: parent
    // White until the page has its own ground, which would shine through all that fades above it.
    opacity: shown.done ? 1 : 0

    Behavior on opacity {
      NumberAnimation { duration: Theme.fadeTime }
    }
  }
  Timer {
    id: shown
    property bool done: false
    interval: 150
    running: !web.loading && web.loadProgress === 100
    onTriggered: done = true
  }
  Rectangle {
    color: Theme.blue
    height: 2
    visible: web.loading || web.loadProgress < 100
    width: parent.width * web.loadProgress / 100
  }
}

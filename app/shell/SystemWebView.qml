import QtQuick
import QtWebView
import Vantrel

// The system's web view with its progress over the upper edge.
WebView {
  id: web

  Rectangle {  // Until the page has its own ground, the web view is white.
    anchors.fill: parent
    color: Theme.page
    visible: !shown.done
    z: 1

    Timer {
      id: shown
      property bool done: false
      interval: 150
      running: !web.loading && web.loadProgress === 100
      onTriggered: done = true
    }
  }
  Rectangle {
    color: Theme.blue
    height: 2
    visible: web.loading || web.loadProgress < 100
    width: parent.width * web.loadProgress / 100
    z: 1
  }
}

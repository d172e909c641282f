import QtQuick
import QtWebView
import Vantrel

// The system's web view with its progress over the upper edge.
WebView {
  id: web

  Rectangle {
    color: Theme.blue
    height: 2
    visible: web.loading || web.loadProgress < 100
    width: parent.width * web.loadProgress / 100
    z: 1
  }
}

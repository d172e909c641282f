import QtQuick
import Vantrel

// Under what stays at the window's lower edge. Cards scroll away behind it.
Rectangle {
  color: Theme.page

  Rectangle {
    anchors.fill: parent
    color: Theme.white(0.04)
  }
  Rectangle {
    color: Theme.line
    height: 1
    width: parent.width
  }
}

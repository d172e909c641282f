import QtQuick
import Vantrel

// One of each kind of thing that the first page is drawn with. In the empty window, whose colour it
// has, nobody sees it. It imports no module with a plug-in: that would keep the engine's thread waiting
// until the window is open.
Item {
  Rectangle {
    color: Theme.page
    height: 4
    width: 4
  }
  Rectangle {
    color: Theme.page
    height: 4
    radius: 2
    width: 4
  }
  SoftRect {
    colors: [Theme.page]
    height: 4
    width: 4
  }
  Text {
    color: Theme.page
    text: "."
  }
  Icon {
    color: Theme.page
    picture: "add"
    size: 4
  }
}

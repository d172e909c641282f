import QtQuick
import Vantrel

Item {
  id: page
  property bool scrolls: true

  Backdrop {
    anchors.fill: parent
    colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"]
  }
  ListView {
    id: strip
    height: 168
    model: 30
    orientation: ListView.Horizontal
    spacing: 12
    width: parent.width
    y: 160

    delegate: PairedDeviceCard {
      required property int index

      colors: [Qt.hsva(index / 30, 0.8, 1, 1), Qt.hsva(index / 30 + 0.2, 0.8, 1, 1), "#FFB866"]
      iconNumber: index % 5 + 1
      on: true
      status: "Dynamic effect"
      style: GradientFace.Dynamics
      text: "Light " + index
    }
  }
  NumberAnimation {
    duration: 20000
    from: 0
    loops: Animation.Infinite
    property: "contentX"
    running: page.scrolls
    target: strip
    to: 30 * 114 - 420
  }
}

import QtQuick
import Vantrel

// A disc of colours and the pins upon it, as large as there is room.
Item {
  id: area
  required property PinBoard board
  property alias disc: disc
  default property alias overlay: between.data  // Above the disc and below the pins.

  readonly property int side: Math.max(0, Math.min(width - 24, height - 60))

  Binding {
    property: "disc"
    target: area.board
    value: Qt.rect(disc.x, disc.y, disc.width, disc.height)
  }
  PickerDisc {
    id: disc
    glows: true
    height: area.side
    width: area.side
    x: Math.round((area.width - width) / 2)
    y: Math.round((60 + area.height - height) / 2)
  }
  Item {
    id: between
    anchors.fill: parent
  }
  PinLayer {
    anchors.fill: parent
    board: area.board
  }
}

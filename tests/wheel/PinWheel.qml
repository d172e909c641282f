import QtQuick
import Vantrel

// A colour wheel without its page.
Item {
  id: page
  required property PinBoard board

  Backdrop {
    anchors.fill: parent
    colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF"]
  }
  PickerDisc {
    glows: true
    height: width
    width: page.board.disc.width
    x: page.board.disc.x
    y: page.board.disc.y
  }
  PinLayer {
    anchors.fill: parent
    board: page.board
  }
}

import QtQuick
import Vantrel

// A scene of the library: its picture, or its colours, and its name.
PlainButton {
  id: card
  property url picture  // Comes with the program.
  property string address  // On the server.
  property list<color> colors

  implicitHeight: 86
  implicitWidth: 140
  scale: down ? 0.97 : 1

  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    GradientFace {
      anchors.fill: parent
      colors: card.colors
      shaded: false
    }
    SoftRect {  // Until the picture is there.
      anchors.fill: parent
      colors: [Theme.white(0.06), Qt.rgba(0, 0, 0, 0.18)]
      direction: SoftRect.Diagonal
      radius: Theme.cardRadius
      visible: card.address || card.picture != ""
    }
    RemotePicture {
      address: card.address
      anchors.fill: parent
      source: card.picture
    }
    SoftRect {
      anchors.fill: parent
      colors: ["#00000000", "#1A000000", "#47000000", "#94000000", "#D9000000"]
      radius: Theme.cardRadius
    }
    Sheen { control: card }
    FocusRing { control: card }
  }
  contentItem: Item {
    WholeWords {
      anchors.bottom: parent.bottom
      anchors.bottomMargin: 8
      font.weight: Font.DemiBold
      maximumLineCount: 3
      size: 13
      style: Text.Raised
      styleColor: "#8A000000"
      text: card.text
      width: parent.width - 24
      x: 12
    }
  }
}

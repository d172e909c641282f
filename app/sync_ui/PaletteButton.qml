import QtQuick
import Vantrel

// A palette to choose. A long press, a right click, F2 or the pen on the chosen one edits it.
// Without colours it is the place for a new one.
PlainButton {
  id: tile
  property list<color> colors

  signal editRequested

  readonly property bool isNew: colors.length === 0

  Accessible.role: isNew ? Accessible.Button : Accessible.RadioButton
  Keys.onPressed: event => {
    event.accepted = event.key === Qt.Key_F2 && !isNew
    if (event.accepted) editRequested()
  }
  autoExclusive: true
  checkable: !isNew
  height: width
  onPressAndHold: if (!isNew) editRequested()

  background: Item {
    SoftRect {
      anchors.fill: parent
      blur: 12
      colors: [tile.isNew ? "transparent" : Qt.alpha(tile.colors[0], 0.6)]
      drop: 0
      opacity: tile.chosen ? 1 : 0
      radius: Theme.cardRadius

      Behavior on opacity { NumberAnimation { duration: Theme.stateTime } }
    }
    SoftRect {
      anchors.fill: parent
      colors: tile.isNew ? [Theme.white(tile.hovered ? 0.12 : 0.06)] : tile.colors
      direction: SoftRect.Diagonal
      radius: Theme.cardRadius
    }
    Rectangle {
      anchors.fill: parent
      border.color: tile.chosen ? Theme.text : Theme.line
      border.width: tile.chosen ? 2.5 : 1
      color: "transparent"
      radius: Theme.cardRadius

      Behavior on border.color { ColorAnimation { duration: Theme.stateTime } }
      Behavior on border.width { NumberAnimation { duration: Theme.stateTime } }
    }
    FocusRing {
      control: tile
      cornerRadius: Theme.cardRadius
    }
  }
  contentItem: Item {
    TapHandler {  // A button with a handler of its own would be pressed by it, too.
      acceptedButtons: Qt.RightButton
      enabled: !tile.isNew
      onTapped: tile.editRequested()
    }
    Icon {
      anchors.centerIn: parent
      color: Theme.text70
      picture: "add"
      visible: tile.isNew
    }
  }

  PlainButton {
    id: pen
    Accessible.name: Texts.text("edit") + " " + tile.text
    anchors.centerIn: parent
    enabled: tile.chosen  // While it fades, a click belongs to the palette again.
    height: 32
    objectName: tile.objectName + ".edit"
    opacity: tile.chosen ? 1 : 0
    visible: opacity > 0
    width: 32
    onClicked: tile.editRequested()

    background: Rectangle {
      color: Qt.rgba(0, 0, 0, pen.hovered ? 0.65 : 0.4)
      radius: 16

      FocusRing { control: pen; cornerRadius: 16 }
    }
    contentItem: Item {
      Icon {
        anchors.centerIn: parent
        picture: "edit"
        size: 16
      }
    }
    Behavior on opacity { NumberAnimation { duration: Theme.stateTime } }
  }
  Tip {
    text: tile.text
    visible: tile.hovered && !pen.hovered
  }
}

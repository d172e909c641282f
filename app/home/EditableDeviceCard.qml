import QtQuick
import Vantrel

// The card of a light while the home page is edited: a tap chooses it.
DeviceCard {
  id: card
  required property PairedLight light
  property bool still: false

  Accessible.description: Texts.text("move_by_keyboard")
  checkable: true
  chosen: selected
  iconColor: Theme.text
  iconNumber: light.iconNumber
  line: Theme.line
  plain: Theme.editCard
  selectedColor: Theme.editBlue
  selectedWidth: 2
  showsSwitch: false
  shrinks: false
  status: light.moving ? "" : light.status
  text: light.name
  transform: Translate { x: jiggle.offset }

  foot: SoftRect {
    anchors.fill: parent
    colors: [Qt.rgba(0, 0, 0, 0.12)]
    hidden: 24
    radius: Theme.cardRadius

    Rectangle {
      color: Theme.white(0.08)
      height: 1
      width: parent.width
    }
    Rectangle {
      anchors.centerIn: parent
      border.color: card.selected ? Theme.editBlue : Theme.white(0.35)
      border.width: 1.6
      color: card.selected ? Theme.editBlue : "transparent"
      height: 24
      radius: 12
      width: 24

      Behavior on border.color {
        ColorAnimation { duration: Theme.moving(180); easing.bezierCurve: Theme.outCurve }
      }
      Behavior on color {
        ColorAnimation { duration: Theme.moving(180); easing.bezierCurve: Theme.outCurve }
      }
      Icon {
        anchors.centerIn: parent
        picture: "done"
        size: 16
        visible: card.selected
      }
    }
  }

  Jiggle {
    id: jiggle
    active: !card.selected && !card.still
  }
  LockFrame {
    anchors.fill: parent
    locked: card.light.synced
    z: 1
  }
}

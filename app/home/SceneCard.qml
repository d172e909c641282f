import QtQuick
import QtQuick.Templates as T
import Vantrel

// One of the user's scenes. A tap plays it; while the lights show it, its card is wider and leads to
// what can be done with it.
T.AbstractButton {
  id: card
  required property sceneTile tile
  readonly property bool light: face.visible && face.light

  signal moreRequested

  Accessible.name: text
  Accessible.role: Accessible.Button
  Keys.onReturnPressed: clicked()
  enabled: tile.playable
  implicitHeight: 104
  implicitWidth: tile.shown ? 152 : 104
  objectName: "scene.item." + tile.id
  scale: down ? 1.04 : 1
  text: tile.name

  Behavior on implicitWidth {
    NumberAnimation { duration: Theme.widthTime; easing.bezierCurve: Theme.tileCurve }
  }
  Behavior on scale {
    NumberAnimation { duration: Theme.fadeTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    Rectangle {
      color: Theme.white(card.hovered ? 0.12 : 0.08)
      height: parent.height
      radius: Theme.cardRadius
      visible: !card.tile.shown
      width: parent.width
    }
    GradientFace {
      id: face
      anchors.fill: parent
      brightness: card.tile.brightness
      colors: card.tile.colors
      period: card.tile.period
      style: card.tile.moving ? GradientFace.Dynamics : GradientFace.Linear
      visible: card.tile.shown
    }
    SoftRect {
      anchors.fill: parent
      colors: [card.tile.shown ? Theme.strongLine : Theme.line]
      line: 1
      radius: Theme.cardRadius
    }
    FocusRing { control: card }
  }
  contentItem: Item {
    opacity: card.tile.playable ? 1 : 0.45

    InkShadow {
      letters: label
      strength: card.tile.shown && !card.light ? face.inkShadow : 0
    }
    Item {
      id: badge
      height: 52
      width: 52
      x: 26
      y: 8

      SceneDisc {
        active: card.tile.shown
        colors: card.tile.colors
        opacity: playing.opacity > 0 ? 0 : 1
        picture: card.tile.picture
      }
      Rectangle {
        id: playing
        color: Theme.white(0.28)
        height: 44
        opacity: card.tile.shown && card.tile.movable ? 1 : 0
        radius: 22
        width: 44
        x: 4
        y: 4

        Behavior on opacity {
          NumberAnimation { duration: Theme.stateTime }
        }
        Icon {
          anchors.centerIn: parent
          color: card.light ? Theme.ink : Theme.text
          picture: card.tile.moving ? "pause" : "play"
          size: 22
        }
      }
    }
    AppText {
      id: label
      color: card.light ? Theme.ink : Theme.text
      font.weight: Font.DemiBold
      horizontalAlignment: Text.AlignHCenter
      lineHeight: 0.95
      maximumLineCount: 2
      size: 12
      text: card.text
      width: 92
      wrapMode: Text.Wrap
      x: 6
      y: 64
    }
    RoundButton {
      accent: Qt.rgba(0, 0, 0, 0.28)
      height: 36
      objectName: "scene.more." + card.tile.id
      opacity: card.tile.shown ? 1 : 0
      picture: "more"
      text: Texts.text("copy") + " / " + Texts.text("delete")
      visible: opacity > 0
      width: 36
      x: 106
      y: 34
      onClicked: card.moreRequested()

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
    }
  }
}

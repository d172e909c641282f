import QtQuick
import Vantrel

// One of the user's scenes. A tap plays it; while the lights show it, its card is wider and leads to
// what can be done with it. So does a tap when no light can show it. A right click or F2 edits it
// without playing it, since somebody may sleep beside its lights. While the home page is edited, a
// tap chooses it.
PlainButton {
  id: card
  required property sceneTile tile
  property bool editing: false
  property bool selected: false
  property bool wide: tile.shown  // There is room for the buttons at its side.
  property bool still: false  // Nobody sees it.
  readonly property real strength: editing || tile.playable ? 1 : 0.45
  readonly property bool hearsOneKey: !editing
  property Tip tip  // Made when somebody first points at the card.

  signal tapped
  signal editRequested
  signal moreRequested

  // The buttons are where a line of text would end.
  function fromStart(place: real, length: real): real {
    return mirrored ? width - place - length : place
  }

  Accessible.description: {
    if (editing) return Texts.text("move_by_keyboard")
    const state = tile.moving ? Texts.text("dynamic_effect_playing")
                  : tile.shown && tile.movable ? Texts.text("paused") : ""
    return [state, Texts.namesOf(tile.colors)].filter(words => words).join(", ")
  }
  // Several may be chosen. Before Qt 6.8 it is a check box in any case: no button can choose its role.
  Accessible.role: editing ? Accessible.CheckBox : Accessible.RadioButton
  Keys.onPressed: event => {
    event.accepted = event.key === Qt.Key_F2 && !editing
    if (event.accepted) editRequested()
  }
  autoExclusive: !editing
  checkable: true
  chosen: editing ? selected : tile.shown
  implicitHeight: 116
  implicitWidth: wide ? 152 : 104
  objectName: "scene.item." + tile.id
  scale: press.value
  text: tile.name
  transform: Translate { x: jiggle.offset }
  onClicked: {
    press.start()
    tapped()
  }
  onDoubleClicked: {}  // The second click is none of its own: the scene would begin to move.
  onHoveredChanged: if (hovered && !tip) tip = tipOfCard.createObject(card) as Tip

  PressScale {
    id: press
    peak: 1.1
    time: Theme.fadeTime
  }
  Jiggle {
    id: jiggle
    active: card.editing && !card.selected && !card.still
  }

  // qmllint disable unqualified
  Component {
    id: tipOfCard

    Tip {
      text: Texts.text("edit_without_playing")
      visible: card.hovered && !card.editing && !card.tile.shown
    }
  }
  contentItem: Item {
    id: look
    readonly property bool light: card.tile.shown && face.light
    readonly property color ink: card.tile.shown ? face.ink : Theme.text

    TapHandler {
      acceptedButtons: Qt.RightButton
      enabled: !card.editing
      onTapped: card.editRequested()
    }
    SoftRect {
      anchors.fill: parent
      colors: [Theme.white(0.1)]
      radius: Theme.cardRadius
      visible: face.opacity < 1
    }
    SceneCardFace {
      id: face
      anchors.fill: parent
      brightness: card.tile.brightness
      colors: card.tile.colors
      lettersFrom: label.y
      lettersTo: label.y + label.height
      opacity: card.tile.shown ? 1 : 0
      period: card.tile.period
      style: card.tile.moving ? GradientFace.Dynamics : GradientFace.Linear
      visible: opacity > 0

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
    }
    SoftRect {
      anchors.fill: parent
      colors: [card.tile.shown ? Theme.strongLine : Theme.line]
      line: 1
      radius: Theme.cardRadius
    }
    SoftRect {
      anchors.fill: parent
      colors: [Theme.editBlue]
      line: 2
      outset: 4
      radius: 16
      visible: card.selected
    }
    Sheen { control: card }
    FocusRing { control: card }
    Item {
      anchors.fill: parent
      clip: actions.visible && width < 152  // The buttons come before the card has room for them.

      Item {
        id: badge
        height: 52
        opacity: card.strength
        width: 52
        x: card.fromStart(26, width)
        y: 12

        SceneDisc {
          active: card.tile.shown
          colors: card.tile.colors
          opacity: 1 - playing.opacity
          picture: card.tile.picture
        }
        Later {
          id: playing
          opacity: wanted ? 1 : 0
          visible: opacity > 0
          wanted: card.tile.shown && card.tile.movable
          x: 4
          y: 4

          Behavior on opacity {
            NumberAnimation {
              duration: Theme.moving(750)
              easing.bezierCurve: [0.165, 0.84, 0.44, 1, 1, 1]
            }
          }

          Rectangle {
            color: Theme.white(look.light ? 0.28 : 0.16)
            height: 44
            objectName: "scene.play_toggle." + card.tile.id
            radius: 22
            width: 44

            Icon {
              anchors.centerIn: parent
              color: look.ink
              picture: card.tile.moving ? "pause" : "play"
              size: 22
            }
          }
        }
      }
      CardName {
        id: label
        color: look.ink
        font.weight: Font.DemiBold
        name: card.text
        opacity: card.strength
        width: 92
        x: card.fromStart(6, width)
        y: 70
      }
      Later {
        id: actions
        readonly property color fill: look.light ? Theme.white(0.5) : Qt.rgba(0, 0, 0, 0.28)

        anchors.verticalCenter: parent.verticalCenter
        enabled: card.wide
        opacity: 0
        visible: opacity > 0
        wanted: card.wide
        x: card.fromStart(106 - (1 - opacity) * 8, width)

        states: State {
          name: "wide"
          when: card.wide
          PropertyChanges { actions.opacity: 1 }
        }
        transitions: [
          Transition {
            to: "wide"
            NumberAnimation { duration: Theme.moving(800); easing.bezierCurve: [0.5, 0, 0.2, 1, 1, 1]; property: "opacity" }
          },
          Transition {
            from: "wide"
            NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.flightCurve; property: "opacity" }
          }
        ]

        Column {
          spacing: 8

          RoundButton {
            accent: actions.fill
            foreground: label.color
            height: 36
            objectName: "scene.edit." + card.tile.id
            picture: "edit"
            text: Texts.text("editScene")
            width: 36
            onClicked: card.editRequested()
          }
          RoundButton {
            accent: actions.fill
            foreground: label.color
            height: 36
            objectName: "scene.more." + card.tile.id
            picture: "more"
            text: Texts.text("copy") + " / " + Texts.text("delete")
            width: 36
            onClicked: {
              // Once the scene is copied, its card has no room for this button.
              if (visualFocus) card.forceActiveFocus(Qt.TabFocusReason)
              card.moreRequested()
            }
          }
        }
      }
    }
  }
}

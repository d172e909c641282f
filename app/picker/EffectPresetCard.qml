import QtQuick
import Vantrel

// An effect to play. The one that plays is wider, wears its colour and can be changed.
Choice {
  id: card
  required property effectCard preset
  property bool active: false
  readonly property bool hearsOneKey: true
  readonly property color ink: active ? face.ink : Theme.text

  signal editRequested

  Accessible.name: preset.subtitle ? text + ", " + preset.subtitle : text
  chosen: active
  implicitHeight: 104
  implicitWidth: active ? 156 : 104
  objectName: "effect.card." + preset.id
  scale: down ? 1.04 : 1
  text: preset.title
  // The second click is none of its own: it would end the effect, or begin that of a card which has
  // slid below the pointer.
  onDoubleClicked: {}

  Behavior on implicitWidth {
    NumberAnimation { duration: Theme.stateTime; easing.bezierCurve: Theme.outCurve }
  }
  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    SoftRect {
      blur: 16
      colors: [Qt.rgba(0, 0, 0, 0.35)]
      drop: 6
      height: 104
      radius: Theme.bannerRadius
      visible: card.active
      width: parent.width
    }
    SoftRect {
      colors: [Theme.white(0.06)]
      height: 104
      radius: Theme.bannerRadius
      visible: !card.active
      width: parent.width
    }
    GradientFace {
      id: face
      colors: [card.preset.accent]
      height: 104
      lettersFrom: 56  // Below the picture.
      radius: Theme.bannerRadius
      visible: card.active
      width: parent.width
    }
    SoftRect {
      colors: [card.active ? Theme.white(0.4) : Theme.line]
      height: 104
      line: 1
      radius: Theme.bannerRadius
      width: parent.width
    }
    Sheen {
      control: card
      radius: Theme.bannerRadius
    }
    FocusRing {
      control: card
      cornerRadius: Theme.bannerRadius
    }
  }
  contentItem: Item {
    Column {
      anchors.left: parent.left
      spacing: 4
      width: parent.width - (card.active ? 44 : 0)
      y: Math.min(14, 98 - height)  // Large letters need the room above them.

      EffectPicture {
        anchors.horizontalCenter: parent.horizontalCenter
        kind: card.preset.kind
        size: 42
        tint: card.preset.accent

        Rectangle {  // The candle below would look like a part of the sign.
          anchors.centerIn: parent
          color: Qt.rgba(0, 0, 0, 0.65)
          height: 42
          radius: 21
          visible: card.active
          width: 42

          Rectangle {
            anchors.centerIn: parent
            color: "#FFFFFF"
            height: 14
            radius: 3
            width: 14
          }
        }
      }
      WholeWords {
        color: card.ink
        font.weight: Font.DemiBold
        fontSizeMode: Text.HorizontalFit
        horizontalAlignment: Text.AlignHCenter
        maximumLineCount: card.preset.subtitle ? 1 : 2
        size: 12
        text: card.text
        width: parent.width - 12
        wrapMode: card.preset.subtitle ? Text.NoWrap : Text.Wrap
        x: 6
      }
      AppText {
        color: card.active ? card.ink : Theme.text70
        fontSizeMode: Text.HorizontalFit
        horizontalAlignment: Text.AlignHCenter
        size: 11
        text: card.preset.subtitle
        visible: text
        width: parent.width - 12
        x: 6
      }
    }
    RoundButton {
      accent: face.light ? Theme.white(0.5) : Qt.rgba(0, 0, 0, 0.3)
      anchors.right: parent.right
      anchors.rightMargin: 10
      foreground: card.ink
      height: 34
      objectName: "effect.edit." + card.preset.id
      picture: "edit"
      text: Texts.text("edit")
      visible: card.active
      width: 34
      y: 35
      onClicked: card.editRequested()
      onDoubleClicked: {}
    }
  }
}

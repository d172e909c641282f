import QtQuick
import Vantrel

// A light as a card: its picture and name over its colours, with a switch at its foot. It knows no
// light; the page fills it and listens. The card's own text is its name, `status` the line below.
PlainButton {
  id: card
  property string status
  property bool on: false
  property real brightness: 1
  property alias colors: face.colors
  property alias style: face.style
  property alias period: face.period
  property int iconNumber: 0
  property int kind: LightEnums.DeviceCategory.Bulb

  property bool selected: false
  property color selectedColor: Theme.white(0.72)
  property real selectedWidth: 1.4
  property color line: Theme.faintLine
  property color statusColor: on ? ink : Theme.faint(0.38)
  property color iconColor: on ? ink : Theme.faint(0.384)
  property bool glowsWhenSelected: false  // A line in the card's colours instead of the border.
  property bool answers: true  // A click on the card does something.
  property bool shrinks: true  // While it is held.
  property bool showsSwitch: true
  property alias foot: footItem.data  // What stands there instead, 48 high.
  property bool interactive: true  // The switch answers.
  property color plain: "transparent"  // A face without colours, as in edit mode.
  property alias corner: cornerItem.data  // A badge near the upper right corner.

  signal switched(bool on)

  readonly property bool held: down || toggle.down
  readonly property bool isLow: height < 140  // It has no picture: the name matters more.
  readonly property int footHeight: isLow ? 48 : 56
  readonly property bool isPlain: plain.a > 0
  readonly property color ink: isPlain ? Theme.text : face.ink

  Accessible.description: status
  implicitHeight: 160
  implicitWidth: 102.333
  scale: shrinks && down ? 0.95 : 1

  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    GradientFace {
      id: face
      anchors.fill: parent
      brightness: card.brightness
      fallback: Theme.warmWhite
      lettersFrom: card.isLow ? words.y : icon.y + icon.height
      lettersTo: words.y + words.height * words.scale + 4
      lit: card.on
      visible: !card.isPlain
    }
    SoftRect {
      anchors.fill: parent
      colors: [card.plain]
      radius: Theme.cardRadius
      visible: card.isPlain
    }
    SoftRect {
      anchors.bottom: parent.bottom
      colors: [card.on && !card.isPlain ? "transparent" : Theme.white(0.02),
               Qt.rgba(0.04, 0.05, 0.06, 0.08)]
      height: card.footHeight
      hidden: 24
      radius: Theme.cardRadius
      visible: card.showsSwitch
      width: parent.width
    }
    SoftRect {
      anchors.fill: parent
      colors: card.selected ? [card.selectedColor] : [card.line]
      line: card.selected ? card.selectedWidth : 1
      radius: Theme.cardRadius
      visible: !card.glowsWhenSelected
    }
    SoftRect {
      anchors.fill: parent
      colors: face.colors.length > 0 ? face.colors : [card.selectedColor]
      direction: SoftRect.Diagonal
      line: 2
      outset: 5
      radius: 17
      visible: card.glowsWhenSelected && card.selected
    }
    Sheen {
      answers: card.answers
      control: card
    }
    FocusRing { control: card }
  }

  contentItem: Item {
    Column {
      anchors.left: parent.left
      anchors.right: parent.right
      anchors.margins: 6
      spacing: 4
      topPadding: (cornerItem.reachesPicture ? 34 : 12) - (card.isLow ? 4 : 0)

      DeviceIcon {
        id: icon
        anchors.horizontalCenter: parent.horizontalCenter
        color: card.iconColor
        kind: card.kind
        number: card.iconNumber
        size: 32
        visible: !card.isLow
      }
      Column {
        id: words
        readonly property real room: card.height - y
                                     - (card.showsSwitch ? card.footHeight : footItem.height + 4)

        scale: Math.min(1, room / implicitHeight)
        spacing: 2
        transformOrigin: Item.Top
        width: parent.width

        CardName {
          id: name
          color: card.selected || card.on ? card.ink : Theme.white(0.85)
          font.weight: card.selected ? Font.Bold : Font.DemiBold
          maxScale: 1.25
          objectName: card.objectName + ".name"
          name: card.text
          width: parent.width
        }
        AppText {
          color: card.statusColor
          fontSizeMode: Text.HorizontalFit
          horizontalAlignment: Text.AlignHCenter
          maxScale: 1.25
          minimumPixelSize: 9
          size: 11
          maximumLineCount: 5
          text: card.status
          visible: text
          width: parent.width
          wrapMode: card.showsSwitch ? Text.NoWrap : Text.Wrap
        }
      }
    }
    Toggle {
      id: toggle
      Accessible.description: Texts.text("turn_on")  // The card itself may look like a switch to readers.
      Accessible.name: card.text
      anchors.bottom: parent.bottom
      anchors.bottomMargin: (card.footHeight - height) / 2
      anchors.horizontalCenter: parent.horizontalCenter
      enabled: card.interactive
      height: 26
      objectName: card.objectName + ".switch"
      knobColor: card.on ? "#23272F" : "#FFFFFF"
      offColor: Theme.white(0.22)
      litColor: Theme.white(0.92)
      opacity: 1
      on: card.on
      visible: card.showsSwitch
      width: 46
      onAsked: on => card.switched(on)
    }
    Item {
      id: footItem
      anchors.bottom: parent.bottom
      height: children.length > 0 ? 48 : 0
      width: parent.width
    }
    Item {
      id: cornerItem
      readonly property bool reachesPicture: visibleChildren.length > 0 && width > 28

      anchors.margins: 6
      anchors.right: parent.right
      anchors.top: parent.top
      height: childrenRect.height
      width: childrenRect.width
    }
  }
}

import QtQuick
import Vantrel

// One program: when it starts, and whether it will. Out of its light's reach it only shakes.
PlainButton {
  id: card
  required property string lightName
  required property string time
  required property string day  // None while it won't start.
  required property bool wakes
  required property bool active
  required property bool ready

  signal opened
  signal switched(bool active)

  readonly property bool lit: ready && active
  readonly property color ink: Theme.white(!ready ? 0.4 : active ? 1 : 0.7)

  Accessible.name: time + ", " + text + ", " + lightName
  implicitHeight: implicitContentHeight + topPadding + bottomPadding
  padding: 14
  scale: down && ready ? 0.97 : 1
  text: Texts.text(wakes ? "programWakeUp" : "programGoToSleep") + (day ? ", " + day : "")
  onClicked: ready ? opened() : shake.restart()

  transform: Translate { x: shake.offset }

  Shake { id: shake }
  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime }
  }

  background: Item {
    SoftRect {
      anchors.fill: parent
      colors: card.ready ? ["#2B2E34", "#25272C"] : ["#202226", "#1D1F23"]
      direction: SoftRect.Diagonal
      radius: Theme.rowRadius
    }
    SoftRect {
      anchors.fill: parent
      colors: card.wakes ? ["#3D8BFF", "#0B5CE6"] : ["#6B7280", "#4A505C"]
      direction: SoftRect.Diagonal
      opacity: card.lit ? 1 : 0
      radius: Theme.rowRadius

      Behavior on opacity {
        NumberAnimation { duration: Theme.stateTime }
      }
    }
    SoftRect {
      anchors.fill: parent
      colors: [Theme.faintLine]
      line: 1
      radius: Theme.rowRadius
    }
    Sheen {
      answers: card.ready
      control: card
      radius: Theme.rowRadius
    }
    FocusRing {
      control: card
      cornerRadius: Theme.rowRadius
    }
  }
  contentItem: Item {
    implicitHeight: column.implicitHeight

    Column {
      id: column
      width: parent.width

      Item {
        height: 28
        width: parent.width

        Icon {
          anchors.left: parent.left
          anchors.verticalCenter: parent.verticalCenter
          color: card.ink
          picture: card.wakes ? "sun" : "moon"
          size: 24
        }
        Toggle {
          Accessible.name: card.Accessible.name
          anchors.right: parent.right
          enabled: card.ready
          litColor: Theme.white(0.92)
          height: 26
          knobColor: card.lit ? "#23272F" : Theme.text
          objectName: card.objectName + ".switch"
          offColor: Theme.white(0.22)
          on: card.active
          width: 46
          onAsked: active => card.switched(active)
        }
      }
      AppText {
        color: card.ink
        font.weight: Font.DemiBold
        size: 34
        text: card.time
        topPadding: 10
        width: parent.width
      }
      AppText {
        color: card.ink
        fontSizeMode: Text.HorizontalFit
        opacity: 0.85
        size: 13
        text: card.text
        width: parent.width
      }
    }
  }
}

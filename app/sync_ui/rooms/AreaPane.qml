import QtQuick
import Vantrel

// The lights of a room as one, in the colours that they show: on its card, and larger on its page.
Item {
  id: pane
  required property AreaLights area
  property string picture  // Without one, a dot tells whether they are on.
  property alias text: title.text
  property alias note: note.text
  property string switchName
  readonly property color ink: face.ink
  readonly property color footInk: face.lightFoot ? Theme.ink : Theme.text

  implicitHeight: 104

  GradientFace {
    id: face
    anchors.fill: parent
    brightness: pane.area.globalBrightness
    colors: pane.area.gradientColors
    hasSlider: true
    lettersFrom: row.y + 4
    lettersTo: row.y + row.height - 4
    lit: pane.area.anyLightOn
  }
  SoftRect {
    anchors.fill: parent
    colors: [pane.area.anyLightOn ? Theme.strongLine : Theme.faintLine]
    line: 1
    radius: Theme.cardRadius
  }
  Item {
    id: row
    anchors.left: parent.left
    anchors.margins: 16
    anchors.right: parent.right
    height: 48
    y: 10

    Item {
      id: sign
      anchors.left: parent.left
      anchors.verticalCenter: parent.verticalCenter
      height: 26
      width: pane.picture ? 26 : 10

      Icon {
        color: pane.ink
        opacity: pane.area.anyLightOn ? 1 : 0.6
        picture: pane.picture
        size: 26
        visible: picture
      }
      Rectangle {
        anchors.centerIn: parent
        color: pane.area.anyLightOn ? Theme.green : Theme.grey
        height: 10
        radius: 5
        visible: !pane.picture
        width: 10
      }
    }
    Column {
      anchors.left: sign.right
      anchors.margins: 12
      anchors.right: toggle.left
      anchors.verticalCenter: parent.verticalCenter

      AppText {
        id: title
        color: pane.ink
        font.weight: Font.DemiBold
        width: parent.width
      }
      AppText {
        id: note
        color: pane.ink
        size: 12
        visible: text
        width: parent.width
      }
    }
    Toggle {
      id: toggle
      Accessible.name: pane.area.name
      anchors.right: parent.right
      anchors.verticalCenter: parent.verticalCenter
      enabled: pane.area.anyControllable
      knobColor: on ? "#23272F" : Theme.text
      litColor: Theme.white(0.92)
      objectName: pane.switchName
      offColor: Theme.white(0.22)
      on: pane.area.anyLightOn
      onAsked: on => pane.area.setDevicesOnOff(on)
    }
  }
  Item {
    anchors.bottom: parent.bottom
    anchors.bottomMargin: 12
    anchors.left: row.left
    anchors.right: row.right
    height: brightness.height

    Icon {
      anchors.left: parent.left
      anchors.verticalCenter: parent.verticalCenter
      color: pane.footInk
      opacity: 0.8
      picture: "sunLow"
      visible: !pane.picture
    }
    AreaBrightness {
      id: brightness
      anchors.left: parent.left
      anchors.margins: pane.picture ? 0 : 32  // Between the icons.
      anchors.right: parent.right
      area: pane.area
      ink: pane.footInk
    }
    Icon {
      anchors.right: parent.right
      anchors.verticalCenter: parent.verticalCenter
      color: pane.footInk
      opacity: 0.8
      picture: "sun"
      visible: !pane.picture
    }
  }
}

import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Vantrel

// One room on the home page, in the colours of its lights. A tap opens it.
T.AbstractButton {
  id: card
  required property AreaLights area
  readonly property color ink: area.anyLightOn ? area.headerForeground : Theme.text

  Accessible.description: note.text
  Accessible.name: text
  Keys.onReturnPressed: clicked()
  implicitHeight: 104
  objectName: "area.card." + area.areaId
  scale: down ? 0.98 : 1
  text: area.name

  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    GradientFace {
      anchors.fill: parent
      brightness: card.area.globalBrightness
      colors: card.area.gradientColors
      lit: card.area.anyLightOn
    }
    SoftRect {
      anchors.fill: parent
      colors: [card.area.anyLightOn ? Theme.strongLine : Theme.faintLine]
      line: 1
      radius: Theme.cardRadius
    }
    FocusRing { control: card }
  }
  contentItem: Item {
    RowLayout {
      anchors.left: parent.left
      anchors.leftMargin: 16
      anchors.right: parent.right
      anchors.rightMargin: 16
      height: 48
      spacing: 12
      y: 10

      Icon {
        color: card.ink
        opacity: card.area.anyLightOn ? 1 : 0.6
        picture: card.area.picture
        size: 26
      }
      ColumnLayout {
        spacing: 2

        AppText {
          Layout.fillWidth: true
          color: card.ink
          font.weight: Font.DemiBold
          text: card.text
        }
        AppText {
          id: note
          Layout.fillWidth: true
          color: card.ink
          opacity: 0.75
          size: 12
          text: Texts.withParams("device_count_lights", {count: card.area.lightCount})
                + (card.area.rhythmMode === "off" ? "" : " • " + Texts.text("area_rhythm_running"))
        }
      }
      Toggle {
        Accessible.name: card.area.name
        enabled: card.area.anyControllable
        objectName: card.objectName + ".switch"
        on: card.area.anyLightOn
        onAsked: on => card.area.setDevicesOnOff(on)
      }
    }
    AreaBrightness {
      anchors.bottom: parent.bottom
      anchors.bottomMargin: 12
      area: card.area
      ink: card.ink
      width: parent.width - 32
      x: 16
    }
  }
}

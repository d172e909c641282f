import QtQuick
import Vantrel

// One room on the home page. A tap opens it.
PlainButton {
  id: card
  required property AreaLights area

  Accessible.description: pane.note
  implicitHeight: 104
  objectName: "area.card." + area.areaId
  scale: down ? 0.98 : 1
  text: area.name

  Behavior on scale {
    NumberAnimation { duration: Theme.pressTime; easing.bezierCurve: Theme.inOutCurve }
  }

  background: Item {
    SoftRect {  // Its light falls on what is around it.
      anchors.fill: parent
      blur: 16
      colors: card.area.gradientColors
      direction: SoftRect.Diagonal
      drop: 0
      opacity: card.area.anyLightOn ? 0.2 + 0.3 * card.area.globalBrightness : 0
      radius: Theme.cardRadius
    }
    FocusRing { control: card }
  }
  contentItem: AreaPane {
    id: pane
    area: card.area
    note: Texts.withParams("device_count_lights", {count: card.area.lightCount})
          + (card.area.rhythmMode !== "off" && card.area.anyFollowsMusic
             ? " • " + Texts.text("area_rhythm_running") : "")
    picture: card.area.picture
    switchName: card.objectName + ".switch"
    text: card.text

    SoftRect {
      anchors.fill: parent
      colors: card.area.gradientColors
      direction: SoftRect.Diagonal
      line: 1.4
      radius: Theme.cardRadius
      visible: card.area.anyLightOn
    }
    Sheen { control: card }
  }
}

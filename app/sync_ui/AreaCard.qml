import QtQuick
import QtQuick.Templates as T
import Vantrel

// One room on the home page. A tap opens it.
T.AbstractButton {
  id: card
  required property AreaLights area

  Accessible.description: pane.note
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
    FocusRing { control: card }
  }
  contentItem: AreaPane {
    id: pane
    area: card.area
    note: Texts.withParams("device_count_lights", {count: card.area.lightCount})
          + (card.area.rhythmMode === "off" ? "" : " • " + Texts.text("area_rhythm_running"))
    picture: card.area.picture
    switchName: card.objectName + ".switch"
    text: card.text

    Sheen { control: card }
  }
}

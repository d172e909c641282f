import QtQuick
import Vantrel

// The brightness of all lights of a room.
LevelSlider {
  required property AreaLights area

  Accessible.description: percent.label(level)
  Accessible.name: area.name + ", " + text
  enabled: area.anyControllable
  from: 0.001
  implicitHeight: 24
  knobColor: "#FFFFFF"
  knobSize: 18
  level: area.globalBrightness
  objectName: "area.brightness." + area.areaId
  text: Texts.text("brightness")
  onAsked: brightness => area.setAllBrightness(brightness, start)

  BrightnessDrag { id: percent }
}

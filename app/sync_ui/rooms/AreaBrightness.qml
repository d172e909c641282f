import QtQuick
import QtQuick.Templates as T
import Vantrel

// The brightness of all lights of a room.
T.Slider {
  id: slider
  required property AreaLights area
  property color ink: Theme.text

  Accessible.name: Texts.text("brightness")
  enabled: area.anyControllable
  from: 0.001
  implicitHeight: 24
  implicitWidth: 200
  objectName: "area.brightness." + area.areaId
  opacity: enabled ? 1 : 0.4
  stepSize: 0.01
  to: 1
  value: area.globalBrightness
  onMoved: {
    const wanted = value
    value = Qt.binding(() => slider.area.globalBrightness)
    area.setAllBrightness(wanted)
  }

  background: Rectangle {
    color: Qt.alpha(slider.ink, 0.24)
    height: 4
    radius: 2
    width: slider.width
    y: (slider.height - height) / 2

    Rectangle {
      color: slider.ink
      height: parent.height
      radius: 2
      width: slider.position * slider.width
      x: slider.mirrored ? parent.width - width : 0
    }
  }
  handle: Rectangle {
    color: "#FFFFFF"
    height: 18
    radius: 9
    width: 18
    x: slider.visualPosition * (slider.width - width)
    y: (slider.height - height) / 2

    FocusRing { control: slider; cornerRadius: 9 }
  }
}

import QtQuick
import Vantrel

// Discs to choose colours on, and pins of every kind upon them.
Item {
  id: page

  Repeater {
    model: [PickerDisc.Standard, PickerDisc.White]
    PickerDisc {
      id: disc
      required property int index
      required property int modelData

      face: modelData
      glows: true
      height: width
      width: 300
      x: 60
      y: 50 + 370 * index
    }
  }
  Repeater {
    model: [{place: Qt.point(210, 160), diameter: 48, icon: 1}, {place: Qt.point(290, 210), diameter: 54, color: "#A070FF", icon: 5},
            {place: Qt.point(130, 260), diameter: 60, color: "#FFE070", label: "3"},
            {place: Qt.point(220, 300), diameter: 16, color: "#FF70C0", rim: 2, dot: true},
            {place: Qt.point(250, 120), diameter: 16, color: "#80FF60", rim: 2, dot: true},
            {place: Qt.point(160, 130), diameter: 12, color: "#0A0D10", dot: true},
            {place: Qt.point(210, 600), diameter: 48, color: "#FFD9A0", icon: 2},
            {place: Qt.point(210, 500), diameter: 16, color: "#FF9040", rim: 2, dot: true}]
    PinMarker {
      required property var modelData

      chosen: !modelData.dot
      color: modelData.color ?? "#FFFFFF"
      diameter: modelData.diameter
      iconNumber: modelData.icon ?? 0
      label: modelData.label ?? ""
      place: modelData.place
      rim: modelData.rim ?? 0
    }
  }
}

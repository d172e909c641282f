import QtQuick
import Vantrel

// A colour wheel with the pins of all lights.
PickerArea {
  id: view
  required property ColorWheelPins pins

  board: pins

  GradientPath {
    lines: view.pins.path  // qmllint disable
    visible: !view.pins.carrying && !view.pins.opened
  }
}

import QtQuick
import Vantrel

// Gives one light, or several together, a colour or a white.
Page {
  id: page
  required property ColorWheelPins wheel
  required property TemperaturePinModel whites

  onBackRequested: Navigator.pop()

  ColorWheelView {
    anchors.fill: parent
    anchors.bottomMargin: 220
    pins: page.wheel
    visible: !toggle.checked
  }
  TemperaturePanel {
    anchors.fill: parent
    anchors.bottomMargin: 220
    pins: page.whites
    visible: toggle.checked
  }
  Toggle { id: toggle; anchors.bottom: parent.bottom; anchors.bottomMargin: 100; anchors.horizontalCenter: parent.horizontalCenter; Accessible.name: "white" }
}

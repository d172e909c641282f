import QtQuick
import Vantrel

// White lights from dim to bright: their names have to be readable.
Flow {
  padding: 16
  spacing: 12

  Repeater {
    model: [0.2, 0.5, 0.8, 1]

    DeviceCard {
      required property real modelData

      brightness: modelData
      colors: ["#FFF8EC"]
      iconNumber: 1
      objectName: "white." + modelData * 100
      on: true
      status: Texts.text("dynamic_effect_playing")
      text: "Reading lamp"
    }
  }
}

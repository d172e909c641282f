import QtQuick
import Vantrel

Flow {
  id: page
  padding: 16
  spacing: 12

  Samples { id: samples }
  Repeater {
    model: [
      {colors: ["#FFB866"]},
      {colors: ["#FF2D55", "#5E5CE6"]},
      {colors: samples.sunset, brightness: 0.3},
      {colors: samples.sea, style: GradientFace.Dynamics},
      {colors: samples.sunset, style: GradientFace.Dynamics, brightness: 0.5},
      {colors: ["#FF9F0A"], style: GradientFace.Dynamics},
      {colors: samples.sunset, style: GradientFace.Scrolling},
      {colors: samples.sunset, style: GradientFace.ScatteredWithOrbs},
      {colors: ["#FF9F0A"], style: GradientFace.ScatteredWithOrbs},
      {colors: ["#FFF4D6"]},
      {colors: samples.sunset, lit: false},
      {colors: []}
    ]
    SceneCardFace {
      required property var modelData
      brightness: modelData.brightness ?? 1
      colors: modelData.colors
      height: 160
      lit: modelData.lit ?? true
      style: modelData.style ?? GradientFace.Linear
      width: 102.333
    }
  }
}

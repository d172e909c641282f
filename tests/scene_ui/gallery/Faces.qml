import QtQuick
import Vantrel

Rectangle {
  color: Theme.page

  Grid {
    anchors.centerIn: parent
    columns: 3
    spacing: 12

    Repeater {
      model: [
        {colors: ["#FFB866"], style: GradientFace.Linear},
        {colors: ["#FF2D55", "#5E5CE6"], style: GradientFace.Linear},
        {colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF", "#30D158"], style: GradientFace.Linear, brightness: 0.3},
        {colors: ["#FF2D55", "#5E5CE6", "#64D2FF"], style: GradientFace.Dynamics},
        {colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF", "#30D158"], style: GradientFace.Dynamics, brightness: 0.5},
        {colors: ["#FF9F0A", "#FF2D55", "#BF5AF2"], style: GradientFace.Scrolling},
        {colors: ["#FF9F0A", "#FF2D55", "#BF5AF2", "#0B6CFF", "#30D158"], style: GradientFace.ScatteredWithOrbs},
        {colors: ["#FFF4D6"], style: GradientFace.Linear, brightness: 1},
        {colors: [], style: GradientFace.Linear},
      ]
      GradientFace {
        required property var modelData
        width: 102.333
        height: 160
        colors: modelData.colors
        style: modelData.style
        brightness: modelData.brightness ?? 1
        SoftRect { anchors.fill: parent; colors: ["#24FFFFFF", "#05FFFFFF"]; line: 0.8; radius: 12 }
      }
    }
  }
}

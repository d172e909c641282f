import QtQuick
import Vantrel

// A candle, a fire or a plus, in the colour of its effect on a dark round ground.
Rectangle {
  id: picture
  property int kind: LightEnums.EffectVisualKind.Candle
  property color tint: Theme.text
  property real size: 46

  color: Qt.rgba(0, 0, 0, 0.28)
  height: size
  radius: size / 2
  width: size

  Icon {
    anchors.centerIn: parent
    color: picture.tint
    picture: ["effects/candle", "effects/fireplace", "add"][picture.kind]
    size: Math.round(picture.size * 0.6)
  }
}

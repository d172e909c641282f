import QtQuick
import Vantrel

// A candle, a fire or a plus, in the colour of its effect on a dark round ground.
Rectangle {
  id: picture
  property int kind: LightEnums.EffectVisualKind.Candle
  property color tint: Theme.text
  property real size: 46

  readonly property string name: ["candle", "fireplace", ""][kind]

  color: Qt.rgba(0, 0, 0, 0.28)
  height: size
  radius: size / 2
  width: size

  Image {
    id: photo
    readonly property int pixels: Math.ceil(picture.size * Screen.devicePixelRatio)

    source: picture.name ? Qt.resolvedUrl("../scene_ui/kit/images/effects/" + picture.name + ".svg") : ""
    sourceSize.height: pixels
    sourceSize.width: pixels
    visible: false
  }
  RoundPicture {
    anchors.fill: parent
    radius: picture.radius
    source: photo
    tint: Qt.alpha(picture.tint, 0.82)
    visible: photo.status === Image.Ready
  }
  Icon {
    anchors.centerIn: parent
    color: picture.tint
    picture: "add"
    size: Math.round(picture.size * 0.6)
    visible: photo.status !== Image.Ready
  }
}

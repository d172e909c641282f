import QtQuick
import Vantrel

// Lies under white letters on a coloured face and follows their lines, as black as the face asks
// for: nobody could read them on a bright light.
ShaderEffect {
  id: shadow
  required property Item letters  // Stands beside it.
  property real strength: 0
  readonly property int reach: 16
  readonly property size pixel: Qt.size(2 / width, 2 / height)
  readonly property ShaderEffectSource source: ShaderEffectSource {
    sourceItem: shadow.visible ? shadow.letters : null
    sourceRect: Qt.rect(-shadow.reach, -shadow.reach, shadow.width, shadow.height)
    textureSize.height: shadow.height / 2
    textureSize.width: shadow.width / 2
  }

  fragmentShader: Qt.resolvedUrl("shaders/ink_shadow.frag.qsb")  // Used from other folders, too.
  height: letters.height + 2 * reach
  layer.enabled: visible  // Painted once, not with every frame.
  scale: letters.scale
  transformOrigin: letters.transformOrigin
  visible: strength > 0
  width: letters.width + 2 * reach
  x: letters.x - reach
  y: letters.y - reach
  z: -1
}

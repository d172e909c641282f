import QtQuick
import Vantrel

// For a view that ends in mid-air: what scrolls out of it at its sides fades away.
//   layer.effect: FadedSides {}
ShaderEffect {
  property var source
  property real fade: Theme.edge  // Its length.

  fragmentShader: Qt.resolvedUrl("shaders/faded_sides.frag.qsb")
}

import QtQuick
import Vantrel

// The colours of a scene behind its card, under a thin rim of light like the edge of a pane.
GradientFace {
  id: face

  SoftRect {
    anchors.fill: parent
    colors: [Theme.white(face.colors.length > 0 ? 0.14 : 0.06), Theme.white(0.02)]
    line: 0.8
    radius: face.radius > 0 ? face.radius : Theme.cardRadius
  }
}

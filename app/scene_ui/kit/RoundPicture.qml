import QtQuick
import Vantrel

// Fills its box with a picture and rounds the corners. `source` is an Image that is not shown
// itself, or the picture of another item.
ShaderEffect {
  property var source
  property real radius: Theme.cardRadius
  // Takes the place of the picture's colours as far as it is opaque. Light and dark stay.
  property color tint: "transparent"
  property size natural: source?.implicitWidth > 0
                         ? Qt.size(source.implicitWidth, source.implicitHeight) : size

  readonly property size size: Qt.size(width, height)
  readonly property size shown: {
    const scale = Math.max(width / natural.width, height / natural.height)
    return Qt.size(width / scale / natural.width, height / scale / natural.height)
  }

  fragmentShader: Qt.resolvedUrl("shaders/round_picture.frag.qsb")  // Used from other folders, too.
}

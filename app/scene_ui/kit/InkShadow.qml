import QtQuick
import Vantrel

// Lies under white letters on a coloured face: a soft dark place, as black as the face asks for, or
// nobody could read them on a white light.
SoftRect {
  property real strength: 0

  blur: 24
  colors: [Qt.rgba(0.05, 0.05, 0.07, Math.min(1, strength * 1.12))]  // Its edge is thinner.
  outset: 13
  radius: 16
  visible: strength > 0
  z: -1
}

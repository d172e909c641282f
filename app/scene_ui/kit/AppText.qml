import QtQuick
import Vantrel

// All letters of the program. `size` is 11, 12, 13, 15, 16 or 18, before the person's own scale.
Text {
  property real size: 15
  property real maxScale: 1.35

  color: Theme.text
  elide: Text.ElideRight
  font.pixelSize: Math.round(size * Math.min(UiPrefs.textScale, maxScale))
  // The side where people begin to read, whatever the letters are.
  horizontalAlignment: Text.AlignLeft
  minimumPixelSize: 9  // Where `fontSizeMode` lets a text shrink until it fits.
  // Names come from people and servers: "<b>" is a name like any other.
  textFormat: Text.PlainText
}
